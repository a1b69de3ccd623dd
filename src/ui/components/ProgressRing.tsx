/*
 * Draws two equal circles on top of each other, a grey track and a coloured arc for the progress,
 * with an image centred over them.
 */
import { Image, StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { ImageAssets } from '../images/imageAssets';
import { Colors } from '../theme/colors';

interface ProgressRingProps {
  /**
   * From 0 to 100.
   */
  percent: number;
  size: number;
  stroke: number;
  symbolSize: number;
}

/** Fills clockwise from the top, around the app's symbol. */
export function ProgressRing({ percent, size, stroke, symbolSize }: ProgressRingProps) {
  // A stroke is centred on its path, so half of it lies outside the radius. With size 100 and
  // stroke 10, the radius is 45 and the outer edge just touches the box.
  const radius = (size - stroke) / 2;
  // The one dash is as long as the circumference. At 25 percent, it is shifted by 0.75 of that,
  // which leaves a quarter visible.
  const length = 2 * Math.PI * radius;
  const circle = { cx: size / 2, cy: size / 2, r: radius, strokeWidth: stroke, fill: 'none' };
  return (
    <View style={[styles.ring, { width: size, height: size }]}>
      <View style={styles.circles}>
        <Svg width={size} height={size}>
          <Circle {...circle} stroke={Colors.NEUTRAL_10} />
          <Circle
            {...circle}
            stroke={Colors.PRIMARY}
            strokeLinecap="round"
            strokeDasharray={[length, length]}
            strokeDashoffset={length * (1 - percent / 100)}
            transform={`rotate(-90 ${size / 2} ${size / 2})`}
          />
        </Svg>
      </View>
      <Image source={ImageAssets.TAVIX_SYMBOL} style={{ width: symbolSize, height: symbolSize }} resizeMode="contain" />
    </View>
  );
}

const styles = StyleSheet.create({
  ring: { alignItems: 'center', justifyContent: 'center' },
  circles: { position: 'absolute' },
});
