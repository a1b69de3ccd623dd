import { handleError } from '@/services/handleError';
import { askOnce } from '@/services/requests/ask';
import { optimistically } from '@/services/requests/optimistically';
import type { Steps } from '@/state/typedEffects';

interface StarChange {
  /** Of the document or folder. */
  id: string;
  isStarred: boolean;
  show: (isStarred: boolean) => Generator;
  /** The service can only turn its star into the other. */
  toggle: () => Steps<unknown>;
  /** Whether the service holds a star. */
  isHeld: () => Steps<boolean>;
}

/** Shows a star, or its end, at once, and has the service keep it. */
export function* changeStar({ id, isStarred, show, toggle, isHeld }: StarChange) {
  try {
    yield* optimistically({
      item: `star on ${id}`,
      from: !isStarred,
      to: isStarred,
      show,
      *ask(confirmed): Steps<void> {
        if (confirmed === isStarred) return;
        yield* askOnce(toggle, function* isMade() {
          return (yield* isHeld()) === isStarred;
        });
      },
    });
  } catch (error) {
    handleError({ error });
  }
}
