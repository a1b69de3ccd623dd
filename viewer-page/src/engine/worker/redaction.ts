import { type PdfAnnotationObject, PdfAnnotationSubtype, type PdfDocumentObject } from '@embedpdf/models';
import { type Box, boxAroundAll, overlaps } from '../../view/pageSpace';
import { boxToEngine } from '../engineSpace';
import { EngineFailure, type RedactedArea } from '../protocol';
import type { FileAnnotations } from './fileAnnotations';
import { factsOf, indexOfPage } from './openFile';
import { forgetPages, holdPage, type Pdfium, settle } from './pdfium';
import { blackOutFacts, blackOutOutline, wordsUnder } from './repeatedWords';
import { makeRewritable } from './rewritablePage';
import { removeDrawings } from './vectorPaths';

const black = '#000000';
const ownName = 'tavix-redaction';

/**
 * Takes everything out of the file that lies under the areas, and leaves black in its place. `values` are those that stood
 * in fields there. Gives all words that went.
 */
export async function redact(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  annotations: FileAnnotations,
  areas: RedactedArea[],
  values: string[],
): Promise<string[]> {
  const gone = values.filter((value) => value.trim());
  for (const area of areas) {
    const { pageKey, boxes } = area;
    const pageIndex = indexOfPage(file, pageKey);
    if (pageIndex < 0 || boxes.length === 0) continue;
    const words = wordsUnder(pdfium, file, pageIndex, boxes);
    gone.push(...words);
    blackOutOutline(pdfium, file, pageIndex, words);
    removeAnnotations(pdfium, annotations, area);
    const mark = markFor(file, pageIndex, boxes);
    // Writing a page can take seconds: it is kept until the engine does so with what it takes out itself.
    const page = holdPage(pdfium, file, pageIndex);
    try {
      await settle(pdfium.native.createPageAnnotation(file, file.pages[pageIndex], mark));
      makeRewritable(pdfium, file, pageIndex, page.pagePtr, boxes);
      removeDrawings(pdfium, page.pagePtr, boxes);
      const isDone = await settle(pdfium.native.applyRedaction(file, file.pages[pageIndex], mark));
      if (!isDone) throw new EngineFailure('other', 'The page could not be redacted');
    } finally {
      page.release();
    }
  }
  blackOutFacts(pdfium, file, gone);
  // Kept pages remember the words that they had.
  forgetPages(pdfium, file);
  return gone;
}

function markFor(file: PdfDocumentObject, pageIndex: number, boxes: Box[]) {
  const asRect = (box: Box) => boxToEngine(factsOf(file.pages[pageIndex]), box);
  return {
    id: ownName,
    pageIndex,
    type: PdfAnnotationSubtype.REDACT,
    // Elsewhere the engine would put the black beside the words.
    rect: asRect(boxAroundAll(boxes)),
    segmentRects: boxes.map(asRect),
    color: black,
    overlayColor: black,
    opacity: 1,
  } as PdfAnnotationObject;
}

/** Whatever touches an area goes whole: comments, links and fields may repeat the words. */
function removeAnnotations({ raw }: Pdfium, annotations: FileAnnotations, { pageKey, boxes }: RedactedArea) {
  annotations.removeWhere(pageKey, (annotation) => {
    // Fields were emptied before, and stay to be filled in again.
    if (raw.FPDFAnnot_GetSubtype(annotation) === PdfAnnotationSubtype.WIDGET) return false;
    const frame = annotations.frameOf(annotation);
    return boxes.some((area) => overlaps(area, frame));
  });
}
