import { useImperativeHandle, useState } from 'react';
import { ModalMaintenanceRef } from '@/services/dialogs/modalMaintenanceService';
import { Modal } from '@/ui/components/Modal';
import { ImageAssets } from '@/ui/images/imageAssets';
import { NoticePage } from './NoticePage';

const TITLE = 'We’re be right back!';

/** Only the service takes it away again. */
export function ModalMaintenance() {
  const [isVisible, setIsVisible] = useState(false);
  useImperativeHandle(ModalMaintenanceRef, () => ({
    show: () => setIsVisible(true),
    hide: () => setIsVisible(false),
  }));

  return (
    <Modal
      accessibilityLabel={TITLE}
      isVisible={isVisible}
      fullscreen
      animation={{ animationIn: 'fadeIn', animationOut: 'fadeOut' }}
    >
      <NoticePage
        image={ImageAssets.MAINTENANCE}
        imageStyle={{ width: 140, height: 140 }}
        title={TITLE}
        text="Tavix is undergoing a brief scheduled maintenance and will be back online shortly."
      />
    </Modal>
  );
}
