import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { addBackHandler } from '@/platform/backKey';

/** What the key does while the screen is in front: on those that it opens, the key leads back to it. */
export function useBackKey(press: () => void) {
  const isInFront = useIsFocused();
  const answer = useEffectEvent(() => {
    if (isInFront) press();
    return isInFront;
  });
  // Only once: a dialog that is open when the screen shows again is asked before it.
  useEffect(() => addBackHandler(() => answer()), []);
}
