import { useEffectEvent, useLayoutEffect, useState } from 'react';
import { currentUserId } from '@/services/requests/currentUser';
import { beforeSignOut } from '@/state/authentication/beforeSignOut';

interface Editor {
  keep(): void;
  /** Resolves once the editor has reported the last characters. Sign-out waits for that. */
  flush(): unknown;
  close(): void;
}

/**
 * Saves a text that is being written when the document reloads or the user signs out. Sign-out also closes the editor:
 * whoever signs in next must neither see the text nor get it as their own draft.
 */
export function useSaveOnInterruption({ keep, flush, close }: Editor) {
  const [writerId] = useState(currentUserId);
  const interrupt = useEffectEvent(() => {
    // What guests write belongs to the account with which they sign in.
    if (!writerId || writerId === currentUserId()) keep();
  });
  const hear = useEffectEvent(flush);
  const end = useEffectEvent(close);
  // A layout effect, because its cleanup runs before the editor's portal is removed.
  useLayoutEffect(() => {
    const stop = beforeSignOut(async () => {
      // Save right away as well, because a crashed editor never responds.
      interrupt();
      await hear();
      interrupt();
      end();
    });
    return () => {
      stop();
      interrupt();
    };
  }, []);
}
