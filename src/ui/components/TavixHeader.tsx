/*
 * Draws a screen's header as two nested animated views: the outer one slides and holds the whole
 * header, the inner one fades and holds the title bar or its replacement. With `useAnimation`, the
 * inner view reports its height to `TavixHeaderContext`, and `useCollapse` reads it back from
 * there to turn the shared scroll position into styles. The header therefore has to be laid out
 * once before it can move. Without `useAnimation`, it stays in the normal layout and ignores
 * scrolling.
 */
import { type ReactNode, useContext } from 'react';
import { Animated, type LayoutChangeEvent, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIOS } from '@/platform/platformInfo';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { StaticContext } from '../globalContext';
import { Icon, type IconProps } from '../icons/Icon';
import type { IconNameValue } from '../icons/iconGlyphMap';
import { Colors } from '../theme/colors';
import { Shadows } from '../theme/shadows';
import type { TextType } from '../theme/textStyles';
import { useShowBannerWarningMaintenance } from '../useShowBannerWarningMaintenance';
import { ScaleTouchable } from './ScaleTouchable';
import { Text } from './Text';
import { TavixHeaderContext } from './tavixHeaderContext';

interface TitleBarProps {
  title?: string;
  titleType?: TextType;
  titleCenter?: boolean;
  /**
   * On by default. When it is off, an empty view 28 high takes the icon's place, so the bar
   * doesn't collapse to a lower height.
   */
  enableGoBack?: boolean;
  iconLeft?: IconNameValue;
  iconLeftProps?: IconProps;
  /**
   * Runs instead of going back, so a handler that should also leave the screen has to navigate
   * itself.
   */
  onPressIconLeft?: () => void;
  iconRight?: IconNameValue;
  iconRightProps?: IconProps;
  onPressIconRight?: () => void;
  /** For screen readers. */
  iconRightLabel?: string;
  /** Replaces the right icon. */
  right?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

interface TavixHeaderProps extends TitleBarProps {
  /** Replaces the whole title bar. */
  renderCustomHeader?: () => ReactNode;
  shadow?: boolean;
  enableSafeArea?: boolean;
  /**
   * Gets the layout of the whole header, including the inset and `children`, unlike the height
   * that is stored in the context.
   */
  onLayout?: (event: LayoutChangeEvent) => void;
  /** Slides the header away while the list scrolls. */
  useAnimation?: boolean;
  /** Content that slides and fades with the title. */
  animatedChildren?: () => ReactNode;
  /** Content that slides with the header, but stays visible. */
  children?: ReactNode;
}

/**
 * If the title is centred and there is a right icon but no back button, the left spacer becomes 24
 * wide to balance that icon. Otherwise the title would be centred in a space that is shifted to
 * the left.
 */
function TitleBar({
  title,
  titleType = 'h5',
  titleCenter,
  enableGoBack = true,
  iconLeft = 'basic-chevron-left',
  iconLeftProps,
  onPressIconLeft,
  iconRight,
  iconRightProps,
  onPressIconRight,
  iconRightLabel,
  right,
  style,
}: TitleBarProps) {
  const goBack = useGoBack();
  return (
    <View style={[styles.bar, style]}>
      {enableGoBack ? (
        <ScaleTouchable
          onPress={onPressIconLeft ? () => onPressIconLeft() : goBack}
          accessibilityLabel="Back"
          style={styles.left}
        >
          <Icon {...iconLeftProps} name={iconLeft} />
        </ScaleTouchable>
      ) : (
        <View style={[styles.noLeft, titleCenter && iconRight && styles.sameAsRight]} />
      )}
      <Text type={titleType} center={titleCenter} numberOfLines={1} accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      {right}
      {iconRight && (
        <ScaleTouchable onPress={() => onPressIconRight?.()} accessibilityLabel={iconRightLabel}>
          <Icon {...iconRightProps} name={iconRight} />
        </ScaleTouchable>
      )}
    </View>
  );
}

/** Returns styles that slide and fade the title while the list scrolls. */
function useCollapse(useAnimation = false) {
  const { scrollY } = useContext(StaticContext);
  const { currentHeaderTitleHeight: titleHeight } = useContext(TavixHeaderContext);
  // The height is 0 until the first layout. Without styles, the header then simply rests in its
  // visible position.
  if (!useAnimation || !titleHeight) return {};
  // With a title height of 60 and a scroll offset of 30, the header is moved by -30 and the title
  // has opacity 0.5. Clamping holds the end values beyond 60, and also below 0 when the list
  // bounces.
  const follow = (from: number, to: number) =>
    scrollY.current.interpolate({ inputRange: [0, titleHeight], outputRange: [from, to], extrapolate: 'clamp' });
  return { slide: { transform: [{ translateY: follow(0, -titleHeight) }] }, fade: { opacity: follow(1, 0) } };
}

function useTopInset(enableSafeArea: boolean) {
  const { top } = useSafeAreaInsets();
  // The banner is above the header and already leaves room for the inset.
  const hasBanner = useShowBannerWarningMaintenance();
  // Both hooks above run unconditionally, because their order must not change between renders.
  // Platforms other than iOS get 0.
  return isIOS && enableSafeArea && !hasBanner ? top : 0;
}

/** The header bar of almost every screen. */
export function TavixHeader({
  renderCustomHeader,
  shadow,
  enableSafeArea = true,
  onLayout,
  useAnimation,
  animatedChildren,
  children,
  ...bar
}: TavixHeaderProps) {
  const { setCurrentHeaderTitleHeight } = useContext(TavixHeaderContext);
  const { slide, fade } = useCollapse(useAnimation);
  // This padding belongs to the outer view, so the measured title height excludes it. With an
  // inset of 47 and a title of 60, `children` start at 107 and slide up to 47, which is just below
  // the inset.
  const paddingTop = useTopInset(enableSafeArea);

  // `over` takes the header out of the layout, so the screen's content starts beneath it and needs
  // its own space at the top.
  return (
    <Animated.View
      onLayout={onLayout}
      style={[styles.header, { paddingTop }, shadow && Shadows.shadow, useAnimation && styles.over, slide]}
    >
      <Animated.View
        onLayout={
          useAnimation ? ({ nativeEvent }) => setCurrentHeaderTitleHeight(nativeEvent.layout.height) : undefined
        }
        style={fade}
      >
        {renderCustomHeader ? renderCustomHeader() : <TitleBar {...bar} />}
        {animatedChildren?.()}
      </Animated.View>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  header: { backgroundColor: Colors.WHITE },
  over: { position: 'absolute', top: 0, left: 0, right: 0, zIndex: 1 },
  bar: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 24, paddingVertical: 12 },
  left: { marginRight: 8 },
  noLeft: { height: 28 },
  sameAsRight: { width: 24 },
  title: { flex: 1 },
});
