import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { Animated, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { DocListType, DocType, DocumentFilterTypes } from '@/state/document/documentEnums';
import { enableIsMultipleMode } from '@/state/document/documentSlice';
import { FolderType } from '@/state/folder/folderEnums';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentData, TeamData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import {
  emptyToolTipMigrationData,
  GlobalContext,
  type GlobalContextValue,
  type TeamNamePlace,
} from '@/ui/globalContext';
import { useMigrationToolTip } from './useMigrationToolTip';
import { usePendingDocument } from './usePendingDocument';
import { useTeamEvents } from './useTeamEvents';

const myLists = { documents: DocType.MyDocs, folders: FolderType.MyFolder };

const lists: Record<DocumentFilterTypes, { documents: DocType; folders: FolderType }> = {
  [DocumentFilterTypes.MyDocument]: myLists,
  [DocumentFilterTypes.Shared]: { documents: DocType.SharedDocs, folders: FolderType.SharedFolder },
  [DocumentFilterTypes.Zurava]: { documents: DocType.ZuravaDocs, folders: FolderType.ZuravaFolder },
  [DocumentFilterTypes.Team]: { documents: DocType.TeamDocs, folders: FolderType.TeamFolder },
  [DocumentFilterTypes.Starred]: { documents: DocType.StarredDocs, folders: FolderType.StarredFolder },
  [DocumentFilterTypes.Folder]: myLists,
};

/** Several documents are chosen only where a list of them shows, and only while one is chosen. */
function useMultipleMode() {
  const dispatch = useAppDispatch();
  const currentScreen = useAppSelector(getCurrentScreenState);
  const [isMultipleMode, setIsMultipleMode] = useState(false);
  const [selectedList, setSelectedList] = useState<DocumentData[]>([]);
  const selectedCount = selectedList.length;

  useEffect(() => {
    dispatch(enableIsMultipleMode(isMultipleMode));
  }, [isMultipleMode, dispatch]);

  useEffect(() => {
    const isListShown = currentScreen === RouteName.DOCUMENT || currentScreen === RouteName.FOLDER_DOCUMENT_LIST;
    if (!isListShown || selectedCount === 0) setIsMultipleMode(false);
    if (!isListShown && selectedCount > 0) setSelectedList([]);
  }, [currentScreen, selectedCount]);

  return { isMultipleMode, setIsMultipleMode, selectedList, setSelectedList };
}

/** The scroll value lives outside drawable state: the header follows it without a single redraw. */
function useHeaderScroll() {
  const scrollY = useRef(new Animated.Value(0));
  const handleScroll = useCallback(({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    scrollY.current.setValue(nativeEvent.contentOffset.y);
  }, []);
  const resetAnimationData = useCallback((value = 0) => scrollY.current.setValue(value), []);
  return { scrollY, handleScroll, resetAnimationData };
}

export function GlobalProvider({ children }: { children: ReactNode }) {
  const [currentDocType, setCurrentDocType] = useState<DocumentFilterTypes>(DocumentFilterTypes.MyDocument);
  const [docListType, setDocListType] = useState<DocListType>(DocListType.List);
  const [measureTeamNameInWindow, setMeasureTeamNameInWindow] = useState<TeamNamePlace>();
  const [toolTipMigrationData, setToolTipMigrationData] = useState(emptyToolTipMigrationData);
  const currentOffset = useRef(0);
  const tempTeamSelected = useRef<Partial<TeamData>>({});
  const { isMultipleMode, setIsMultipleMode, selectedList, setSelectedList } = useMultipleMode();
  const { scrollY, handleScroll, resetAnimationData } = useHeaderScroll();
  const setDocumentIdWaitingCorrectAccess = usePendingDocument();

  const { documents: docType, folders: folderType } = lists[currentDocType];
  const documents = useAppSelector((state) => state.document[docType].documents);
  const folders = useAppSelector((state) => state.folder[folderType].folders);

  useMigrationToolTip();
  useTeamEvents(currentDocType, setCurrentDocType);

  const value = useMemo<GlobalContextValue>(
    () => ({
      currentDocType,
      setCurrentDocType,
      docListType,
      setDocListType,
      isMultipleMode,
      setIsMultipleMode,
      selectedList,
      setSelectedList,
      getDocTypeForDispatch: docType,
      getFolderType: folderType,
      getDocumentsData: documents,
      getCountDocuments: documents.length,
      getFoldersData: folders,
      currentOffset,
      scrollY,
      handleScroll,
      resetAnimationData,
      tempTeamSelected,
      measureTeamNameInWindow,
      setMeasureTeamNameInWindow,
      toolTipMigrationData,
      setToolTipMigrationData,
      setDocumentIdWaitingCorrectAccess,
    }),
    [
      currentDocType,
      docListType,
      isMultipleMode,
      setIsMultipleMode,
      selectedList,
      setSelectedList,
      docType,
      folderType,
      documents,
      folders,
      scrollY,
      handleScroll,
      resetAnimationData,
      measureTeamNameInWindow,
      toolTipMigrationData,
      setDocumentIdWaitingCorrectAccess,
    ],
  );
  return <GlobalContext value={value}>{children}</GlobalContext>;
}
