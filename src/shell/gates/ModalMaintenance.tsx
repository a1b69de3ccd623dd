import { useImperativeHandle, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { ModalMaintenanceRef } from '@/services/dialogs/modalMaintenanceService';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { noticeStyles } from './noticeStyles';

/** Only the service takes it away again. */
export function ModalMaintenance() {
  const [isVisible, setIsVisible] = useState(false);
  useImperativeHandle(ModalMaintenanceRef, () => ({
    show: () => setIsVisible(true),
    hide: () => setIsVisible(false),
  }));

  return (
    <Modal isVisible={isVisible} fullscreen animation={{ animationIn: 'fadeIn', animationOut: 'fadeOut' }}>
      <View style={[noticeStyles.page, noticeStyles.pageCentered]}>
        <Image source={ImageAssets.MAINTENANCE} style={styles.picture} resizeMode="contain" />
        <Text type="body1_semiBold" center style={noticeStyles.title}>
          We’re be right back!
        </Text>
        <Text center gray style={noticeStyles.text}>
          Tavix is undergoing a brief scheduled maintenance and will be back online shortly.
        </Text>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({ picture: { width: 140, height: 140 } });
