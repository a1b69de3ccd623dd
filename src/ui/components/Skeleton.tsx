/*
 * Draws grey shapes at fixed positions and moves a gradient across them in an endless loop. Each
 * shape clips its own strip, but all strips are as wide as the whole skeleton and start at its
 * left edge, so together they look like one band of light.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { Colors } from '../theme/colors';
import { animationDuration } from '../theme/motion';

export interface SkeletonShape {
  /**
   * Position within the skeleton. `x` and `y` together are also the React key, so two shapes can't
   * share the same position.
   */
  x: number;
  y: number;
  width: number;
  height: number;
  radius?: number;
}

interface SkeletonProps {
  width: number;
  height: number;
  shapes: SkeletonShape[];
  style?: StyleProp<ViewStyle>;
}

/**
 * Starts and ends in the colour of the shapes, so the strip has no visible edge when it enters or
 * leaves.
 */
const gradient = `linear-gradient(90deg, ${Colors.NEUTRAL_10}, ${Colors.NEUTRAL_20}, ${Colors.NEUTRAL_10})`;

/** Browsers need the property without its prefix. */
const sweep = { experimental_backgroundImage: gradient, backgroundImage: gradient } as ViewStyle;

const SHIMMER_DURATION_MS = 2000;

/** Placeholder for content that is still loading. All shapes share one shimmer effect. */
export const Skeleton = memo(function Skeleton({ width, height, shapes, style }: SkeletonProps) {
  // If this is 0, the shapes are drawn without any shimmer.
  const shimmerDuration = animationDuration(SHIMMER_DURATION_MS);
  // The strip's `left: -x` cancels the shape's offset. With width 300, a shape at x 40 has its
  // strip at -40, which is the skeleton's left edge, and the strip travels from 300 before that
  // edge to 300 after it.
  const shimmer = {
    animationName: { from: { transform: [{ translateX: -width }] }, to: { transform: [{ translateX: width }] } },
    animationDuration: `${shimmerDuration}ms`,
    animationIterationCount: 'infinite',
    animationTimingFunction: 'linear',
  } as const;
  return (
    <View aria-hidden style={[{ width, height }, style]}>
      {shapes.map(({ x, y, radius = 8, ...size }) => (
        <View key={`${x}_${y}`} style={[styles.shape, size, { left: x, top: y, borderRadius: radius }]}>
          {shimmerDuration > 0 && <Animated.View style={[styles.shimmer, { left: -x, width }, sweep, shimmer]} />}
        </View>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  shape: { position: 'absolute', overflow: 'hidden', backgroundColor: Colors.NEUTRAL_10 },
  shimmer: { position: 'absolute', top: 0, bottom: 0 },
});
