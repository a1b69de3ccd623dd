import { createPlainSlice } from '../createPlainSlice';
import { type AnnotationMaps, type AnnotationMerge, mergeCommentObjectsData } from './mergeCommentObjectsData';

export type ViewerState = AnnotationMaps;

export const initialState: ViewerState = { commentsObject: {}, normalAnnotationsObject: {} };

const viewerSlice = createPlainSlice('viewer', initialState, {
  mergeCommentsObject: (state: ViewerState, merge: AnnotationMerge): ViewerState =>
    mergeCommentObjectsData({ ...state }, merge),

  setCommentObjects: (
    _state: ViewerState,
    { commentsObject, normalAnnotationsObject }: AnnotationMaps,
  ): ViewerState => ({ commentsObject, normalAnnotationsObject }),

  clearAnnotationsInViewer: (): ViewerState => initialState,
});

export const { mergeCommentsObject, setCommentObjects, clearAnnotationsInViewer } = viewerSlice.actions;

export const viewerReducer = viewerSlice.reducer;
