import type { AnnotationMap } from './annotationDetail';

/**
 * Copies maps into a new one. Ids come from other people's programs: only without a prototype are "constructor" and
 * "__proto__" ids like any other.
 */
export const createAnnotationMap = (...maps: AnnotationMap[]): AnnotationMap =>
  Object.assign(Object.create(null), ...maps);
