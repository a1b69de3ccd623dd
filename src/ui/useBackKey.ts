import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { addBackHandler } from '@/platform/screen/backKey';

/** Handles the Back key while the screen is focused. On screens opened from it, the key goes back as usual. */
export function useBackKey(press: () => void) {
  const isInFront = useIsFocused();
  const answer = useEffectEvent(() => {
    if (isInFront) press();
    return isInFront;
  });
  // Register only once. The newest handler is called first, so a dialog that is still open stays ahead of this one.
  useEffect(() => addBackHandler(() => answer()), []);
}
