import { fileStore } from './fileStore';

/** Deletes a file that is no longer needed. Errors are ignored: a leftover file does no harm. */
export const discardFile = (path: string) => fileStore.remove(path).catch(() => {});
