/*
 * Reads parts of the folder slice from the root state, from the whole slice down to a single
 * loading flag.
 */
import { createFieldSelector } from '../createDeepEqualSelector';

export const getFolderState = createFieldSelector((state) => state.folder);
export const getFolderSelectedState = createFieldSelector((state) => state.folder.folderSelected);
export const getFolderDocsState = createFieldSelector((state) => state.folder.folderDocs);
export const getLoadingDocsFolderState = createFieldSelector((state) => state.folder.loadingDocsFolder);
