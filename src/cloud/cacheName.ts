/** Phones limit file names to 255 bytes, and a character can need four. */
const MAX_NAME_LENGTH = 45;

const shorten = (name: string) => [...name].slice(0, MAX_NAME_LENGTH).join('');

/**
 * Returns the file name for the cache, made unique by the provider's id. Slashes are replaced, because a name from
 * outside must not lead to another folder.
 */
export const cacheName = (id: string, name: string) =>
  encodeURIComponent(
    `${id.replace(':', '')}-${shorten(name.normalize('NFD').replace(/[\u0300-\u036f]/g, ''))}`.replace(/[/\\]/g, '_'),
  );
