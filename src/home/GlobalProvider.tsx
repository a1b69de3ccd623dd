/*
 * Supplies two nested contexts: one whose value is created once, and one that is rebuilt when the
 * measured team chip or the tooltip data changes. Components that need just the setters or the
 * scroll value can read the static one and are then not re-rendered by those changes. The effects
 * component sits inside both providers, so its hooks can read either context.
 */
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { Animated, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import { enableIsMultipleMode } from '@/state/document/documentSlice';
import { getIsMultipleMode } from '@/state/home/homeSelectors';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import {
  emptyToolTipMigrationData,
  GlobalContext,
  type GlobalContextValue,
  StaticContext,
  type StaticValue,
  type TeamNamePosition,
} from '@/ui/globalContext';
import { useMigrationToolTip } from './useMigrationToolTip';
import { usePendingDocument } from './usePendingDocument';
import { useTeamEvents } from './useTeamEvents';

/** Keeps the scroll position out of React state, so that the header moves without re-rendering. */
function createHeaderScroll() {
  // Both functions below write to this one Animated.Value, so a scroll event and a reset move the
  // same header.
  const scrollY = { current: new Animated.Value(0) };
  return {
    scrollY,
    currentOffset: { current: 0 },
    handleScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
      scrollY.current.setValue(nativeEvent.contentOffset.y),
    resetAnimationData: (value = 0) => scrollY.current.setValue(value),
  };
}

/** Effects for the whole app that need the contexts. */
function HomeEffects() {
  const dispatch = useAppDispatch();
  const isMultipleMode = useAppSelector(getIsMultipleMode);
  useEffect(() => {
    // Copies the flag from the home state to the document state, on mount as well as after each
    // change.
    dispatch(enableIsMultipleMode(isMultipleMode));
  }, [isMultipleMode, dispatch]);
  useMigrationToolTip();
  useTeamEvents();
  return null;
}

export function GlobalProvider({ children }: { children: ReactNode }) {
  const [measureTeamNameInWindow, setMeasureTeamNameInWindow] = useState<TeamNamePosition>();
  const [toolTipMigrationData, setToolTipMigrationData] = useState(emptyToolTipMigrationData);
  const setDocumentIdWaitingCorrectAccess = usePendingDocument();
  // The lazy initializer runs once, so this object keeps its identity and StaticContext never
  // notifies its readers. That works because the captured setters, including the callback from
  // usePendingDocument, are stable across renders.
  const [staticValue] = useState<StaticValue>(() => ({
    ...createHeaderScroll(),
    tempTeamSelected: { current: {} },
    setMeasureTeamNameInWindow,
    setToolTipMigrationData,
    setDocumentIdWaitingCorrectAccess,
  }));
  const value = useMemo<GlobalContextValue>(
    () => ({ ...staticValue, measureTeamNameInWindow, toolTipMigrationData }),
    [staticValue, measureTeamNameInWindow, toolTipMigrationData],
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
