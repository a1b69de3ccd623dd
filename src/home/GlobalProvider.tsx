import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { Animated, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import type { DocListType, DocumentFilterTypes } from '@/state/document/documentEnums';
import { enableIsMultipleMode } from '@/state/document/documentSlice';
import {
  getIsMultipleMode,
  getLayout,
  getSelected,
  getTab,
  getTabDocType,
  getTabDocuments,
  getTabFolders,
  getTabFolderType,
} from '@/state/home/homeSelectors';
import { setIsMultipleMode, setLayout, setSelected, setTab } from '@/state/home/homeSlice';
import type { DocumentData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import {
  emptyToolTipMigrationData,
  GlobalContext,
  type GlobalContextValue,
  StaticContext,
  type StaticValue,
  type TeamNamePlace,
} from '@/ui/globalContext';
import { useMigrationToolTip } from './useMigrationToolTip';
import { usePendingDocument } from './usePendingDocument';
import { useTeamEvents } from './useTeamEvents';

/** Keeps the scroll position out of React state, so that the header moves without re-rendering. */
function createHeaderScroll() {
  const scrollY = { current: new Animated.Value(0) };
  return {
    scrollY,
    currentOffset: { current: 0 },
    handleScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
      scrollY.current.setValue(nativeEvent.contentOffset.y),
    resetAnimationData: (value = 0) => scrollY.current.setValue(value),
  };
}

/** Returns store values and setters under the names that `GlobalContext` uses. */
function useHomeState() {
  const dispatch = useAppDispatch();
  const [setters] = useState(() => ({
    setCurrentDocType: (tab: DocumentFilterTypes) => dispatch(setTab(tab)),
    setDocListType: (layout: DocListType) => dispatch(setLayout(layout)),
    setIsMultipleMode: (isOn: boolean) => dispatch(setIsMultipleMode(isOn)),
    setSelectedList: (documents: DocumentData[]) => dispatch(setSelected(documents)),
  }));
  const documents = useAppSelector(getTabDocuments);
  const state = {
    currentDocType: useAppSelector(getTab),
    docListType: useAppSelector(getLayout),
    isMultipleMode: useAppSelector(getIsMultipleMode),
    selectedList: useAppSelector(getSelected),
    getDocTypeForDispatch: useAppSelector(getTabDocType),
    getFolderType: useAppSelector(getTabFolderType),
    getDocumentsData: documents,
    getCountDocuments: documents.length,
    getFoldersData: useAppSelector(getTabFolders),
    ...setters,
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: the object only changes with one of its values
  return useMemo(() => state, Object.values(state));
}

/** Effects for the whole app that need the contexts. */
function HomeEffects() {
  const dispatch = useAppDispatch();
  const isMultipleMode = useAppSelector(getIsMultipleMode);
  useEffect(() => {
    dispatch(enableIsMultipleMode(isMultipleMode));
  }, [isMultipleMode, dispatch]);
  useMigrationToolTip();
  useTeamEvents();
  return null;
}

export function GlobalProvider({ children }: { children: ReactNode }) {
  const [measureTeamNameInWindow, setMeasureTeamNameInWindow] = useState<TeamNamePlace>();
  const [toolTipMigrationData, setToolTipMigrationData] = useState(emptyToolTipMigrationData);
  const setDocumentIdWaitingCorrectAccess = usePendingDocument();
  const [staticValue] = useState<StaticValue>(() => ({
    ...createHeaderScroll(),
    tempTeamSelected: { current: {} },
    setMeasureTeamNameInWindow,
    setToolTipMigrationData,
    setDocumentIdWaitingCorrectAccess,
  }));
  const home = useHomeState();
  const value = useMemo<GlobalContextValue>(
    () => ({ ...staticValue, ...home, measureTeamNameInWindow, toolTipMigrationData }),
    [staticValue, home, measureTeamNameInWindow, toolTipMigrationData],
  );
  return (
    <StaticContext value={staticValue}>
      <GlobalContext value={value}>
        <HomeEffects />
        {children}
      </GlobalContext>
    </StaticContext>
  );
}
