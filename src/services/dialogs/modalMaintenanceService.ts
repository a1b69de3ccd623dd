import { createAnsweringNoticeService } from './notice';

export const [ModalMaintenanceRef, ModalMaintenanceService] = createAnsweringNoticeService();
