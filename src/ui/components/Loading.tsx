/*
 * Provides loading animations and an overlay that covers either its parent or the whole window
 * during a wait. `Loading` and `LoadingSyncDocument` share that overlay and differ in the
 * animation they put into it. An overlay over the window can be left with the Android Back key,
 * Escape or a back button, provided that the caller or the shared cancel value supplies a handler.
 */
import { useEffect, useState } from 'react';
import { Animated, type StyleProp, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { useObservable } from '@/platform/basics/observableValue';
import { AnimationPlayer } from '@/platform/screen/AnimationPlayer';
import { cancelWaiting } from '@/services/requests/loading';
import { LoadingAnimations } from '../images/loadingAnimations';
import { Colors } from '../theme/colors';
import { statusBarHeight } from '../theme/metrics';
import { nativeDriver } from '../theme/motion';
import { Modal } from './Modal';
import { OverlayBackButton } from './OverlayBackButton';
import { Text } from './Text';

interface IconProps {
  style?: StyleProp<ViewStyle>;
}

const square = (size: number) => ({ width: size, height: size });

/**
 * A given `style` replaces the default size instead of adding to it, so it has to include a width
 * and a height.
 */
export const LoadingIcon = ({ style = square(48) }: IconProps) => (
  <AnimationPlayer source={LoadingAnimations.LOADING} style={style} />
);

export const TavixLoadingIcon = ({ style = square(64) }: IconProps) => (
  <AnimationPlayer source={LoadingAnimations.TAVIX_LOADING} style={style} />
);

/** Slides down while a list reloads. */
export function RefreshLoading() {
  // Kept in state so that re-renders reuse the same animated value. The slide plays once per
  // mount.
  const [progress] = useState(() => new Animated.Value(0));
  useEffect(() => {
    Animated.timing(progress, { toValue: 1, duration: 500, useNativeDriver: nativeDriver }).start();
  }, [progress]);
  // Starts 24 above its final place and fades in on the way: at a progress of 0.5, it is 12 above
  // and half opaque.
  const translateY = progress.interpolate({ inputRange: [0, 1], outputRange: [-24, 0] });
  return (
    <Animated.View style={[styles.refresh, { opacity: progress, transform: [{ translateY }] }]}>
      <TavixLoadingIcon style={square(24)} />
    </Animated.View>
  );
}

interface LoadingOverlayProps {
  message?: string;
  /** Covers the whole window instead of the parent. */
  useModalWrapper?: boolean;
  /** Leaves an overlay that covers the window. By default, users can leave it while `whileCancellable` is running. */
  onBack?: () => void;
  wrapperStyle?: StyleProp<ViewStyle>;
}

function LoadingOverlay({
  message,
  useModalWrapper,
  onBack,
  wrapperStyle,
  children,
}: LoadingOverlayProps & { children: React.ReactNode }) {
  const { width, height } = useWindowDimensions();
  // Observed instead of read once, so the back button can appear or vanish while the overlay is
  // already open.
  const cancel = useObservable(cancelWaiting);
  // The caller's handler wins over the shared one. If both are missing, there is no back button,
  // and `Modal` still reports the Back key as handled without doing anything.
  const goBack = onBack ?? cancel;
  const content = (
    <View style={styles.content} accessibilityRole="progressbar" accessibilityLabel={message || 'Loading'}>
      {children}
      {!!message && (
        <View style={styles.message}>
          <Text type="caption" center color={Colors.NEUTRAL_20}>
            {message}
          </Text>
        </View>
      )}
    </View>
  );
  // Inside the parent there is no dialog, so `goBack` and `wrapperStyle` aren't used. `layer` does
  // its own dimming here, whereas `Modal` brings a backdrop.
  if (!useModalWrapper) return <View style={styles.layer}>{content}</View>;
  return (
    <Modal
      isVisible
      animation={{ animationIn: 'fadeIn', animationOut: 'fadeOut' }}
      fullscreen
      onBackButtonPress={goBack}
      accessibilityLabel={message || 'Loading'}
      style={[{ width, height: height + statusBarHeight, alignItems: 'center' }, wrapperStyle]}
    >
      {content}
      {goBack && <OverlayBackButton color={Colors.WHITE} onPress={goBack} />}
    </Modal>
  );
}

export const LoadingSyncDocument = (props: LoadingOverlayProps) => (
  <LoadingOverlay {...props}>
    <AnimationPlayer source={LoadingAnimations.TAVIX_ZURAVA_LOADING} style={square(48)} />
  </LoadingOverlay>
);

/**
 * `loadingStyle` sizes the animation, and the remaining props all go to the overlay.
 */
export const Loading = ({
  loadingStyle = square(48),
  ...rest
}: LoadingOverlayProps & { loadingStyle?: StyleProp<ViewStyle> }) => (
  <LoadingOverlay {...rest}>
    <TavixLoadingIcon style={loadingStyle} />
  </LoadingOverlay>
);

const styles = StyleSheet.create({
  refresh: { width: '100%', alignItems: 'center', justifyContent: 'center', padding: 12 },
  layer: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.NEUTRAL_OPACITY(0.7),
    zIndex: 999,
  },
  content: { width: '100%', alignItems: 'center' },
  message: { marginTop: 16, paddingHorizontal: 24 },
});
