import { timeOf } from '@/state/timeOf';
import { DateFormats, dayjs } from '@/ui/theme/dateFormats';

/** Returns an empty string if there is no date. */
export function formatDay(date?: string, format: string = DateFormats.MMMDDYYYY) {
  const time = timeOf(date);
  return time ? dayjs(time).format(format) : '';
}
