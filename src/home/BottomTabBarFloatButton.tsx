/*
 * Draws the floating upload button and morphs its icon into a close icon while the upload menu is
 * open. The store and the app state decide whether it is rendered at all. Pressing it calls `open`
 * on the menu's ref; the menu also receives `showPopover` and its setter, and a change of that
 * flag starts the animation. One animated value, running from 0 (closed) to 1 (open), drives the
 * colours, positions, scales and opacities, so they can't drift apart.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, Pressable, StyleSheet, type View } from 'react-native';
import { isAndroid, isTablet } from '@/platform/platformInfo';
import { getCurrentScreenState, getRequiredUpdateState } from '@/state/app/appSelectors';
import { getCurrentUserId, getFinishedSetZurava } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { getTab } from '@/state/home/homeSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { TAB_BAR_HEIGHT } from '@/ui/components/tabBarHeight';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { animationDuration } from '@/ui/theme/motion';
import { Shadows } from '@/ui/theme/shadows';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';
import { UploadAction } from './UploadAction';

const TURN_DURATION = 500;

/**
 * Both lists must match: the selected tab has to be in this one and the current screen in the
 * next. Another tab hides the button even on an upload screen.
 */
const UPLOAD_LISTS: DocumentFilterTypes[] = [
  DocumentFilterTypes.MyDocument,
  DocumentFilterTypes.Zurava,
  DocumentFilterTypes.Team,
];
const UPLOAD_SCREENS: string[] = [RouteName.DOCUMENT, RouteName.FOLDER_DOCUMENT_LIST];

/** True if the current screen can show new documents. */
function useIsUploadPossible() {
  const userId = useAppSelector(getCurrentUserId);
  const hasWorkspace = useAppSelector(getFinishedSetZurava);
  const requiredUpdate = useAppSelector(getRequiredUpdateState);
  const currentScreen = useAppSelector(getCurrentScreenState);
  const tab = useAppSelector(getTab);
  // On Android the button is also removed while the app is in the background. On other platforms
  // the app state has no influence.
  const isHiddenApp = useAppStateChange() === AppStateStatus.background && isAndroid;
  // The update flag is compared with false, so any other value, such as one that isn't known yet,
  // keeps the button hidden. An unknown screen becomes an empty string, which isn't in the list.
  return (
    !!userId &&
    hasWorkspace &&
    requiredUpdate === false &&
    !isHiddenApp &&
    UPLOAD_LISTS.includes(tab) &&
    UPLOAD_SCREENS.includes(currentScreen ?? '')
  );
}

/** The round upload button above the tab bar. */
export function BottomTabBarFloatButton() {
  const isUploadPossible = useIsUploadPossible();
  const [showPopover, setShowPopover] = useState(false);
  // The initializer function runs once, so the same animated value survives every render and a
  // running animation isn't lost.
  const [openness] = useState(() => new Animated.Value(0));
  const menu = useRef<{ open(): void }>(null);
  const button = useRef<View>(null);

  // Also runs on mount, where it animates from 0 to 0 and nothing moves. If the flag changes
  // halfway, the new animation starts from the current value, so the icons turn around without a
  // jump.
  useEffect(() => {
    const duration = animationDuration(TURN_DURATION);
    // The native driver can't animate colours.
    Animated.timing(openness, { toValue: showPopover ? 1 : 0, duration, useNativeDriver: false }).start();
  }, [openness, showPopover]);

  // Must stay below the hooks, which React requires to run in the same order on every render.
  if (!isUploadPossible) return null;
  // Maps `openness` to a style value. The cast only satisfies the typing, since the outputs may be
  // numbers or colours.
  const follow = (inputRange: number[], outputRange: number[] | string[]) =>
    openness.interpolate({ inputRange, outputRange: outputRange as string[] });
  // The upload icon bounces first: up 8, down to 16, then up again. It stays opaque and full size
  // until 0.8, then fades and shrinks; at 0.9 both values are 0.5.
  const uploadIcon = {
    opacity: follow([0, 0.8, 1], [1, 1, 0]),
    transform: [
      { translateY: follow([0, 0.15, 0.5, 0.75, 1], [0, -8, 16, -8, -16]) },
      { scale: follow([0, 0.8, 1], [1, 1, 0]) },
    ],
  };
  // The close icon waits, invisible and 30 lower, until 0.7. At 0.85 it is halfway: opacity 0.5,
  // scale 0.5 and offset 15. Between 0.7 and 0.8 it already grows while the upload icon is still
  // fully visible, so the button is never empty.
  const closeIcon = {
    opacity: follow([0, 0.7, 1], [0, 0, 1]),
    transform: [{ translateY: follow([0, 0.7, 1], [30, 30, 0]) }, { scale: follow([0, 0.7, 1], [0, 0, 1]) }],
  };
  return (
    <>
      {isAndroid && isTablet() && (
        <Animated.View
          style={[styles.backdrop, { backgroundColor: follow([0, 1], ['rgba(16,45,66,0)', Colors.NEUTRAL]) }]}
        />
      )}
      <Pressable
        ref={button}
        onPress={() => menu.current?.open()}
        accessibilityRole="button"
        accessibilityLabel="Upload"
        style={styles.position}
      >
        <Animated.View
          style={[
            styles.button,
            { backgroundColor: follow([0, 0.5, 1], [Colors.PRIMARY, Colors.PRIMARY_70, Colors.PRIMARY]) },
          ]}
        >
          <Animated.View style={[styles.icon, uploadIcon]}>
            <Icon name="basic-upload" size={32} color={Colors.WHITE} />
          </Animated.View>
          <Animated.View style={[styles.icon, closeIcon]}>
            <Icon name="basic-close" size={32} color={Colors.WHITE} />
          </Animated.View>
        </Animated.View>
      </Pressable>
      <UploadAction ref={menu} refTouch={button} showPopover={showPopover} setShowPopover={setShowPopover} />
    </>
  );
}

/**
 * The backdrop takes no touches, so they pass through to what lies beneath. Both icons fill the
 * button absolutely and therefore lie exactly on top of each other.
 */
const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, opacity: 0.7, pointerEvents: 'none' },
  position: { position: 'absolute', right: isTablet() ? 32 : 24, bottom: TAB_BAR_HEIGHT + 24 },
  button: { width: 64, height: 64, borderRadius: 32, ...Shadows.darkShadow },
  icon: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
