/*
 * Finds Zuravas by their URL key and derives a free key from the name of a new one.
 */
import type { Database } from '../database/Database';

export const isUrlKey = (url: string) => /^[a-z0-9][a-z0-9-]*$/i.test(url);

export const findByUrl = (database: Database, url: string | null) =>
  [...database.organizations.values()].find((organization) => organization.url === url);

/** "Công ty Đại Dương" becomes "cong-ty-dai-duong", with a number when that is taken. */
export function newOrganizationUrl(database: Database, name: string) {
  // NFD splits accents off their letters, but đ has no such parts and needs its own replacement.
  const plain = name.toLowerCase().normalize('NFD').replace(/\p{M}/gu, '').replaceAll('đ', 'd');
  const key = plain.replace(/[^a-z0-9]+/g, '-').replace(/^-|-$/g, '') || 'zurava';
  let url = key;
  // If "boats" is taken, this tries "boats-2", then "boats-3".
  for (let count = 2; findByUrl(database, url); count += 1) url = `${key}-${count}`;
  return url;
}
