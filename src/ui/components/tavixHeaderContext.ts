import { createContext, type RefObject } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';

/** What the header scrolls when it snaps. */
export interface ScrollableList {
  scrollToOffset(params: { offset: number; animated?: boolean }): void;
}

export interface TavixHeaderContextValue {
  /** Of the header's title part; 0 until measured. */
  currentHeaderTitleHeight: number;
  setCurrentHeaderTitleHeight: (height: number) => void;
  /** The screen's list. */
  refList: RefObject<ScrollableList | null>;
  onScrollBegin: () => void;
  onScrollEnd: (event: NativeSyntheticEvent<NativeScrollEvent>) => void;
}

export const TavixHeaderContext = createContext<TavixHeaderContextValue>({
  currentHeaderTitleHeight: 0,
  setCurrentHeaderTitleHeight: () => {},
  refList: { current: null },
  onScrollBegin: () => {},
  onScrollEnd: () => {},
});
