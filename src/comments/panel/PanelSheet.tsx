import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  Animated,
  type GestureResponderHandlers,
  Keyboard,
  PanResponder,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIOS } from '@/platform/platformInfo';
import { Colors } from '@/ui/theme/colors';
import { statusBarHeight } from '@/ui/theme/metrics';
import { animationDuration } from '@/ui/theme/motion';
import { Shadows } from '@/ui/theme/shadows';
import { isWritingMode, ModalCommentMode } from './panelModes';

type Level = 0 | 1;

/** Leaves room for the header and a part of the thread. */
const MIN_HEIGHT = 360;
/** Leaves room for the header, the reply editor, and a part of the thread. */
const MIN_HEIGHT_TO_WRITE = 420;

/** Heights of both levels. */
function heightsIn({ width, height }: { width: number; height: number }, isWriting: boolean) {
  const highest = height - (width > height ? 60 + statusBarHeight : 120);
  return [Math.min(Math.max(height / 2, isWriting ? MIN_HEIGHT_TO_WRITE : MIN_HEIGHT), highest), highest];
}
/** Fractions of the window's height, from the top. They decide whether a released sheet expands, shrinks or closes. */
const HIGH = 0.35;
const LOW = 0.65;
const MOVE_MS = 300;

const isDrag = ({ dy }: { dy: number }) => Math.abs(dy) > 4;

interface PanelSheetProps {
  mode: ModalCommentMode;
  /** Renders the header. The given handlers make it the drag handle. */
  header: (handle: GestureResponderHandlers) => ReactNode;
  onRelease: () => void;
  onClose: () => void;
  children: ReactNode;
}

/** Comments panel on phones: a sheet that is dragged by its header. */
export function PanelSheet({ mode, header, onRelease, onClose, children }: PanelSheetProps) {
  const window = useWindowDimensions();
  const heights = heightsIn(window, isWritingMode(mode));
  const { top } = useSafeAreaInsets();
  const [height] = useState(() => new Animated.Value(heights[0]));
  const [dimming] = useState(() => new Animated.Value(0));
  const grabbedAt = useRef(heights[0]);
  const current = useRef(heights[0]);

  const move = (level: Level) => {
    const timing = { duration: animationDuration(MOVE_MS), useNativeDriver: false };
    Animated.timing(dimming, { toValue: level * 0.7, ...timing }).start();
    Animated.timing(height, { toValue: heights[level], ...timing }).start();
  };

  const settle = useEffectEvent(() => move(isIOS && mode !== ModalCommentMode.Normal ? 1 : 0));
  // biome-ignore lint/correctness/useExhaustiveDependencies: both reset the sheet's height
  useEffect(() => settle(), [mode, window.height]);

  const release = (fingerY: number) => {
    if (fingerY === 0) return;
    const share = fingerY / window.height;
    const isFree = isIOS || mode === ModalCommentMode.Normal;
    if (share > (isFree ? LOW : HIGH)) onClose();
    else if (share <= HIGH) move(isFree ? 1 : 0);
    else {
      Keyboard.dismiss();
      onRelease();
      move(0);
    }
  };
  const drag = useEffectEvent((distance: number) => height.setValue(Math.max(grabbedAt.current - distance, 0)));
  const drop = useEffectEvent(release);
  const [{ panHandlers }] = useState(() =>
    PanResponder.create({
      // Start with the press, because a mouse may leave the header with its first movement.
      onStartShouldSetPanResponder: () => true,
      // Ignore small movements, so that the header's buttons can be tapped.
      onMoveShouldSetPanResponder: (_event, gesture) => isDrag(gesture),
      onPanResponderGrant: () => {
        grabbedAt.current = current.current;
      },
      onPanResponderMove: (_event, { dy }) => drag(dy),
      onPanResponderRelease: (_event, gesture) => isDrag(gesture) && drop(gesture.moveY),
    }),
  );

  return (
    <>
      <Animated.View style={[StyleSheet.absoluteFill, styles.dimming, { opacity: dimming }]} />
      <Animated.View
        onLayout={({ nativeEvent }) => {
          current.current = nativeEvent.layout.height;
        }}
        style={[styles.sheet, { height, marginTop: top }]}
      >
        {header(panHandlers)}
        <View style={styles.body}>{children}</View>
      </Animated.View>
    </>
  );
}

const styles = StyleSheet.create({
  dimming: { backgroundColor: Colors.DARK, pointerEvents: 'none' },
  sheet: {
    width: '100%',
    // The keyboard may leave less room than the window's height suggests.
    flexShrink: 1,
    backgroundColor: Colors.WHITE,
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
    ...Shadows.darkShadow,
  },
  body: { flex: 1 },
});
