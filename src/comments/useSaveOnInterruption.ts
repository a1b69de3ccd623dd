import { useEffectEvent, useLayoutEffect } from 'react';
import { beforeSignOut } from '@/state/authentication/beforeSignOut';

/**
 * Saves a text that is being written when the document reloads or the user signs out. Sign-out waits until the editor
 * has reported the last characters.
 */
export function useSaveOnInterruption(keep: () => void, flush: () => unknown) {
  const interrupt = useEffectEvent(keep);
  const hear = useEffectEvent(flush);
  // A layout effect, because its cleanup runs before the editor's portal is removed.
  useLayoutEffect(() => {
    const stop = beforeSignOut(async () => {
      // Save right away as well, because a crashed editor never responds.
      interrupt();
      await hear();
      interrupt();
    });
    return () => {
      stop();
      interrupt();
    };
  }, []);
}
