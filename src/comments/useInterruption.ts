import { useEffectEvent, useLayoutEffect } from 'react';
import { beforeSignOut } from '@/state/authentication/beforeSignOut';

/** Runs when a reload of the document, or the end of the session, takes a text away that is being written. */
export function useInterruption(keep: () => void) {
  const interrupt = useEffectEvent(keep);
  // The text's own layer goes after this.
  useLayoutEffect(() => {
    const stop = beforeSignOut(() => interrupt());
    return () => {
      stop();
      interrupt();
    };
  }, []);
}
