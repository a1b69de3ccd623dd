import { handleError } from '@/services/errors/handleError';
import { optimisticUpdate } from '@/services/requests/optimisticUpdate';
import { runMutationOnce } from '@/services/requests/runMutation';
import type { SagaGenerator } from '@/state/typedEffects';

interface StarChange {
  /** Id of the document or folder. */
  id: string;
  isStarred: boolean;
  show: (isStarred: boolean) => Generator;
  /** The server can only toggle the star, not set it. */
  toggle: () => SagaGenerator<unknown>;
  isStarredOnServer: () => SagaGenerator<boolean>;
}

/** Stars or unstars a document or folder with an optimistic update. */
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
