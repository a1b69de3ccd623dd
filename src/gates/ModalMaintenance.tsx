/*
 * Shows a full-page notice without buttons, driven from outside through `show` and `hide` on an
 * imported ref.
 */
import { useImperativeHandle, useState } from 'react';
import { ModalMaintenanceRef } from '@/services/dialogs/modalMaintenanceService';
import { ImageAssets } from '@/ui/images/imageAssets';
import { NoticePage } from './NoticePage';

/** The user can't close it. It disappears when the server ends the maintenance. */
export function ModalMaintenance() {
  const [isVisible, setIsVisible] = useState(false);
  // The visibility is local state, so a remount starts with the notice hidden until `show` is
  // called again.
  useImperativeHandle(ModalMaintenanceRef, () => ({
    show: () => setIsVisible(true),
    hide: () => setIsVisible(false),
  }));

  return (
    <NoticePage
      isVisible={isVisible}
      image={ImageAssets.MAINTENANCE}
      imageStyle={{ width: 140, height: 140 }}
      title="We’re be right back!"
      text="Tavix is undergoing a brief scheduled maintenance and will be back online shortly."
    />
  );
}
