import type { NotificationData } from '@/state/records';
import { DateFormats, dayjs } from '@/ui/theme/dateFormats';

const dayOf = (date?: string) => dayjs(date).format(DateFormats.DDMMYY);

export const headingOf = (date?: string) => (dayOf(date) === dayOf() ? 'Today' : 'Earlier');

/** Returns headings by list index: one for the first notification of today, and one for the first older one. */
export function findHeadings(notifications: NotificationData[]) {
  const headings: { [place: number]: string } = {};
  const found = new Set<string>();
  for (const [place, { createdAt }] of notifications.entries()) {
    const heading = createdAt && headingOf(createdAt);
    if (!heading || found.has(heading)) continue;
    found.add(heading);
    headings[place] = heading;
    if (heading === 'Earlier') break;
  }
  return headings;
}
