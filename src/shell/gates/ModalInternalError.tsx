/*
 * Shows a full-screen notice about a server error with a link to support. Visibility lives in the
 * store, and the service ref offers `show` and `hide`, which dispatch to it. Code without access
 * to React can thus control the notice while this component is mounted.
 */
import { useImperativeHandle } from 'react';
import { Image, StyleSheet } from 'react-native';
import { openExternalLink } from '@/platform/externalLinks';
import { CONTACT_SUPPORT } from '@/platform/externalPages';
import { ModalInternalErrorServiceRef } from '@/services/dialogs/modalInternalErrorService';
import { getShowInternalErrorState } from '@/state/app/appSelectors';
import { setShowInternalError } from '@/state/app/appSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { FONTS } from '@/ui/theme/fonts';

/** Up until the session could be verified again. */
export function ModalInternalError() {
  const dispatch = useAppDispatch();
  // Read from the store and not kept locally, so a dispatch from elsewhere opens or closes the
  // notice just as the service does.
  const isShown = useAppSelector(getShowInternalErrorState);
  // Fills the service's ref on mount and empties it on unmount, so calls through the ref reach the
  // notice only in between.
  useImperativeHandle(ModalInternalErrorServiceRef, () => ({
    show: () => dispatch(setShowInternalError(true)),
    hide: () => dispatch(setShowInternalError(false)),
  }));

  // The modal gets no dismiss or backdrop handler: only the flag hides it. The first piece of text
  // is a string expression because JSX would drop its line break and the space before the link.
  return (
    <Modal isVisible={isShown} fullscreen animation={{ animationIn: 'fadeIn', animationOut: 'fadeOut' }}>
      <ContainerModal stylesWrapper={styles.card}>
        <Image source={ImageAssets.INTERNAL_ERROR} style={styles.picture} resizeMode="contain" />
        <Text bold center style={styles.title}>
          Internal Server Error
        </Text>
        <Text center gray style={styles.text}>
          {'We are working on fixing the problem.\nPlease try again later or '}
          <Text type="body2_medium" color={Colors.PRIMARY} underline onPress={() => openExternalLink(CONTACT_SUPPORT)}>
            contact us
          </Text>
          .
        </Text>
      </ContainerModal>
    </Modal>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 124, height: 124 },
  title: { fontSize: FONTS.SIZE.h3, lineHeight: 36, marginTop: 16 },
  text: { marginTop: 8 },
});
