import { createRef } from 'react';
import type { Notice } from './notice';

export const BottomSheetAskNotificationRef = createRef<Notice>();

/** The sheet that asks for the notification permission. */
export const BottomSheetAskNotificationService = {
  show: () => BottomSheetAskNotificationRef.current?.show(),
  hide: () => BottomSheetAskNotificationRef.current?.hide(),
};
