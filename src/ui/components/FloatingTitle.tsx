/*
 * Draws a label over a text field that slides up and shrinks when `isUp` turns true, and goes back
 * when it turns false. One animated value between 0 and 1 drives both the shift and the scale,
 * which keeps them in step.
 */
import { useEffect, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { nativeDriver } from '../theme/motion';
import { Text } from './Text';

const DURATION = 300;

interface FloatingTitleProps {
  title: string;
  isUp: boolean;
  left: number;
}

/** Placeholder of a text field that moves up and becomes its title. */
export function FloatingTitle({ title, isUp, left }: FloatingTitleProps) {
  // Starts at the end that matches `isUp`, so a title that is up at first is drawn there without
  // moving.
  const [progress] = useState(() => new Animated.Value(isUp ? 1 : 0));
  useEffect(() => {
    Animated.timing(progress, { toValue: isUp ? 1 : 0, duration: DURATION, useNativeDriver: nativeDriver }).start();
  }, [progress, isUp]);

  // Scaling shrinks the text around its centre, which would indent its left edge. The shift to the
  // left makes up for that and grows with the title: 12 characters move 12 / 2.4 = 5 to the left.
  const move = (to: number) => progress.interpolate({ inputRange: [0, 1], outputRange: [0, to] });
  const scale = progress.interpolate({ inputRange: [0, 1], outputRange: [1, 0.9] });
  return (
    <Animated.View
      aria-hidden
      style={[
        styles.title,
        { left, transform: [{ translateY: move(-10) }, { translateX: move(-title.length / 2.4) }] },
      ]}
    >
      <Animated.View style={{ transform: [{ scale }] }}>
        <Text gray numberOfLines={1}>
          {title.trim()}
        </Text>
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  title: { position: 'absolute', top: 0, bottom: 0, justifyContent: 'center', zIndex: 1, pointerEvents: 'none' },
});
