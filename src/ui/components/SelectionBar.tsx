import { type ReactNode, useEffect, useState } from 'react';
import { Animated, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { animationDuration, nativeDriver } from '../theme/motion';
import { TAB_BAR_HEIGHT } from './tabBarHeight';

const HIDDEN_OFFSET = 250;
const SLIDE_DURATION = 250;

interface SelectionBarProps {
  isVisible: boolean;
  /** If false, the bar appears and disappears without sliding. */
  slides?: boolean;
  /** Shown while the bar is hidden. */
  replacement?: ReactNode;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Actions for the selected items, at the bottom of a screen. */
export function SelectionBar({ isVisible, slides = true, replacement, style, children }: SelectionBarProps) {
  const { bottom } = useSafeAreaInsets();
  const [isDrawn, setIsDrawn] = useState(isVisible);
  const [offset] = useState(() => new Animated.Value(slides ? HIDDEN_OFFSET : 0));
  if (isVisible && !isDrawn) setIsDrawn(true);
  /** The last content, shown while the bar slides away. The selection is already empty by then. */
  const [content, setContent] = useState(children);
  if (isVisible && content !== children) setContent(children);
  useEffect(() => {
    Animated.timing(offset, {
      toValue: isVisible || !slides ? 0 : HIDDEN_OFFSET,
      duration: animationDuration(SLIDE_DURATION),
      useNativeDriver: nativeDriver,
    }).start(({ finished }) => finished && !isVisible && setIsDrawn(false));
  }, [isVisible, slides, offset]);

  if (!isDrawn) return replacement;
  return (
    <Animated.View
      accessibilityRole="toolbar"
      style={[
        styles.bar,
        { height: TAB_BAR_HEIGHT + bottom, paddingBottom: bottom, pointerEvents: isVisible ? 'auto' : 'none' },
        { transform: [{ translateY: offset }] },
        style,
      ]}
    >
      {content}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 24,
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
  },
});
