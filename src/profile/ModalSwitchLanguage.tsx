/*
 * Offers to switch the app to the language of the device. The dialog starts hidden and is opened
 * through `SwitchLanguageModalRef`. Both buttons end in `close`, which records the answer before
 * hiding the dialog; the first one changes the i18next language beforehand.
 */
import { useImperativeHandle, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Image, StyleSheet } from 'react-native';
import { Button } from '@/ui/components/Button';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { getDeviceLanguageCode, getLanguageLabel, ignoreShowModalSwitchLanguage } from './deviceLanguage';
import { SwitchLanguageModalRef } from './modalSwitchLanguageService';

/** Suggests the device's language. Never shown again once the user has answered. */
export function ModalSwitchLanguage() {
  const { i18n } = useTranslation();
  const [isVisible, setIsVisible] = useState(false);
  const deviceLanguage = getDeviceLanguageCode();
  // Keep the two steps together: hiding the dialog without the first call would leave the user's
  // answer unrecorded.
  const close = () => {
    ignoreShowModalSwitchLanguage();
    setIsVisible(false);
  };
  // `close` is the same function that the buttons use, so closing from outside also counts as an
  // answer.
  useImperativeHandle(SwitchLanguageModalRef, () => ({ open: () => setIsVisible(true), close }));

  const switchLanguage = () => {
    // The returned promise isn't awaited, so the dialog starts to close without waiting for the
    // new language to load.
    i18n.changeLanguage(deviceLanguage);
    close();
  };

  // The texts name two languages: the device's for the switch, and the current `i18n.language` for
  // staying.
  return (
    <Modal
      isVisible={isVisible}
      animation={{ animationIn: 'fadeIn', animationOut: 'fadeOut' }}
      accessibilityLabel="Switch language"
    >
      <ContainerModal>
        <Image source={ImageAssets.SWITCH_LANGUAGE} style={styles.image} resizeMode="contain" />
        <Text type="body1_semiBold" center style={styles.title}>
          Switch language
        </Text>
        <Text center gray style={styles.text}>
          {'Do you want to use Tavix in '}
          <Text type="body2_medium">{getLanguageLabel(deviceLanguage)}</Text>
          {'? You can always change the preference later in the app settings.'}
        </Text>
        <Button label={`Switch to ${getLanguageLabel(deviceLanguage)}`} onPress={switchLanguage} />
        <Button
          label={`Continue in ${getLanguageLabel(i18n.language)}`}
          type="secondary"
          style={styles.stay}
          onPress={close}
        />
      </ContainerModal>
    </Modal>
  );
}

const styles = StyleSheet.create({
  image: { width: 160, height: 120, alignSelf: 'center' },
  title: { marginTop: 16 },
  text: { marginTop: 8, marginBottom: 24 },
  stay: { marginTop: 16 },
});
