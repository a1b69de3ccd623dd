import lottie from 'lottie-web/build/player/lottie_light';
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import type { AnimationPlayerProps } from './AnimationPlayer.types';

/** The usual player for the browser fetches its engine from a public host: this one carries it along. */
export function AnimationPlayer({ source, style }: AnimationPlayerProps) {
  const frame = useRef<View>(null);

  useEffect(() => {
    const animation = lottie.loadAnimation({
      container: frame.current as unknown as Element,
      // The player writes into what it is given.
      animationData: structuredClone(source),
      renderer: 'svg',
      loop: true,
      autoplay: true,
    });
    return () => animation.destroy();
  }, [source]);

  return <View ref={frame} style={style} />;
}
