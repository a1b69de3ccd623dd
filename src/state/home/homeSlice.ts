/*
 * Keeps the tab, layout and selection of Home. Multiple mode depends on the selection: emptying
 * it, or moving to a screen without a document list, ends the mode.
 */
import type { PayloadAction } from '@reduxjs/toolkit';
import { setCurrentScreen } from '../app/appSlice';
import { createAppSlice } from '../createAppSlice';
import { DocListType, DocumentFilterTypes } from '../document/documentEnums';
import { RouteName } from '../navigation/routeName';
import type { DocumentData } from '../records';

/** The tab, layout and selection of Home. Kept on sign-out, but not saved across app starts. */
export interface HomeState {
  tab: DocumentFilterTypes;
  layout: DocListType;
  isMultipleMode: boolean;
  selected: DocumentData[];
}

export const initialState: HomeState = {
  tab: DocumentFilterTypes.MyDocument,
  layout: DocListType.List,
  isMultipleMode: false,
  selected: [],
};

/**
 * Typed as `string[]` so that `includes` accepts any screen name, not just these two.
 */
const listScreens: string[] = [RouteName.DOCUMENT, RouteName.FOLDER_DOCUMENT_LIST];

const homeSlice = createAppSlice({
  name: 'home',
  initialState,
  reducers: {
    setTab(state, { payload }: PayloadAction<DocumentFilterTypes>) {
      state.tab = payload;
    },
    setLayout(state, { payload }: PayloadAction<DocListType>) {
      state.layout = payload;
    },
    setIsMultipleMode(state, { payload }: PayloadAction<boolean>) {
      // Doesn't touch `selected`, so leaving the mode this way keeps the selected documents.
      state.isMultipleMode = payload;
    },
    setSelected(state, { payload }: PayloadAction<DocumentData[]>) {
      state.selected = payload;
      // Deselecting the last document ends the mode, but selecting one doesn't start it.
      if (payload.length === 0) state.isMultipleMode = false;
    },
  },
  extraReducers: (builder) =>
    builder.addCase(setCurrentScreen, (state, { payload }) => {
      // Clear the selection on screens without a document list.
      if (!listScreens.includes(payload)) state.selected = [];
      // Must follow the clearing above to see its result. It also ends a mode that was started
      // without selecting anything.
      if (state.selected.length === 0) state.isMultipleMode = false;
    }),
});

export const { setTab, setLayout, setIsMultipleMode, setSelected } = homeSlice.actions;

export const homeReducer = homeSlice.reducer;
