import type { AnnotationItem, AnnotationMap } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import type { ViewerStateName } from '@/xfdf/xfdfVocabulary';

/** The annotations of the open document: comment threads, and everything else with the notes written on it. */
export interface AnnotationMaps {
  commentsObject: AnnotationMap;
  normalAnnotationsObject: AnnotationMap;
  /** Whoever takes a deletion back brings the replies back too. */
  deletedThreads: AnnotationMap;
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

function remove(map: AnnotationMap, id: string, deletedThreads: AnnotationMap) {
  if (map[id]) {
    deletedThreads[id] = map[id];
    delete map[id];
    return;
  }
  const rootId = rootOfReply(map, id);
  if (!rootId) return;
  const { [id]: _reply, ...replyLists } = map[rootId].replyLists;
  map[rootId] = { ...map[rootId], replyLists };
}

function mergeList(maps: AnnotationMaps, items: AnnotationItem[]): AnnotationMaps {
  const merged = { ...maps, deletedThreads: { ...maps.deletedThreads } };
  const { deletedThreads } = merged;
  for (const item of items) {
    const { annotationId: id } = item;
    const name = chooseMap(merged, item);
    // One copy for the whole list: a copy for each of a thousand marks takes longer than all else.
    if (merged[name] === maps[name]) merged[name] = { ...maps[name] };
    if (isRemoval(item.xfdf)) {
      remove(merged[name], id, deletedThreads);
      continue;
    }
    if (deletedThreads[id]) merged[name][id] = deletedThreads[id];
    delete deletedThreads[id];
    PDFCore.mergeAnnotationInto(merged[name], item);
  }
  return merged;
}

/** Folds changes into the maps. Given a whole map instead, it is written into `maps`, which the caller must own. */
export function mergeCommentObjectsData(maps: AnnotationMaps, { annotations, updatedState }: AnnotationMerge) {
  if (Array.isArray(annotations)) return mergeList(maps, annotations);
  if (annotations && updatedState && Object.keys(annotations).length > 0) maps[updatedState] = { ...annotations };
  return maps;
}
