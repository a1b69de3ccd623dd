/*
 * Reads the viewer's comment and annotation maps for the rest of the app. The combined selector
 * passes both maps to createAnnotationMap, annotations first, and depends on no other state.
 */
import { createAnnotationMap } from '@/xfdf/annotationMap';
import { createDeepEqualSelector, createFieldSelector } from '../createDeepEqualSelector';
import type { RootState } from '../rootReducer';

export const getCommentsObjectState = createFieldSelector((state) => state.viewer.commentsObject);
export const getNormalAnnotationsObject = createFieldSelector((state) => state.viewer.normalAnnotationsObject);

export const getAnnotationsAndCommentsObjectState = createDeepEqualSelector(
  [(state: RootState) => state.viewer.normalAnnotationsObject, (state: RootState) => state.viewer.commentsObject],
  createAnnotationMap,
);
