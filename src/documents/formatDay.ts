import { DateFormats, dayjs } from '@/ui/theme/dateFormats';

/** Accepts milliseconds since the epoch (as text or number) or a date string. Defaults to today. */
export const formatDay = (date?: string | number, format: string = DateFormats.MMMDDYYYY) =>
  dayjs(Number(date) || date || undefined).format(format);
