/*
 * Shows a modal that announces auto-sync, provided the open document qualifies for it and the
 * device hasn't recorded the announcement as seen. The stored flag is read when the component
 * mounts; closing writes it and updates the local state, which hides the modal.
 */
import { useState } from 'react';
import { Image, StyleSheet } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { Button } from '@/ui/components/Button';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { useToastsAtTop } from '@/ui/dialogs/useToastsAtTop';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
// biome-ignore lint/style/noRestrictedImports: size of a picture
import { scaleHeight, scaleWidth } from '@/ui/theme/metrics';
import type { OpenViewer } from '../session/OpenViewer';
import { useViewerDocument } from '../session/useViewerDocument';
import { canAutoSync } from './cloudRules';

/** Announces auto-sync for Google Drive once per device. */
export function ModalAutoSync({ viewer }: { viewer: OpenViewer }) {
  // Follows the open document, so the modal can also appear later, once a document meets the
  // rules.
  const isPossible = canAutoSync(useViewerDocument(viewer));
  // Despite its name, the stored flag set to true means that the announcement was closed before. A
  // device without a value counts as not having seen it. The initializer function keeps storage
  // from being read with each render.
  const [isKnown, setIsKnown] = useState(() => LocalStorageService.getBoolean(StorageKey.isShowAutoSync) === true);
  const isVisible = isPossible && !isKnown;
  useToastsAtTop(isVisible);
  // Both steps are needed: the stored flag covers later mounts, while the state hides the modal
  // now, because storage isn't read again.
  const close = () => {
    LocalStorageService.save(StorageKey.isShowAutoSync, true);
    setIsKnown(true);
  };
  // The button is what closes the modal here. Pressing it records the announcement as seen and
  // starts no sync.
  return (
    <Modal isVisible={isVisible} accessibilityLabel="Auto-sync is here!">
      <ContainerModal>
        <Image source={ImageAssets.AUTO_SYNC} resizeMode="contain" style={styles.picture} />
        <Text type={isTablet() ? 'h5' : 'body1'} center accessibilityRole="header">
          Auto-sync is here!
        </Text>
        <Text type={isTablet() ? 'body1_normal' : 'body2'} center style={styles.text}>
          Our new feature keeps your Drive files<Text color={Colors.NEUTRAL}>*</Text> up-to-date with any changes you
          make in Tavix.
        </Text>
        <Text italic center>
          <Text italic color={Colors.NEUTRAL}>
            (*)
          </Text>{' '}
          Applied for files up to 20 MB
        </Text>
        <Button label="Try it now" onPress={close} style={styles.button} />
      </ContainerModal>
    </Modal>
  );
}

/**
 * The picture's size is scaled with the screen, while the margins are fixed.
 */
const styles = StyleSheet.create({
  picture: { width: scaleWidth(228), height: scaleHeight(136), alignSelf: 'center', marginBottom: 16 },
  text: { marginVertical: 16 },
  button: { marginTop: 24 },
});
