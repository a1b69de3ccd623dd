/*
 * Provides a sheet asking for push notifications that code outside the component tree can open.
 * The component places `show` and `hide` on the shared `BottomSheetAskNotificationRef`, and the
 * service's `hide` is what the prompt and `useWhenGranted` call to close it. The answers need
 * neither props nor state, so they are created once for the module.
 */
import { useImperativeHandle, useRef } from 'react';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isTablet } from '@/platform/platformInfo';
import {
  BottomSheetAskNotificationRef,
  BottomSheetAskNotificationService,
} from '@/services/dialogs/bottomSheetAskNotificationService';
import { ELEMENT_PURPOSE_CLICK } from '@/services/tracking/trackingConstants';
import { setMaybeLaterRequestPermissionNoti } from '@/state/app/appSlice';
import { useAppDispatch } from '@/state/storeHooks';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { Button } from '@/ui/components/Button';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { usePictureHeight } from '@/ui/usePictureHeight';
import { createPushPrompt, LATER, YES } from './pushPrompt';
import { useWhenGranted } from './useWhenGranted';

/**
 * Called later without the service in front of it, so it must not rely on `this`.
 */
const { hide } = BottomSheetAskNotificationService;

/**
 * No `isDone` is given, unlike in AllowNotification, so `createPushPrompt` decides by itself when
 * an answer calls `leave`.
 */
const { allow, postpone } = createPushPrompt({
  purposes: {
    yes: ELEMENT_PURPOSE_CLICK.ENABLE_NOTIFICATIONS_AFTER_REPLYING_A_COMMENT_COMMENTING,
    later: ELEMENT_PURPOSE_CLICK.DISMISS_NOTIFICATIONS_PROMPT_BOTTOM_SHEET_AFTER_REPLYING_A_COMMENT_COMMENTING,
  },
  source: 'Inform sheet',
  leave: hide,
});

/** Shown after the user has commented. It only closes with an answer, or when the permission is granted elsewhere. */
export function BottomSheetAskNotification() {
  const dispatch = useAppDispatch();
  const height = usePictureHeight(160);
  const { width } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const sheet = useRef<BottomSheetHandle>(null);

  useImperativeHandle(
    BottomSheetAskNotificationRef,
    () => ({
      // Recorded on opening, so the request counts as made even if the app is closed before an
      // answer.
      show: () => {
        dispatch(setMaybeLaterRequestPermissionNoti());
        sheet.current?.open();
      },
      // Has to accept a sheet that is already closed, because a permission can be granted at any
      // time.
      hide: () => sheet.current?.close(),
    }),
    [dispatch],
  );

  // Also runs while the sheet is closed, to notice a permission granted in the system's settings.
  useWhenGranted(hide);

  // The tap beside the sheet, the drag and the Back key are all disabled, the last by returning
  // true, which marks the press as handled. The bottom padding adds the device's inset to 24, so
  // an inset of 34 gives 58. On a tablet the buttons get a tenth of the window as margin on either
  // side, so 800 gives 80.
  return (
    <BottomSheet
      ref={sheet}
      accessibilityLabel="Stay informed with us"
      withHandle={false}
      closeOnOverlayTap={false}
      panGestureEnabled={false}
      onBackButtonPress={() => true}
    >
      <View style={[styles.content, { paddingBottom: bottom + 24 }]}>
        <Image source={ImageAssets.ASK_NOTIFICATION} resizeMode="contain" style={[styles.image, { height }]} />
        <Text type="body1_semiBold" center accessibilityRole="header">
          Stay informed with us
        </Text>
        <Text center gray style={styles.text}>
          Enable notifications for alerts on new comments, replies and request approvals.
        </Text>
        <View style={isTablet() && { marginHorizontal: width / 10 }}>
          <Button label={YES} onPress={allow} />
          <Button type="transparent" label={LATER} textStyle={styles.later} onPress={postpone} style={styles.second} />
        </View>
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: 24, paddingTop: 24 },
  image: { alignSelf: 'center', width: 200, marginBottom: 16 },
  text: { marginTop: 8, marginBottom: 24 },
  later: { textDecorationLine: 'underline' },
  second: { marginTop: 8 },
});
