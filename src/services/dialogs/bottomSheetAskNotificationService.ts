/*
 * Gets its ref and service from a separate `createNoticeService` call.
 */
import { createNoticeService } from './notice';

export const [BottomSheetAskNotificationRef, BottomSheetAskNotificationService] = createNoticeService();
