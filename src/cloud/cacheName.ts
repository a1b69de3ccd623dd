/** A file name in the cache, told apart by the provider's id. Names come from outside: none may lead to another folder. */
export const cacheName = (id: string, name: string) =>
  `${id.replace(':', '')}-${name}`
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[/\\]/g, '_');
