import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import {
  Animated,
  type ColorValue,
  KeyboardAvoidingView,
  Pressable,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { isIOS } from '@/platform/platformInfo';
import { Portal } from '../dialogs/PortalHost';
import { tapGuard } from '../dialogs/tapGuard';
import { Icon } from '../icons/Icon';
import { Colors } from '../theme/colors';
import { animationDuration, nativeDriver } from '../theme/motion';
import { type ModalAnimationIn, type ModalAnimationOut, modalAnimationStyle } from './modalAnimations';
import { ScaleTouchable } from './ScaleTouchable';
import { Text } from './Text';

interface CardProps {
  title?: string;
  onDismiss?: () => void;
  iconCloseColor?: ColorValue;
  layoutStyle?: StyleProp<ViewStyle>;
  contentContainerStyle?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

interface ModalProps extends CardProps {
  isVisible: boolean;
  animation?: { animationIn: ModalAnimationIn; animationOut: ModalAnimationOut };
  /** `animationIn` and `animationOut` override `animation`. */
  animationIn?: ModalAnimationIn;
  animationOut?: ModalAnimationOut;
  animationInTiming?: number;
  animationOutTiming?: number;
  hasBackdrop?: boolean;
  backdropColor?: ColorValue;
  backdropOpacity?: number;
  onBackdropPress?: () => void;
  /** Called by the Android Back key. By default, the key does the same as a tap outside the dialog. */
  onBackButtonPress?: () => void;
  /** Replaces `onBackButtonPress` for the Escape key. */
  onEscape?: () => void;
  onModalShow?: () => void;
  /** Called when the exit animation has finished. */
  onModalHide?: () => void;
  /** Set to false to cover the parent instead of the whole window. */
  coverScreen?: boolean;
  /** No outer margin. */
  fullscreen?: boolean;
  style?: StyleProp<ViewStyle>;
  /** Wraps the children in a card with a title and a close icon. */
  layout?: boolean;
  accessibilityLabel?: string;
}

function Card({ title, onDismiss, iconCloseColor, layoutStyle, contentContainerStyle, children }: CardProps) {
  return (
    <View style={[styles.card, layoutStyle]}>
      <View style={styles.cardHeader}>
        {title ? <Text>{title}</Text> : <View />}
        <ScaleTouchable onPress={() => onDismiss?.()} accessibilityLabel="Close">
          <Icon name="basic-close" color={iconCloseColor} />
        </ScaleTouchable>
      </View>
      <View style={[styles.cardContent, contentContainerStyle]}>{children}</View>
    </View>
  );
}

interface Transition {
  isVisible: boolean;
  inTiming: number;
  outTiming: number;
  onShown?: () => void;
  onHidden?: () => void;
}

/** Keeps the dialog mounted until its exit animation has finished. */
function useTransition({ isVisible, inTiming, outTiming, onShown, onHidden }: Transition) {
  const [isDrawn, setIsDrawn] = useState(isVisible);
  const [shown] = useState(() => new Animated.Value(0));
  if (isVisible && !isDrawn) setIsDrawn(true);

  const finish = useEffectEvent(() => {
    if (isVisible) {
      onShown?.();
    } else {
      setIsDrawn(false);
      onHidden?.();
    }
  });
  const duration = animationDuration(isVisible ? inTiming : outTiming);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only showing and hiding start an animation
  useEffect(() => {
    if (!isDrawn) return;
    if (isVisible) tapGuard.blockSlowDoubleTap();
    else tapGuard.block(duration);
    Animated.timing(shown, { toValue: isVisible ? 1 : 0, duration, useNativeDriver: nativeDriver }).start(
      ({ finished }) => finished && finish(),
    );
  }, [isVisible]);

  return { isDrawn, shown };
}

/**
 * Base of all centred dialogs. Don't wrap it in `memo`: React 19.2 would then keep calling the first version of its
 * effect events, and a dialog that is open at first would never close.
 */
export function Modal({
  isVisible,
  animation = { animationIn: 'zoomIn', animationOut: 'zoomOut' },
  animationIn = animation.animationIn,
  animationOut = animation.animationOut,
  animationInTiming = 300,
  animationOutTiming = 300,
  hasBackdrop = true,
  backdropColor = Colors.NEUTRAL,
  backdropOpacity = 0.7,
  onBackdropPress,
  onBackButtonPress = onBackdropPress,
  onEscape = onBackButtonPress,
  onModalShow,
  onModalHide,
  coverScreen = true,
  fullscreen,
  style,
  layout,
  accessibilityLabel,
  children,
  ...card
}: ModalProps) {
  const window = useWindowDimensions();
  const { isDrawn, shown } = useTransition({
    isVisible,
    inTiming: animationInTiming,
    outTiming: animationOutTiming,
    onShown: onModalShow,
    onHidden: onModalHide,
  });

  if (!isDrawn) return null;
  const dimming = shown.interpolate({ inputRange: [0, 1], outputRange: [0, backdropOpacity] });
  const dialog = (
    <KeyboardAvoidingView
      behavior={isIOS ? 'padding' : undefined}
      aria-hidden={!isVisible}
      style={[StyleSheet.absoluteFill, !isVisible && styles.leaving]}
    >
      {hasBackdrop && isVisible && (
        <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: backdropColor, opacity: dimming }]}>
          <Pressable
            accessibilityLabel="Close"
            accessible={!!onBackdropPress}
            tabIndex={-1}
            style={StyleSheet.absoluteFill}
            onPress={() => onBackdropPress?.()}
          />
        </Animated.View>
      )}
      <Animated.View
        role="dialog"
        aria-modal
        accessibilityViewIsModal
        accessibilityLabel={accessibilityLabel ?? card.title}
        style={[
          styles.content,
          !fullscreen && styles.margin,
          style as ViewStyle,
          modalAnimationStyle(isVisible ? animationIn : animationOut, shown, window),
        ]}
      >
        {layout ? <Card {...card}>{children}</Card> : children}
      </Animated.View>
    </KeyboardAvoidingView>
  );
  if (!coverScreen) return dialog;
  const pressBack = () => {
    onBackButtonPress?.();
    return true;
  };
  return (
    <Portal onBack={isVisible ? pressBack : undefined} onEscape={onEscape}>
      {dialog}
    </Portal>
  );
}

const styles = StyleSheet.create({
  content: { flex: 1, justifyContent: 'center', pointerEvents: 'box-none' },
  margin: { margin: 24 },
  // While a dialog closes, it ignores taps and doesn't block the screen below.
  leaving: { pointerEvents: 'none' },
  card: { backgroundColor: Colors.WHITE, paddingVertical: 12, borderRadius: 8 },
  cardHeader: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 16,
  },
  cardContent: { paddingHorizontal: 16 },
});
