import { createRef } from 'react';
import type { Notice } from './notice';

export const BottomSheetAskNotificationRef = createRef<Notice>();

export const BottomSheetAskNotificationService = {
  show: () => BottomSheetAskNotificationRef.current?.show(),
  hide: () => BottomSheetAskNotificationRef.current?.hide(),
};
