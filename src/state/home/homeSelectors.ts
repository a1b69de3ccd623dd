/*
 * Reads the Home tab, layout and selection, and finds the documents and folders that belong to the
 * current tab. Home stores only the tab; `tabLists` turns it into keys of the document and folder
 * slices.
 */
import { getCurrentOrgUser } from '../authentication/authenticationSelectors';
import { DocumentFilterTypes } from '../document/documentEnums';
import type { RootState } from '../rootReducer';
import { tabLists } from './tabLists';

export const getTab = ({ home }: RootState) => home.tab;
export const getLayout = ({ home }: RootState) => home.layout;
export const getIsMultipleMode = ({ home }: RootState) => home.isMultipleMode;
export const getSelected = ({ home }: RootState) => home.selected;

export const getTabDocType = ({ home }: RootState) => tabLists[home.tab].documents;
export const getTabFolderType = ({ home }: RootState) => tabLists[home.tab].folders;

/**
 * Follows the tab to its key and then to the list, so switching tabs changes the result without
 * copying any documents.
 */
export const getTabDocuments = (state: RootState) => state.document[getTabDocType(state)].documents;
export const getTabFolders = (state: RootState) => state.folder[getTabFolderType(state)].folders;

/** Folders load for every tab of a Zurava. In the personal workspace, "Shared with me" has none. */
export const hasTabFolders = (state: RootState) =>
  !getCurrentOrgUser(state).isPersonal || getTab(state) !== DocumentFilterTypes.Shared;
