/*
 * Creates one notice and exports its ref and service as a pair.
 */
import { createNoticeService } from './notice';

export const [AccessRestrictionServiceRef, AccessRestrictionService] = createNoticeService();
