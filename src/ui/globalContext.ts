import { createContext, type RefObject } from 'react';
import { Animated, type LayoutRectangle, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import { DocListType, DocType, DocumentFilterTypes } from '@/state/document/documentEnums';
import { FolderType } from '@/state/folder/folderEnums';
import type { DocumentData, FolderData, TeamData } from '@/state/records';

/** Sizes for positioning the migrated-documents tooltip. */
interface ToolTipMigrationData {
  box1: { width: number; height: number; heightSearchBar: number };
}

/** Position in the window of the team chip whose full name is shown. */
export interface TeamNamePlace extends LayoutRectangle {
  _id: string;
  teamName: string;
}

/** Values that never change. Components that only use this context don't re-render because of it. */
export interface StaticValue {
  /** Scroll offset of the current list, updated by the screens. */
  currentOffset: RefObject<number>;
  /** Drives the collapsing screen header. */
  scrollY: RefObject<Animated.Value>;
  handleScroll: (event: NativeSyntheticEvent<NativeScrollEvent>) => void;
  resetAnimationData: (value?: number) => void;
  /** The team whose documents were loaded last. */
  tempTeamSelected: RefObject<Partial<TeamData>>;
  setMeasureTeamNameInWindow: (place: TeamNamePlace | undefined) => void;
  setToolTipMigrationData: (
    data: ToolTipMigrationData | ((earlier: ToolTipMigrationData) => ToolTipMigrationData),
  ) => void;
  /** Opens the document after the next sign-in, for users who switch to an account that has access. */
  setDocumentIdWaitingCorrectAccess: (documentId: string) => void;
}

export interface GlobalContextValue extends StaticValue {
  currentDocType: DocumentFilterTypes;
  setCurrentDocType: (type: DocumentFilterTypes) => void;
  docListType: DocListType;
  setDocListType: (type: DocListType) => void;
  isMultipleMode: boolean;
  setIsMultipleMode: (isMultipleMode: boolean) => void;
  selectedList: DocumentData[];
  setSelectedList: (list: DocumentData[]) => void;
  /** Key of the document list for the current tab. */
  getDocTypeForDispatch: DocType;
  getFolderType: FolderType;
  getDocumentsData: DocumentData[];
  getCountDocuments: number;
  getFoldersData: FolderData[];
  measureTeamNameInWindow: TeamNamePlace | undefined;
  toolTipMigrationData: ToolTipMigrationData;
}

const nothing = () => {};

export const emptyToolTipMigrationData: ToolTipMigrationData = { box1: { width: 0, height: 0, heightSearchBar: 0 } };

const staticDefault: StaticValue = {
  currentOffset: { current: 0 },
  scrollY: { current: new Animated.Value(0) },
  handleScroll: nothing,
  resetAnimationData: nothing,
  tempTeamSelected: { current: {} },
  setMeasureTeamNameInWindow: nothing,
  setToolTipMigrationData: nothing,
  setDocumentIdWaitingCorrectAccess: nothing,
};

export const StaticContext = createContext(staticDefault);

/**
 * State that screens and global dialogs share. It changes with every document update, so read the tab, layout or
 * selection from the store if you need nothing else.
 */
export const GlobalContext = createContext<GlobalContextValue>({
  ...staticDefault,
  currentDocType: DocumentFilterTypes.MyDocument,
  setCurrentDocType: nothing,
  docListType: DocListType.List,
  setDocListType: nothing,
  isMultipleMode: false,
  setIsMultipleMode: nothing,
  selectedList: [],
  setSelectedList: nothing,
  getDocTypeForDispatch: DocType.MyDocs,
  getFolderType: FolderType.MyFolder,
  getDocumentsData: [],
  getCountDocuments: 0,
  getFoldersData: [],
  measureTeamNameInWindow: undefined,
  toolTipMigrationData: emptyToolTipMigrationData,
});
