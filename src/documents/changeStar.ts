import { handleError } from '@/services/handleError';
import { optimisticUpdate } from '@/services/requests/optimisticUpdate';
import { runMutationOnce } from '@/services/requests/runMutation';
import type { SagaGenerator } from '@/state/typedEffects';

interface StarChange {
  /** Of the document or folder. */
  id: string;
  isStarred: boolean;
  show: (isStarred: boolean) => Generator;
  /** The service can only turn its star into the other. */
  toggle: () => SagaGenerator<unknown>;
  /** Whether the service holds a star. */
  isStarredOnServer: () => SagaGenerator<boolean>;
}

/** Shows a star, or its end, at once, and has the service keep it. */
export function* changeStar({ id, isStarred, show, toggle, isStarredOnServer }: StarChange) {
  try {
    yield* optimisticUpdate({
      item: `star on ${id}`,
      from: !isStarred,
      to: isStarred,
      show,
      *mutate(confirmed): SagaGenerator<void> {
        if (confirmed === isStarred) return;
        yield* runMutationOnce(toggle, function* isMade() {
          return (yield* isStarredOnServer()) === isStarred;
        });
      },
    });
  } catch (error) {
    handleError({ error });
  }
}
