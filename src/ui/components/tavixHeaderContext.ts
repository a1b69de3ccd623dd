import { createContext, type RefObject } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';

/** The header scrolls the list to snap the title. */
export interface ScrollableList {
  scrollToOffset(params: { offset: number; animated?: boolean }): void;
}

export interface TavixHeaderContextValue {
  /** Height of the header's title part, or 0 until it is measured. */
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
