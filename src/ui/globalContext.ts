import { createContext, type RefObject } from 'react';
import { Animated, type LayoutRectangle, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import { DocListType, DocType, DocumentFilterTypes } from '@/state/document/documentEnums';
import { FolderType } from '@/state/folder/folderEnums';
import type { DocumentData, FolderData, TeamData } from '@/state/records';

/** Sizes by which the migrated-documents tooltip finds its place. */
interface ToolTipMigrationData {
  box1: { width: number; height: number; heightSearchBar: number };
}

/** The chip whose team's full name shows, by its place in the window. */
export interface TeamNamePlace extends LayoutRectangle {
  _id: string;
  teamName: string;
}

/** What never changes while the app runs: who reads only this is never redrawn for it. */
export interface StaticValue {
  /** Scroll offset of the list on screen, kept by the screens. */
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
  /** Opens the document as soon as somebody is signed in who may see it. */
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
  /** The key of the list that the current filter shows. */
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
 * All that screens and global dialogs share, as one record. It changes with every document that arrives: who needs
 * only the tab, the layout or the selection reads the store.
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
