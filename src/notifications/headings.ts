import type { NotificationData } from '@/state/records';
import { timeOf } from '@/state/timeOf';
import { dayjs } from '@/ui/theme/dateFormats';

/** Returns an empty string if there is no date. */
export function headingOf(date?: string) {
  const time = timeOf(date);
  if (!time) return '';
  return dayjs(time).isSame(dayjs(), 'day') ? 'Today' : 'Earlier';
}

/** Returns headings by list index: one for the first notification of today, and one for the first older one. */
export function findHeadings(notifications: NotificationData[]) {
  const headings: { [index: number]: string } = {};
  const found = new Set<string>();
  for (const [index, { createdAt }] of notifications.entries()) {
    const heading = headingOf(createdAt);
    if (!heading || found.has(heading)) continue;
    found.add(heading);
    headings[index] = heading;
    if (heading === 'Earlier') break;
  }
  return headings;
}
