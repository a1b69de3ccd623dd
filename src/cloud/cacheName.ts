/** A phone's files take names of 255 bytes, and some letters need four. */
const MAX_NAME_LENGTH = 45;

const shorten = (name: string) => [...name].slice(0, MAX_NAME_LENGTH).join('');

/**
 * The last part of a cached file's address, told apart by the provider's id. Names come from outside: none may lead to
 * another folder.
 */
export const cacheName = (id: string, name: string) =>
  encodeURIComponent(
    `${id.replace(':', '')}-${shorten(name.normalize('NFD').replace(/[\u0300-\u036f]/g, ''))}`.replace(/[/\\]/g, '_'),
  );
