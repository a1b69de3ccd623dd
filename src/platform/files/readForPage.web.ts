import { fileStore } from './fileStore';

/** In browsers, `fileStore` reads remote files directly, without a temporary copy. */
export const readForPage = async (url: string, signal?: AbortSignal) => (await fileStore.readBytes(url, signal)).buffer;
