import { createContext, type RefObject } from 'react';
import { Animated, type LayoutRectangle, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import type { TeamData } from '@/state/records';

/** Sizes for positioning the migrated-documents tooltip. */
interface ToolTipMigrationData {
  box1: { width: number; height: number; heightSearchBar: number };
}

/** Position in the window of the team chip whose full name is shown. */
export interface TeamNamePosition extends LayoutRectangle {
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
  setMeasureTeamNameInWindow: (position: TeamNamePosition | undefined) => void;
  setToolTipMigrationData: (
    data: ToolTipMigrationData | ((earlier: ToolTipMigrationData) => ToolTipMigrationData),
  ) => void;
  /** Opens the document after the next sign-in, for users who switch to an account that has access. */
  setDocumentIdWaitingCorrectAccess: (documentId: string) => void;
}

export interface GlobalContextValue extends StaticValue {
  measureTeamNameInWindow: TeamNamePosition | undefined;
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

/** Positions on the screen that components share. Tab, layout and selection are in the store (`homeSelectors`). */
export const GlobalContext = createContext<GlobalContextValue>({
  ...staticDefault,
  measureTeamNameInWindow: undefined,
  toolTipMigrationData: emptyToolTipMigrationData,
});
