/*
 * Registers three plugins on dayjs and re-exports it next to the display patterns, so that
 * importing from here guarantees the plugins are installed.
 */
import dayjs from 'dayjs';
import calendar from 'dayjs/plugin/calendar';
import duration from 'dayjs/plugin/duration';
import utc from 'dayjs/plugin/utc';

dayjs.extend(duration);
dayjs.extend(calendar);
dayjs.extend(utc);

export { dayjs };

/** The names only roughly match the patterns. */
export const DateFormats = {
  MMDDYY: 'MMMM, DD YYYY',
  MMMDDYYYY: 'MMM DD, YYYY',
  DDMMYY: 'DD/MM/YYYY',
  DDMMYYYYHHMM: 'DD/MM/YYYY, HH:mm',
  HHmm: 'HH:mm',
} as const;
