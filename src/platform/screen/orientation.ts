/*
 * Adapts expo-screen-orientation to the `Orientation` interface, reducing the native orientations
 * to whether the screen is landscape.
 */
import {
  addOrientationChangeListener,
  getOrientationAsync,
  lockAsync,
  Orientation as NativeOrientation,
  OrientationLock,
} from 'expo-screen-orientation';
import type { Orientation } from './orientation.types';

/**
 * Both portrait directions and an unknown orientation count as not landscape.
 */
const isLandscape = (orientation: NativeOrientation) =>
  orientation === NativeOrientation.LANDSCAPE_LEFT || orientation === NativeOrientation.LANDSCAPE_RIGHT;

export const orientation: Orientation = {
  lockUpright: () => lockAsync(OrientationLock.PORTRAIT_UP),
  allowAllButUpsideDown: () => lockAsync(OrientationLock.DEFAULT),
  isLandscape: async () => isLandscape(await getOrientationAsync()),
  onChange: (listener) => {
    // Repeats aren't filtered: a turn from landscape left to landscape right reports true again.
    const subscription = addOrientationChangeListener(({ orientationInfo }) =>
      listener(isLandscape(orientationInfo.orientation)),
    );
    return () => subscription.remove();
  },
};
