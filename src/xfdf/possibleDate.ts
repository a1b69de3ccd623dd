import { serviceClock } from '@/platform/basics/serviceClock';

const MAX_MS_AHEAD = 10 * 365 * 24 * 3600 * 1000;

/**
 * Of two changes the later wins, so nobody could ever change an annotation from the year 9999 again. Such dates count
 * as unreadable. The limit leaves room for devices whose clock is wrong.
 */
export const isPossibleDate = (date: Date) => date.getTime() < serviceClock.now() + MAX_MS_AHEAD;
