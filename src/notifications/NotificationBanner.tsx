/*
 * Shows a prompt for push notifications that can be closed, and decides anew whether to show it
 * when the app becomes active. The permission check sets one local flag; while it is false,
 * nothing is rendered. Both buttons get their handlers from createPushPrompt, which receives the
 * tracking purposes, a source label and a callback that clears the flag.
 */
import { useEffect, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { checkRequestPermissionNotification } from '@/services/pushPermission';
import { ELEMENT_PURPOSE_CLICK } from '@/services/tracking/trackingConstants';
import { Button } from '@/ui/components/Button';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';
import { useCheckIsWindowTablet } from '@/ui/useCheckIsWindowTablet';
import { createPushPrompt, YES } from './pushPrompt';

/** Asks for the notification permission above the list, unless the user was asked recently. */
export function NotificationBanner() {
  const appState = useAppStateChange();
  const [isShown, setIsShown] = useState(false);
  useEffect(() => {
    // Other states are skipped, so the check runs again after a return to the app. That can pick
    // up a permission the user changed in the system settings meanwhile.
    if (appState !== AppStateStatus.active) return;
    void checkRequestPermissionNotification().then(({ showRequest }) => setIsShown(showRequest));
  }, [appState]);

  const isWide = useCheckIsWindowTablet();
  // Hooks stay above this return, since React needs the same hooks on each render.
  if (!isShown) return null;
  const { allow, postpone } = createPushPrompt({
    purposes: {
      yes: ELEMENT_PURPOSE_CLICK.ENABLE_NOTIFICATIONS_WHEN_ENTERING_NOTIFICATION_CENTER,
      later: ELEMENT_PURPOSE_CLICK.DISMISS_NOTIFICATIONS_BANNER_WHEN_ENTERING_NOTIFICATION_CENTER,
    },
    source: 'Notify banner',
    // Hides the banner by local state alone, so a later check that answers with showRequest can
    // bring it back.
    leave: () => setIsShown(false),
  });
  // One element for two places: inside the row on wide windows, below it with extra top margin on
  // narrow ones.
  const button = <Button label={YES} onPress={allow} style={[styles.button, !isWide && styles.below]} />;
  return (
    <View style={styles.banner}>
      <View style={styles.line}>
        <Image source={ImageAssets.COVER_NOTIFICATION} resizeMode="contain" style={styles.image} />
        <View style={styles.texts}>
          <Text type="body2_semiBold" accessibilityRole="header">
            Don't miss a beat
          </Text>
          <Text type="caption" gray>
            Enable push notifications to stay up-to-date on documents.
          </Text>
        </View>
        {isWide && button}
      </View>
      {!isWide && button}
      <ScaleTouchable onPress={postpone} accessibilityLabel="Close" style={styles.close}>
        <Icon name="basic-close" color={Colors.NEUTRAL_50} />
      </ScaleTouchable>
    </View>
  );
}

/**
 * close is positioned absolutely over the banner; the right padding of line leaves room for it.
 */
const styles = StyleSheet.create({
  banner: {
    marginHorizontal: 24,
    marginBottom: 16,
    padding: 16,
    borderRadius: 8,
    backgroundColor: Colors.SECONDARY_10,
  },
  line: { flexDirection: 'row', alignItems: 'center', paddingRight: 24 },
  image: { width: 64, height: 64 },
  texts: { flex: 1, marginHorizontal: 12 },
  button: { paddingHorizontal: 16 },
  below: { marginTop: 12 },
  close: { position: 'absolute', top: 12, right: 12 },
});
