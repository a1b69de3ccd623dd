/*
 * Keeps the viewer's comments, its other annotations and its deleted threads in one slice. Merges
 * are left to mergeCommentObjectsData, while the other two actions set both visible maps at once
 * or return to the initial state.
 */
import { createAnnotationMap } from '@/xfdf/annotationMap';
import { createPlainSlice } from '../createPlainSlice';
import { type AnnotationMaps, type AnnotationMerge, mergeCommentObjectsData } from './mergeCommentObjectsData';

export type ViewerState = AnnotationMaps;

export const initialState: ViewerState = {
  commentsObject: createAnnotationMap(),
  normalAnnotationsObject: createAnnotationMap(),
  deletedThreads: createAnnotationMap(),
};

const viewerSlice = createPlainSlice('viewer', initialState, {
  // The copy is shallow: replacing a whole map on it leaves the previous state alone, but the maps
  // themselves are still shared.
  mergeCommentsObject: (state: ViewerState, merge: AnnotationMerge): ViewerState =>
    mergeCommentObjectsData({ ...state }, merge),

  setCommentObjects: (
    state: ViewerState,
    { commentsObject, normalAnnotationsObject }: Omit<AnnotationMaps, 'deletedThreads'>,
  ): ViewerState => ({ ...state, commentsObject, normalAnnotationsObject }),

  clearAnnotationsInViewer: (): ViewerState => initialState,
});

export const { mergeCommentsObject, setCommentObjects, clearAnnotationsInViewer } = viewerSlice.actions;

export const viewerReducer = viewerSlice.reducer;
