import { fileStore } from './fileStore';

/** For files that nobody wants after this run: picked copies, thumbnails, scaled pictures. */
export const temporaryFolder = `${fileStore.cacheDirectory}temporary/`;

/** At start: removes what an interrupted run left. */
export const emptyTemporaryFolder = () => fileStore.remove(temporaryFolder);

// A phone runs the app once.
export const findFoldersOfOtherTabs = async (): Promise<string[]> => [];
