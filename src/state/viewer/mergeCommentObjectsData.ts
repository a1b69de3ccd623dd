import type { AnnotationItem, AnnotationMap } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import type { ViewerStateName } from '@/xfdf/xfdfVocabulary';

/** The annotations of the open document: comment threads, and everything else with the notes written on it. */
export interface AnnotationMaps {
  commentsObject: AnnotationMap;
  normalAnnotationsObject: AnnotationMap;
}

type MapName = (typeof ViewerStateName)[keyof typeof ViewerStateName];

export interface AnnotationMerge {
  /** Changes to take up, or a whole map for the place that updatedState names. */
  annotations?: AnnotationItem[] | AnnotationMap;
  updatedState?: MapName;
}

const isRemoval = (xfdf: string) => !xfdf || PDFCore.isDeleteXfdfCommand(xfdf) || PDFCore.isEmptyAnnotation(xfdf);

const rootOfReply = (map: AnnotationMap, replyId: string) =>
  Object.keys(map).find((rootId) => map[rootId].replyLists[replyId]);

function chooseMap(maps: AnnotationMaps, { annotationId, xfdf }: AnnotationItem): MapName {
  // The removal of a reply still names its parent, and lies where the parent does.
  const key = xfdf && PDFCore.isReplyXfdf(xfdf) ? PDFCore.getAttributeFromXfdf(xfdf, 'inreplyto') : annotationId;
  const isNormal =
    maps.normalAnnotationsObject[key] ||
    (xfdf && PDFCore.isNormalAnnotation(xfdf)) ||
    rootOfReply(maps.normalAnnotationsObject, key);
  return isNormal ? 'normalAnnotationsObject' : 'commentsObject';
}

function remove(map: AnnotationMap, id: string): AnnotationMap {
  if (map[id]) {
    const { [id]: _root, ...others } = map;
    return others;
  }
  const rootId = rootOfReply(map, id);
  if (!rootId) return map;
  const { [id]: _reply, ...replyLists } = map[rootId].replyLists;
  return { ...map, [rootId]: { ...map[rootId], replyLists } };
}

function mergeItem(maps: AnnotationMaps, item: AnnotationItem): AnnotationMaps {
  const name = chooseMap(maps, item);
  const merged = isRemoval(item.xfdf)
    ? remove(maps[name], item.annotationId)
    : PDFCore.mergeAnnotations(maps[name], item);
  return { ...maps, [name]: merged };
}

/** Folds changes into the maps. Given a whole map instead, it is written into `maps`, which the caller must own. */
export function mergeCommentObjectsData(maps: AnnotationMaps, { annotations, updatedState }: AnnotationMerge) {
  if (Array.isArray(annotations)) return annotations.reduce(mergeItem, { ...maps });
  if (annotations && updatedState && Object.keys(annotations).length > 0) maps[updatedState] = { ...annotations };
  return maps;
}
