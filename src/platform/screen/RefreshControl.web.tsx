import { memo, useEffect, useEffectEvent, useRef, useState } from 'react';
import { ActivityIndicator, Animated, StyleSheet, View } from 'react-native';
import type { RefreshControlProps } from './RefreshControl.types';

/** How far the indicator must be pulled to trigger a refresh. It moves half as far as the finger. */
const TRIGGER = 56;
const MAX_PULL_DISTANCE = 88;
const SIZE = 40;
/** Shorter movements count as taps. */
const SLACK = 8;

interface Pull {
  startX: number;
  startY: number;
  isPulling: boolean;
}

const pointerOf = (event: MouseEvent | TouchEvent) => ('touches' in event ? event.touches[0] : event);

interface IndicatorProps {
  distance: Animated.Value;
  top: number;
  color: string;
  isHidden: boolean;
}

/** Memoized, because `RefreshControl` re-renders with every row that the list adds. */
const Indicator = memo(function Indicator({ distance, top, color, isHidden }: IndicatorProps) {
  const opacity = distance.interpolate({ inputRange: [0, TRIGGER], outputRange: [0, 1], extrapolate: 'clamp' });
  const translateY = Animated.subtract(distance, SIZE);
  return (
    <Animated.View aria-hidden={isHidden} style={[styles.indicator, { top, opacity, transform: [{ translateY }] }]}>
      {/* Stopped while hidden: a running animation would make the browser repaint all the time. */}
      <ActivityIndicator
        animating={!isHidden}
        hidesWhenStopped={false}
        size={20}
        color={color}
        accessibilityLabel="Refreshing"
      />
    </Animated.View>
  );
});

/** Pull-to-refresh for browsers, which have no native control for it. */
export function RefreshControl({
  refreshing,
  onRefresh,
  progressViewOffset = 0,
  color,
  style,
  children,
}: RefreshControlProps) {
  const frame = useRef<View>(null);
  const [distance] = useState(() => new Animated.Value(0));

  const settle = (toValue: number) =>
    Animated.timing(distance, { toValue, duration: 200, useNativeDriver: false }).start();
  const refresh = useEffectEvent((pulled: number) => {
    if (pulled < TRIGGER) return settle(0);
    settle(TRIGGER);
    onRefresh();
    // Hide the indicator again if the caller had nothing to load and never set `refreshing`.
    setTimeout(() => retreat(), 400);
  });
  const retreat = useEffectEvent(() => {
    if (!refreshing) settle(0);
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: only runs when the flag changes
  useEffect(() => settle(refreshing ? TRIGGER : 0), [refreshing]);

  useEffect(() => {
    const element = frame.current as unknown as HTMLElement;
    let pull: Pull | undefined;
    let pulled = 0;

    const start = (event: MouseEvent | TouchEvent) => {
      const list = element.firstElementChild;
      if (!list || list.scrollTop > 0) return;
      const { clientX, clientY } = pointerOf(event);
      pull = { startX: clientX, startY: clientY, isPulling: false };
    };
    const move = (event: MouseEvent | TouchEvent) => {
      if (!pull) return;
      const { clientX, clientY } = pointerOf(event);
      const down = clientY - pull.startY;
      if (!pull.isPulling) {
        if (Math.abs(clientX - pull.startX) > SLACK || down < -SLACK) pull = undefined;
        if (!pull || down < SLACK) return;
        pull.isPulling = true;
      }
      event.preventDefault();
      pulled = Math.max(0, Math.min(down / 2, MAX_PULL_DISTANCE));
      distance.setValue(pulled);
    };
    const end = () => {
      if (pull?.isPulling) {
        refresh(pulled);
        // Suppress the click that follows the release, or it would press the row under the pointer.
        const swallow = (event: MouseEvent) => event.stopPropagation();
        window.addEventListener('click', swallow, { capture: true, once: true });
        setTimeout(() => window.removeEventListener('click', swallow, { capture: true }));
      }
      pull = undefined;
      pulled = 0;
    };

    element.addEventListener('touchstart', start, { passive: true });
    element.addEventListener('touchmove', move, { passive: false });
    element.addEventListener('touchend', end);
    element.addEventListener('touchcancel', end);
    element.addEventListener('mousedown', start);
    window.addEventListener('mousemove', move);
    window.addEventListener('mouseup', end);
    return () => {
      element.removeEventListener('touchstart', start);
      element.removeEventListener('touchmove', move);
      element.removeEventListener('touchend', end);
      element.removeEventListener('touchcancel', end);
      element.removeEventListener('mousedown', start);
      window.removeEventListener('mousemove', move);
      window.removeEventListener('mouseup', end);
    };
  }, [distance]);

  return (
    <View ref={frame} style={[style, styles.frame]}>
      {children}
      <Indicator distance={distance} top={progressViewOffset} color={color} isHidden={!refreshing} />
    </View>
  );
}

const styles = StyleSheet.create({
  // Pulling with the mouse would select the text below it.
  frame: { overflow: 'hidden', userSelect: 'none' },
  indicator: {
    position: 'absolute',
    alignSelf: 'center',
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#ffffff',
    boxShadow: '0 2px 8px rgba(16, 45, 66, 0.24)',
    pointerEvents: 'none',
    zIndex: 1,
  },
});
