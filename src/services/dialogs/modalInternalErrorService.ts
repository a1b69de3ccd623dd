/*
 * Pairs a notice's ref with `show` and `hide`, which return undefined while it is unmounted.
 */
import { createNoticeService } from './notice';

export const [ModalInternalErrorServiceRef, ModalInternalErrorService] = createNoticeService();
