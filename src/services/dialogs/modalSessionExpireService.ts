import { createAnsweringNoticeService } from './notice';

export const [ModalSessionExpiredRef, ModalSessionExpireService] = createAnsweringNoticeService();
