/*
 * Shows a notice in a modal and leads on from there to the sign-in sheet. The parent opens the
 * notice through a ref, and passes in a second ref that points to the sheet. The button and the
 * inline sign-up link do the same thing: they hide the notice and ask the sheet to open.
 */
import { type Ref, type RefObject, useImperativeHandle, useState } from 'react';
import { Trans, useTranslation } from 'react-i18next';
import { Image, StyleSheet } from 'react-native';
import { Button } from '@/ui/components/Button';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import type { ModalAuthenHandle } from './ModalAuthen';

export interface ModalSignInForEnhancedFeatureHandle {
  open(): void;
  close(): void;
}

interface Props {
  /**
   * Belongs to the parent, which has to attach it to a mounted sheet; until then its current value
   * is null.
   */
  modalAuthen: RefObject<ModalAuthenHandle | null>;
  ref?: Ref<ModalSignInForEnhancedFeatureHandle>;
}

/** Explains that a feature requires an account, and opens the sign-in sheet. */
export function ModalSignInForEnhancedFeature({ modalAuthen, ref }: Props) {
  const { t } = useTranslation();
  const [isVisible, setIsVisible] = useState(false);
  const close = () => setIsVisible(false);
  // Without a dependency list the handle is rebuilt after each draw. That costs little, as both
  // functions only call a state setter.
  useImperativeHandle(ref, () => ({ open: () => setIsVisible(true), close }));

  // The notice is hidden first, so that two full-screen modals aren't meant to be visible
  // together. If no sheet is mounted, the optional call does nothing and the notice just closes.
  // Calling open without an argument makes the sheet treat the request as not coming from the
  // share extension.
  const signIn = () => {
    close();
    modalAuthen.current?.open();
  };

  return (
    <Modal
      isVisible={isVisible}
      fullscreen
      animation={{ animationIn: 'slideInUp', animationOut: 'slideOutDown' }}
      onBackdropPress={close}
      accessibilityLabel={t('modalSignInForEnhancedFeature.title')}
    >
      <ContainerModal>
        <Image source={ImageAssets.SIGN_IN_FOR_ENHANCED_FEATURE} style={styles.picture} resizeMode="contain" />
        <Text type="body1_semiBold" center style={styles.title}>
          {t('modalSignInForEnhancedFeature.title')}
        </Text>
        <Text center gray style={styles.text}>
          {t('modalSignInForEnhancedFeature.content')}
        </Text>
        <Button label={t('modalSignInForEnhancedFeature.button')} onPress={signIn} />
        <Text gray center style={styles.signUp}>
          <Trans
            i18nKey="modalSignInForEnhancedFeature.signUpDescription"
            components={{ textPrimary: <Text type="body2_medium" color={Colors.PRIMARY} underline onPress={signIn} /> }}
          />
        </Text>
      </ContainerModal>
    </Modal>
  );
}

const styles = StyleSheet.create({
  picture: { width: 124, height: 124, alignSelf: 'center' },
  title: { marginTop: 16 },
  text: { marginTop: 8, marginBottom: 24 },
  signUp: { marginTop: 16 },
});
