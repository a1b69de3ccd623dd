import { fileStore } from './fileStore';

/** For what nobody needs any more: whoever has done with it isn't held up when it can't be removed. */
export const discardFile = (path: string) => fileStore.remove(path).catch(() => {});
