import { DateFormats, dayjs } from '@/ui/theme/dateFormats';

/** From milliseconds since the epoch (as text or number) or a date text; today when missing. */
export const formatDay = (date?: string | number | null, format: string = DateFormats.MMMDDYYYY) =>
  dayjs(Number(date) || date || undefined).format(format);
