import { fileStore } from './fileStore';

/** Straight from the web: nothing has to lie in a file first. */
export const readForPage = fileStore.readForPage;
