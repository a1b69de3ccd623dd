/*
 * Creates the ref and its service together, so both control the same notice.
 */
import { createNoticeService } from '@/services/dialogs/notice';

export const [ComingSoonServiceRef, ComingSoonService] = createNoticeService();
