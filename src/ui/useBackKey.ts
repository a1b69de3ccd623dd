import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { addBackHandler } from '@/platform/backKey';

/** For as long as the screen is in front: on those that it opens, the key leads back to it. */
export function useBackKey(press: () => void) {
  const isInFront = useIsFocused();
  const answer = useEffectEvent(() => {
    press();
    return true;
  });
  useEffect(() => (isInFront ? addBackHandler(() => answer()) : undefined), [isInFront]);
}
