/*
 * Sets up the navigation container and reports the visible screen to the store and to tracking.
 * `onReady` reports the first screen and `onStateChange` the later ones, both through
 * `storeCurrentScreen`. `navigationRef` is attached here, which lets code outside React components
 * navigate. The portal host lies inside the container but outside `ScreenArea`, so its content
 * isn't limited by that area's padding.
 */
import { NavigationContainer } from '@react-navigation/native';
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { setCurrentScreen } from '@/state/app/appSlice';
import { navigationRef } from '@/state/navigation/navigationService';
import type { RouteName } from '@/state/navigation/routeName';
import { useAppDispatch } from '@/state/storeHooks';
import { Loading } from '@/ui/components/Loading';
import { PortalHost } from '@/ui/dialogs/PortalHost';
import { Colors } from '@/ui/theme/colors';
import { ActiveStack } from './ActiveStack';
import { appHooks } from './appHooks';
import { RunningHooks } from './Mounted';
import { ScreenArea } from './ScreenArea';

/**
 * Each font family already contains its weight, so `fontWeight` stays at 400 throughout. A heavier
 * value could make the platform look for another font or thicken this one.
 */
const theme = {
  dark: false,
  colors: {
    primary: Colors.PRIMARY,
    background: Colors.WHITE,
    card: Colors.WHITE,
    text: Colors.NEUTRAL,
    border: Colors.NEUTRAL_20,
    notification: Colors.PRIMARY,
  },
  fonts: {
    regular: { fontFamily: 'Axiforma-Book', fontWeight: '400' },
    medium: { fontFamily: 'Axiforma-Medium', fontWeight: '400' },
    bold: { fontFamily: 'Axiforma-SemiBold', fontWeight: '400' },
    heavy: { fontFamily: 'Axiforma-Bold', fontWeight: '400' },
  },
} as const;

/** Contains all screens. Hooks that don't depend on the user run outside the navigation container. */
export function AppNavigator() {
  const dispatch = useAppDispatch();
  // A ref, because a change must not re-render the navigator.
  const trackedName = useRef('');

  const storeCurrentScreen = () => {
    // Returns the innermost focused route, for example a screen within a tab and not the tab
    // itself. Without a route, the name is empty.
    const name = navigationRef.getCurrentRoute()?.name ?? '';
    dispatch(setCurrentScreen(name as RouteName | ''));
    return name;
  };

  const track = (name: string) => {
    trackedName.current = name;
    TrackingEvent.logScreen(name);
  };

  const trackRoute = () => {
    const name = storeCurrentScreen();
    // The state also changes when only parameters do. Going from A to B and then changing B's
    // parameters calls this twice but logs B once.
    if (name !== trackedName.current) track(name);
  };

  return (
    <>
      <RunningHooks hooks={appHooks} />
      <NavigationContainer
        ref={navigationRef}
        theme={theme}
        // Lets sagas open screens inside the tabs from anywhere.
        navigationInChildEnabled
        documentTitle={{ enabled: false }}
        fallback={
          <View style={styles.fallback}>
            <Loading useModalWrapper />
          </View>
        }
        onReady={() => track(storeCurrentScreen())}
        onStateChange={trackRoute}
      >
        <ScreenArea>
          <ActiveStack />
        </ScreenArea>
        <PortalHost />
      </NavigationContainer>
    </>
  );
}

const styles = StyleSheet.create({
  fallback: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.WHITE },
});
