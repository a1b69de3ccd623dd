import { Crashlog } from '@/services/errors/crashlog';
import { getState } from '@/services/storeAccess';
import type { AnnotationDetail, AnnotationItem } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import { elementChildren, firstByName, parseXml, serializeXml } from '@/xfdf/xmlDocument';
import type { OpenViewer } from '../session/OpenViewer';

const prepared = new WeakSet<OpenViewer>();

function splitCommand(xfdf: string): AnnotationItem[] {
  const document = parseXml(xfdf);
  const holder = document && firstByName(document, AnnotationEvent.MODIFY);
  const items = (holder ? elementChildren(holder) : []).map((element) => ({
    annotationId: PDFCore.getAttributeFromAnnotionNode(element, 'name'),
    xfdf: PDFCore.buildExportXfdfCommandProps(serializeXml(element), AnnotationEvent.MODIFY)?.xfdfCommand ?? '',
    isReply: PDFCore.isReplyAnnotNode(element),
  }));
  // Replies can only be added after their root.
  return items.sort((a, b) => Number(a.isReply) - Number(b.isReply));
}

/** Returns annotations from the viewer, whether the server knows them or not. */
export async function readViewerAnnotations(viewer: OpenViewer, isMeant: (annotationId: string) => boolean) {
  const length = (await viewer.current?.getPageCount()) ?? 0;
  const pages = Array.from({ length }, (_, index) => viewer.current?.getAnnotationsOnPage(index + 1));
  const annotList = (await Promise.all(pages)).flatMap((found) => found ?? []).filter(({ id }) => isMeant(id));
  return annotList.length > 0 ? splitCommand((await viewer.current?.exportAnnotations({ annotList })) ?? '') : [];
}

/** Adds annotations that exist only in the file, such as those of other programs, before a panel first opens. */
export async function getDefaultXfdfInFileIfNecessary(viewer: OpenViewer) {
  if (!viewer.current || prepared.has(viewer)) return;
  prepared.add(viewer);
  try {
    const { commentsObject, normalAnnotationsObject } = getState().viewer;
    const roots = [commentsObject, normalAnnotationsObject].flatMap(Object.values<AnnotationDetail>);
    const known = new Set(roots.flatMap(({ annotationId, replyLists }) => [annotationId, ...Object.keys(replyLists)]));
    viewer.mergeComments(await readViewerAnnotations(viewer, (id) => !known.has(id)));
  } catch (error) {
    // The panels then show only annotations from the server.
    Crashlog.reportError(error);
  }
}
