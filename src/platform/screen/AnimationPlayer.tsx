/*
 * Plays a Lottie animation in the native view, starting at once and repeating until it unmounts.
 */
import LottieView, { type LottieViewProps } from 'lottie-react-native';
import type { AnimationPlayerProps } from './AnimationPlayer.types';

export function AnimationPlayer({ source, style }: AnimationPlayerProps) {
  return <LottieView source={source as LottieViewProps['source']} style={style} autoPlay loop />;
}
