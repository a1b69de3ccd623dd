/*
 * Reports landscape in two ways: Android compares the window's sides during rendering, other
 * platforms ask the orientation module and keep its latest answer in state.
 */
import { useEffect, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { isAndroid } from '@/platform/platformInfo';
import { orientation } from '@/platform/screen/orientation';

export function useCheckLandscape() {
  const { width, height } = useWindowDimensions();
  const [isLandscape, setIsLandscape] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: also check when the window changes
  useEffect(() => {
    if (isAndroid) return;
    // Drops an answer that arrives after cleanup, so a slow query can't overwrite a newer one.
    let isWatching = true;
    orientation.isLandscape().then((answer) => isWatching && setIsLandscape(answer));
    const stop = orientation.onChange(setIsLandscape);
    return () => {
      isWatching = false;
      stop();
    };
  }, [width, height]);

  return isAndroid ? width > height : isLandscape;
}
