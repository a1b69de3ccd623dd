import type { AnnotationDetail, AnnotationItem, AnnotationMap } from '@/xfdf/annotationDetail';
import { createAnnotationMap } from '@/xfdf/annotationMap';
import { type CopiedReplies, editReplies } from '@/xfdf/commentMaps';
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

/** Finds the threads of replies. Looking through all threads for each change would take the square of their number. */
function indexReplies(...maps: AnnotationMap[]) {
  const rootIds = new Map<string, string>();
  for (const [rootId, { replyLists }] of maps.flatMap(Object.entries<AnnotationDetail>)) {
    for (const replyId of Object.keys(replyLists)) rootIds.set(replyId, rootId);
  }
  return rootIds;
}

/** Changes copies of the maps, each copied once for the whole list of changes. */
class Merge {
  readonly merged: AnnotationMaps;
  private readonly copiedReplies: CopiedReplies = new WeakSet();
  private readonly rootIds: Partial<Record<MapName, Map<string, string>>> = {};

  constructor(private readonly maps: AnnotationMaps) {
    this.merged = { ...maps, deletedThreads: createAnnotationMap(maps.deletedThreads) };
  }

  add(item: AnnotationItem) {
    const { annotationId: id, xfdf } = item;
    // The removal of a reply still names its parent, and lies where the parent does.
    const threadId = xfdf && PDFCore.isReplyXfdf(xfdf) ? PDFCore.getAttributeFromXfdf(xfdf, 'inreplyto') : id;
    const name = this.chooseMap(threadId, xfdf);
    if (this.merged[name] === this.maps[name]) this.merged[name] = createAnnotationMap(this.maps[name]);
    if (isRemoval(xfdf)) {
      this.remove(name, id);
      return;
    }
    const { deletedThreads, [name]: map } = this.merged;
    if (deletedThreads[id]) map[id] = deletedThreads[id];
    delete deletedThreads[id];
    PDFCore.mergeAnnotationInto(map, item, this.copiedReplies);
    if (threadId !== id) this.rootIds[name]?.set(id, threadId);
  }

  private chooseMap(threadId: string, xfdf: string): MapName {
    const isNormal =
      this.merged.normalAnnotationsObject[threadId] ||
      (xfdf && PDFCore.isNormalAnnotation(xfdf)) ||
      this.rootOfReply('normalAnnotationsObject', threadId);
    return isNormal ? 'normalAnnotationsObject' : 'commentsObject';
  }

  private rootOfReply(name: MapName, replyId: string): string | undefined {
    const { deletedThreads, [name]: map } = this.merged;
    // Deleted threads may come back with their replies.
    this.rootIds[name] ??= indexReplies(deletedThreads, map);
    const rootId = this.rootIds[name].get(replyId);
    return rootId !== undefined && map[rootId]?.replyLists[replyId] ? rootId : undefined;
  }

  private remove(name: MapName, id: string) {
    const { deletedThreads, [name]: map } = this.merged;
    if (map[id]) {
      deletedThreads[id] = map[id];
      delete map[id];
      return;
    }
    const rootId = this.rootOfReply(name, id);
    const replies = rootId !== undefined && editReplies(map, rootId, this.copiedReplies);
    if (replies) delete replies[id];
  }
}

/** Folds changes into the maps. Given a whole map instead, it is written into `maps`, which the caller must own. */
export function mergeCommentObjectsData(maps: AnnotationMaps, { annotations, updatedState }: AnnotationMerge) {
  if (Array.isArray(annotations)) {
    const merge = new Merge(maps);
    for (const item of annotations) merge.add(item);
    return merge.merged;
  }
  if (annotations && updatedState && Object.keys(annotations).length > 0) {
    maps[updatedState] = createAnnotationMap(annotations);
  }
  return maps;
}
