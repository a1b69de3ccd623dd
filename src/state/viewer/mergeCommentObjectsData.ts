import type { AnnotationDetail, AnnotationItem, AnnotationMap } from '@/xfdf/annotationDetail';
import { createAnnotationMap } from '@/xfdf/annotationMap';
import { type CopiedReplies, editReplies } from '@/xfdf/commentMaps';
import { PDFCore } from '@/xfdf/pdfCore';
import type { ViewerStateName } from '@/xfdf/xfdfVocabulary';

/** Annotations of the open document: comment threads, and all other annotations with their notes. */
export interface AnnotationMaps {
  commentsObject: AnnotationMap;
  normalAnnotationsObject: AnnotationMap;
  /** Kept so that undoing a deletion also restores the replies. */
  deletedThreads: AnnotationMap;
}

type MapName = (typeof ViewerStateName)[keyof typeof ViewerStateName];

export interface AnnotationMerge {
  /** Changes to merge, or a complete map that replaces the one named by `updatedState`. */
  annotations?: AnnotationItem[] | AnnotationMap;
  updatedState?: MapName;
}

const isRemoval = (xfdf: string) => !xfdf || PDFCore.isDeleteXfdfCommand(xfdf) || PDFCore.isEmptyAnnotation(xfdf);

/** Maps reply IDs to their threads. Searching all threads for each change would take quadratic time. */
function indexReplies(...maps: AnnotationMap[]) {
  const rootIds = new Map<string, string>();
  for (const [rootId, { replyLists }] of maps.flatMap(Object.entries<AnnotationDetail>)) {
    for (const replyId of Object.keys(replyLists)) rootIds.set(replyId, rootId);
  }
  return rootIds;
}

/** Applies changes to copies of the maps. Each map is copied at most once. */
class Merge {
  readonly merged: AnnotationMaps;
  private readonly copiedReplies: CopiedReplies = new WeakSet();
  private readonly rootIds: Partial<Record<MapName, Map<string, string>>> = {};

  constructor(private readonly maps: AnnotationMaps) {
    this.merged = { ...maps, deletedThreads: createAnnotationMap(maps.deletedThreads) };
  }

  add(item: AnnotationItem) {
    const { annotationId: id, xfdf } = item;
    // The deletion of a reply still names its parent, and the reply is in the same map as its parent.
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
    PDFCore.mergeAnnotationInto(this.mapWithThread(name, threadId), item, this.copiedReplies);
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
    // Includes deleted threads, because they may be restored with their replies.
    this.rootIds[name] ??= indexReplies(deletedThreads, map);
    const rootId = this.rootIds[name].get(replyId);
    const isKnown = rootId !== undefined && this.mapWithThread(name, rootId)[rootId]?.replyLists[replyId];
    return isKnown ? rootId : undefined;
  }

  /** Replies are also added to deleted threads and removed from them, since the deletion may be undone. */
  private mapWithThread(name: MapName, rootId: string): AnnotationMap {
    const { deletedThreads, [name]: map } = this.merged;
    return !map[rootId] && deletedThreads[rootId] ? deletedThreads : map;
  }

  private remove(name: MapName, id: string) {
    const { deletedThreads, [name]: map } = this.merged;
    if (map[id]) {
      deletedThreads[id] = map[id];
      delete map[id];
      return;
    }
    const rootId = this.rootOfReply(name, id);
    const replies = rootId !== undefined && editReplies(this.mapWithThread(name, rootId), rootId, this.copiedReplies);
    if (replies) delete replies[id];
  }
}

/** Merges changes and returns the new maps. A complete map in `annotations` is written into `maps` itself. */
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
