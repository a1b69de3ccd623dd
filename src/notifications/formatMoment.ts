import { timeOf } from '@/state/timeOf';
import { DateFormats, dayjs } from '@/ui/theme/dateFormats';

/** Returns an empty string if there is no date. */
export function formatMoment(date?: string) {
  const time = timeOf(date);
  return time ? dayjs(time).format(`${DateFormats.MMMDDYYYY} [at] ${DateFormats.HHmm}`) : '';
}
