import { createRef } from 'react';
import type { Notice } from './notice';

export const BottomSheetAskNotificationRef = createRef<Notice>();

/** Bottom sheet that asks the user to allow notifications. */
export const BottomSheetAskNotificationService = {
  show: () => BottomSheetAskNotificationRef.current?.show(),
  hide: () => BottomSheetAskNotificationRef.current?.hide(),
};
