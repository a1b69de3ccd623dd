import { useEffectEvent, useLayoutEffect } from 'react';
import { beforeSignOut } from '@/state/authentication/beforeSignOut';

/**
 * Runs when a reload of the document, or the end of the session, takes a text away that is being written. The session
 * waits until the editor is heard out.
 */
export function useSaveOnInterruption(keep: () => void, flush: () => unknown) {
  const interrupt = useEffectEvent(keep);
  const hear = useEffectEvent(flush);
  // The text's own layer goes after this.
  useLayoutEffect(() => {
    const stop = beforeSignOut(async () => {
      // At once too: an editor that has broken down tells nothing more.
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
