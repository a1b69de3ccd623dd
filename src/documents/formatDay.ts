import { DateFormats, dayjs } from '@/ui/theme/dateFormats';

/** A day as lists show it, from milliseconds since the epoch (as text or number) or a date text; today when missing. */
export const formatDay = (date?: string | number | null) =>
  dayjs(Number(date) || date || undefined).format(DateFormats.MMMDDYYYY);
