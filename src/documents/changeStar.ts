import { handleError } from '@/services/errors/handleError';
import { optimisticUpdate } from '@/services/requests/optimisticUpdate';
import { retryTemporaryFailures } from '@/services/requests/runMutation';
import type { SagaGenerator } from '@/state/typedEffects';

interface StarChange {
  /** Id of the document or folder. */
  id: string;
  isStarred: boolean;
  show: (isStarred: boolean) => Generator;
  /** The server can only toggle the star, not set it. So we check first: another device may have changed it. */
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
      mutate: () =>
        retryTemporaryFailures(function* setStar(): SagaGenerator<void> {
          if ((yield* isStarredOnServer()) !== isStarred) yield* toggle();
        }),
    });
  } catch (error) {
    handleError({ error });
  }
}
