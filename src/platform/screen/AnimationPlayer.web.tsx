import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import type { AnimationPlayerProps } from './AnimationPlayer.types';

/** Uses lottie-web, because the web player of lottie-react-native downloads its WebAssembly from a public CDN. */
export function AnimationPlayer({ source, style }: AnimationPlayerProps) {
  const frame = useRef<View>(null);

  useEffect(() => {
    let stop = () => {};
    let isGone = false;
    // Loaded on demand, so that the player doesn't delay the app start.
    import('lottie-web/build/player/lottie_light').then(
      ({ default: lottie }) => {
        if (isGone) return;
        const animation = lottie.loadAnimation({
          container: frame.current as unknown as Element,
          // lottie-web modifies the animation data, so it gets a copy.
          animationData: structuredClone(source),
          renderer: 'svg',
          loop: true,
          autoplay: true,
        });
        stop = () => animation.destroy();
      },
      () => {},
    );
    return () => {
      isGone = true;
      stop();
    };
  }, [source]);

  return <View ref={frame} style={style} />;
}
