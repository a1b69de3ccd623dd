import type { LinkRecord } from '@/platform/arrivals/linkService.types';

/** Parses the query string. Invalid escape sequences are kept as they are. */
export const readQuery = (link: string) => new URLSearchParams(link.split('?').slice(1).join('?'));

const asText = (value: unknown) => (typeof value === 'string' ? value : '');

/** Returns the link that the user has opened, or an empty string if the record is about something else. */
export function findDeliveredLink(record: LinkRecord = {}) {
  if (record['+non_branch_link'] || !record['+clicked_branch_link']) return '';
  if (record['~feature'] === 'journeys' && !record['~creation_source']) return '';
  const path = asText(record.$deeplink_path);
  const original = asText(record.$original_url);
  const isWrapped = record['~feature'] === 'Email MailGun' && original && path;
  const link = isWrapped ? asText(readQuery(original).get('$deeplink_path')) : path;
  try {
    return decodeURIComponent(link);
  } catch {
    // Return it undecoded, so that the user at least sees an error.
    return link;
  }
}
