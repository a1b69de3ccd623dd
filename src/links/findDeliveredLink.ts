import type { LinkRecord } from '@/platform/linkService.types';

/** The text after the question mark. Escapes that can't be read stay as they are. */
export const readQuery = (link: string) => new URLSearchParams(link.split('?').slice(1).join('?'));

const asText = (value: unknown) => (typeof value === 'string' ? value : '');

/** Where a record of the link service leads, if it is about a link that somebody has followed. */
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
    // Whoever follows it is told at least that it leads nowhere.
    return link;
  }
}
