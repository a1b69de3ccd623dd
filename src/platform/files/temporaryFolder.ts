import { fileStore } from './fileStore';

/** Files that are only needed until the app closes: picked copies, thumbnails, scaled images. */
export const temporaryFolder = `${fileStore.cacheDirectory}temporary/`;

/** Called at app start, to delete files left by the previous session. */
export const emptyTemporaryFolder = () => fileStore.remove(temporaryFolder);

// Phones run only one instance of the app.
export const findFoldersOfOtherTabs = async (): Promise<string[]> => [];
