/*
 * Shows and hides one notice, without effect while none is mounted.
 */
import { createNoticeService } from './notice';

export const [ModalFeedbackRef, ModalFeedbackService] = createNoticeService();
