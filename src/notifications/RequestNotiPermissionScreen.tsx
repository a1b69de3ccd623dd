/*
 * Asks for the push permission right after an access request has gone out. The two buttons use
 * handlers from createPushPrompt, and both it and useWhenGranted receive the same way out,
 * navigation to the home screen. While mounted, the page also runs useAccessDecision for the
 * requested document.
 */
import type { RouteProp } from '@react-navigation/native';
import { useEffect } from 'react';
import { Image, StyleSheet } from 'react-native';
import { ELEMENT_PURPOSE_CLICK } from '@/services/tracking/trackingConstants';
import { useAccessDecision } from '@/sharing/useAccessDecision';
import { setMaybeLaterRequestPermissionNoti } from '@/state/app/appSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppDispatch } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { ContainerComponent } from '@/ui/components/ContainerComponent';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { usePictureHeight } from '@/ui/usePictureHeight';
import { createPushPrompt, LATER, YES } from './pushPrompt';
import { useWhenGranted } from './useWhenGranted';

const leave = () => NavigationService.navigate(RouteName.HOME);

/**
 * Created once at module level, as leave needs no component state, so the handlers stay the same
 * across renders. The banner builds its own inside the component because its leave sets state.
 */
const { allow, postpone } = createPushPrompt({
  purposes: {
    yes: ELEMENT_PURPOSE_CLICK.ENABLE_NOTIFICATIONS_AFTER_REQUESTING_DOCUMENT_ACCESS,
    later: ELEMENT_PURPOSE_CLICK.DISMISS_NOTIFICATIONS_PROMPT_PAGE_AFTER_REQUESTING_DOCUMENT_ACCESS,
  },
  source: 'Request sent! screen',
  leave,
});

/**
 * documentId is required: the component reads route.params without a check, so navigating here
 * without params throws.
 */
type Params = { request_noti_permission: { documentId: string } };

/** Confirms that an access request was sent, and offers a notification when it is answered. */
export function RequestNotiPermission({ route }: { route: RouteProp<Params> }) {
  const dispatch = useAppDispatch();
  const height = usePictureHeight(160);

  // Runs when the page mounts, before either button is pressed, so it takes effect even if the
  // user leaves in another way.
  useEffect(() => {
    dispatch(setMaybeLaterRequestPermissionNoti());
  }, [dispatch]);
  useWhenGranted(leave);
  useAccessDecision(route.params.documentId);

  return (
    <ScrollPage style={styles.page}>
      <ContainerComponent disableShadow>
        <Image source={ImageAssets.SENT} resizeMode="contain" style={[styles.image, { height }]} />
        <Text type="body1_semiBold" center accessibilityRole="header">
          Request sent!
        </Text>
        <Text gray center style={styles.text}>
          Your request has been sent to the document owner. Allow notifications so we can notify you when your request
          is approved.
        </Text>
        <Button label={YES} onPress={allow} />
        <Button type="transparent" label={LATER} textStyle={styles.later} onPress={postpone} style={styles.second} />
      </ContainerComponent>
    </ScrollPage>
  );
}

/**
 * The component sets only the height; aspectRatio 1 makes the picture as wide as it is high.
 */
const styles = StyleSheet.create({
  page: { justifyContent: 'center', padding: 24 },
  image: { alignSelf: 'center', aspectRatio: 1, marginBottom: 24 },
  text: { marginTop: 8, marginBottom: 32 },
  later: { textDecorationLine: 'underline' },
  second: { marginTop: 8 },
});
