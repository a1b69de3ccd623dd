import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import type { AnimationPlayerProps } from './AnimationPlayer.types';

/** The usual player for the browser fetches its engine from a public host: this one carries it along. */
export function AnimationPlayer({ source, style }: AnimationPlayerProps) {
  const frame = useRef<View>(null);

  useEffect(() => {
    let stop = () => {};
    let isGone = false;
    // A still moment in place of an animation is better than a later start of the app.
    import('lottie-web/build/player/lottie_light').then(
      ({ default: lottie }) => {
        if (isGone) return;
        const animation = lottie.loadAnimation({
          container: frame.current as unknown as Element,
          // The player writes into what it is given.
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
