import type { AnnotationMap } from './annotationDetail';

/**
 * Merges maps into a new one. It has no prototype, because IDs from other programs may be "constructor" or "__proto__".
 */
export const createAnnotationMap = (...maps: AnnotationMap[]): AnnotationMap =>
  Object.assign(Object.create(null), ...maps);
