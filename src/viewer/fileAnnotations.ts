/*
 * Collects the annotations that the open file contains but the store doesn't, and merges them into
 * the store. The viewer lists them page by page and exports the unknown ones as one XFDF text,
 * which is split into an item per annotation before the merge.
 */
import { Crashlog } from '@/services/crashlog';
import { dispatch, getState } from '@/services/storeAccess';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import { elementChildren, firstByName, parseXml, serializeXml } from '@/xfdf/xmlDocument';
import type { ViewerSession } from './ViewerSession';

/**
 * Holds sessions weakly, so an entry doesn't keep a closed session in memory.
 */
const prepared = new WeakSet<ViewerSession>();

/**
 * Text that can't be parsed, or has no modify element, gives an empty list. The sort is stable:
 * reply r, root a, root b becomes a, b, r.
 */
function splitCommand(xfdf: string): AnnotationItem[] {
  const document = parseXml(xfdf);
  const holder = document && firstByName(document, AnnotationEvent.MODIFY);
  const items = (holder ? elementChildren(holder) : []).map((element) => ({
    annotationId: PDFCore.getAttributeFromAnnotionNode(element, 'name'),
    xfdf: PDFCore.buildExportXfdfCommandProps(serializeXml(element), AnnotationEvent.MODIFY)?.xfdfCommand ?? '',
    isReply: PDFCore.isReplyAnnotNode(element),
  }));
  // Replies find no place before their roots.
  return items.sort((a, b) => Number(a.isReply) - Number(b.isReply));
}

/** Comments and marks may lie in the file alone, made elsewhere: the panels get them before they are first opened. */
export async function getDefaultXfdfInFileIfNecessary(session: ViewerSession) {
  const viewer = session.viewer.current;
  if (!viewer || prepared.has(session)) return;
  // Marked before the first await, so a second call meanwhile returns at once. The mark stays
  // after a failure, which therefore isn't retried.
  prepared.add(session);
  try {
    // Pages count from 1 here: three pages are asked for as 1, 2 and 3.
    const pages = Array.from({ length: session.pageCount }, (_, index) => viewer.getAnnotationsOnPage(index + 1));
    const { commentsObject, normalAnnotationsObject } = getState().viewer;
    const annotList = (await Promise.all(pages))
      .flatMap((found) => found ?? [])
      .filter(({ id }) => !commentsObject[id] && !normalAnnotationsObject[id]);
    if (annotList.length === 0) return;
    const xfdf = await viewer.exportAnnotations({ annotList });
    dispatch(mergeCommentsObject({ annotations: splitCommand(xfdf ?? '') }));
  } catch (error) {
    // The panels then show what the service knows.
    Crashlog.reportError(error);
  }
}
