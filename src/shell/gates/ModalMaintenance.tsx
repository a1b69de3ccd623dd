/*
 * Shows a full-screen maintenance notice whose visibility is local state, switched from outside
 * through the service ref.
 */
import { useImperativeHandle, useState } from 'react';
import { Image, StyleSheet } from 'react-native';
import { ModalMaintenanceRef } from '@/services/dialogs/modalMaintenanceService';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { NoticePage } from './NoticePage';

/** Only the service takes it away again. */
export function ModalMaintenance() {
  // Starts hidden and is lost on unmount. Nothing in the store records it, so a remounted notice
  // stays hidden until `show` is called again.
  const [isVisible, setIsVisible] = useState(false);
  // The ref holds these functions only while the component is mounted.
  useImperativeHandle(ModalMaintenanceRef, () => ({
    show: () => setIsVisible(true),
    hide: () => setIsVisible(false),
  }));

  // No close handler is passed, so neither a button nor the backdrop changes the state from here.
  return (
    <Modal isVisible={isVisible} fullscreen animation={{ animationIn: 'fadeIn', animationOut: 'fadeOut' }}>
      <NoticePage>
        <Image source={ImageAssets.MAINTENANCE} style={styles.picture} resizeMode="contain" />
        <Text type="body1_semiBold" center style={styles.title}>
          We’re be right back!
        </Text>
        <Text center gray style={styles.text}>
          Tavix is undergoing a brief scheduled maintenance and will be back online shortly.
        </Text>
      </NoticePage>
    </Modal>
  );
}

const styles = StyleSheet.create({
  picture: { width: 140, height: 140 },
  title: { marginTop: 24 },
  text: { marginTop: 8 },
});
