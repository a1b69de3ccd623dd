/*
 * Presents an optional update in a bottom sheet that other code opens and closes through an
 * imported ref. The sheet ignores the usual gestures, so the user has to choose between two
 * buttons. The close button records in the store that this update is skipped, while the update
 * button opens the store page and changes neither the sheet nor that record.
 */
import { useImperativeHandle, useRef } from 'react';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isTablet } from '@/platform/platformInfo';
import { NotifyNewVersionProviderRef } from '@/services/dialogs/notifyNewVersionService';
import { setUserSkipReceiveNotifyUpdate } from '@/state/app/appSlice';
import { useAppDispatch } from '@/state/storeHooks';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { Button } from '@/ui/components/Button';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { openStorePage } from './openStorePage';

/** Offers an optional update. Home opens it, but not again for a release that the user has skipped. */
export function NotifyNewVersion() {
  const dispatch = useAppDispatch();
  const sheet = useRef<BottomSheetHandle>(null);
  // Read through the hook so that the button's width follows rotation and resizing. A tablet
  // window 900 wide gives 600; a phone 390 wide gives 342, exactly the space between the panel's
  // paddings of 24.
  const window = useWindowDimensions();
  // Added to the panel's own bottom padding, to keep the button clear of the system's home
  // indicator. An inset of 34 gives 50 on a phone and 74 on a tablet.
  const { bottom } = useSafeAreaInsets();
  // The calls are passed on to the sheet's own ref. While the sheet isn't mounted, the optional
  // chaining turns them into no-ops.
  useImperativeHandle(NotifyNewVersionProviderRef, () => ({
    open: () => sheet.current?.open(),
    close: () => sheet.current?.close(),
  }));

  // Overlay taps and drags are turned off, and returning true from the back handler marks the key
  // press as handled, so it doesn't reach the screen below.
  return (
    <BottomSheet
      ref={sheet}
      withHandle={false}
      closeOnOverlayTap={false}
      panGestureEnabled={false}
      onBackButtonPress={() => true}
      accessibilityLabel="Yay! Our app update is here"
    >
      <View style={[styles.panel, { paddingBottom: bottom + (isTablet() ? 40 : 16) }]}>
        <View style={styles.top}>
          <Image source={ImageAssets.DECOR_NEW_VERSION} style={styles.image} resizeMode="contain" />
          <ScaleTouchable
            accessibilityLabel="Close"
            style={styles.close}
            onPress={() => dispatch(setUserSkipReceiveNotifyUpdate())}
          >
            <Icon name="basic-close" size={16} />
          </ScaleTouchable>
        </View>
        <Text type="body1_semiBold" center>
          Yay! Our app update is here
        </Text>
        <Text center gray style={styles.text}>
          New features, improvements and some pesky bugs squished.
        </Text>
        <Button
          label="Update Now"
          style={{ width: isTablet() ? (window.width * 2) / 3 : window.width - 48 }}
          onPress={openStorePage}
        />
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  panel: { alignItems: 'center', paddingTop: 16, paddingHorizontal: 24 },
  top: { alignSelf: 'stretch', alignItems: 'center', marginBottom: 16 },
  image: { width: 160, height: 120 },
  close: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 32,
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.NEUTRAL_10,
  },
  text: { marginTop: 8, marginBottom: 24 },
});
