/*
 * Shows and hides a notice, and lets callers await either call.
 */
import { createAsyncNoticeService } from './notice';

export const [ModalSessionExpiredRef, ModalSessionExpireService] = createAsyncNoticeService();
