/*
 * Shows and hides a notice through promises that reject while it isn't mounted.
 */
import { createAsyncNoticeService } from './notice';

export const [ModalMaintenanceRef, ModalMaintenanceService] = createAsyncNoticeService();
