import { flagsToNames, type PdfAnnotationObject, PdfAnnotationSubtype } from '@embedpdf/models';
import { readPdfDate } from '../../../annotations/pdfDate';
import { type Box, overlaps } from '../../../view/pageSpace';
import { boxFromEngine, boxToEngine } from '../../engineSpace';
import type { FileAnnotation } from '../../protocol';
import { keyOfPage, pageInfoOf } from '../openFile';
import { forEachAnnotation, readEntry, readFloats, toPromise, withMemory, withPage } from '../pdfium';
import { applyAppearanceColors } from './appearanceColors';
import { type FileAnnotations, isMarkup } from './FileAnnotations';

/** Resolves to the annotations of all pages as the file has them, whatever PDFium sees of them at the moment. */
export async function readAnnotations(annotations: FileAnnotations): Promise<FileAnnotation[]> {
  const { pdfium, file, names, hidden, oversizedContents, tooComplex } = annotations;
  const found: FileAnnotation[] = [];
  names.ensureUniqueNames();
  for (const page of file.pages) {
    const pageKey = keyOfPage(page);
    annotations.prepare(pageKey);
    if (!annotations.hasMarkup(page.index)) continue;
    const onPage = (await toPromise(pdfium.native.getPageAnnotationsRaw(file, page))) as PdfAnnotationObject[];
    const markup = onPage.filter(({ type }) => isMarkup(type));
    const boxOf = ({ rect }: PdfAnnotationObject) => boxFromEngine(pageInfoOf(page), rect);
    const fields = onPage.filter(({ type }) => type === PdfAnnotationSubtype.WIDGET).map(boxOf);
    const frames = framesWithoutAppearance(annotations, page.index);
    const withoutFont = frames.size > 0 ? textsWithoutFont(annotations, page.index) : new Set<string>();
    const dates = datesOnPage(annotations, page.index);
    correctLines(annotations, pageKey, markup, frames);
    for (const annotation of markup) {
      const { id: name } = annotation;
      const flags = hidden.flags.get(pageKey)?.get(name);
      if (flags !== undefined) annotation.flags = flagsToNames(flags);
      Object.assign(annotation, dates.get(name));
      annotation.contents = oversizedContents.of(pageKey, name) ?? annotation.contents;
      const isTooComplex = tooComplex.has(name);
      const frame = frames.get(name);
      if (frame) annotation.rect = boxToEngine(pageInfoOf(page), frame);
      const lacksFont = withoutFont.has(name);
      const isOnField = fields.some((field) => overlaps(field, boxOf(annotation)));
      const hasAppearance = !isTooComplex && !frame;
      found.push({ name, pageKey, annotation, hasAppearance, isTooComplex, lacksFont, isOnField });
    }
  }
  return found;
}

/** By name, the frames of the annotations for which the file has no appearance. */
function framesWithoutAppearance(annotations: FileAnnotations, pageIndex: number) {
  const frames = new Map<string, Box>();
  forEachAnnotation(annotations.pdfium, annotations.file, pageIndex, (annotation) => {
    if (!annotations.generatedAppearances.frameOf(annotation)) return;
    frames.set(annotations.names.of(annotation), annotations.frameOf(annotation));
  });
  return frames;
}

/** By name, the texts for which PDFium can't generate an appearance, because the form lacks their font. */
function textsWithoutFont({ pdfium, file, names }: FileAnnotations, pageIndex: number) {
  const { raw } = pdfium;
  const found = new Set<string>();
  // Loading the form generates the appearances.
  withPage(pdfium, file, pageIndex, (page) => page.withFormHandle(() => undefined));
  forEachAnnotation(pdfium, file, pageIndex, (annotation) => {
    const isText = raw.FPDFAnnot_GetSubtype(annotation) === PdfAnnotationSubtype.FREETEXT;
    if (isText && !raw.EPDFAnnot_HasAppearanceStream(annotation, 0)) found.add(names.of(annotation));
  });
  return found;
}

/** By name. PDFium ignores the time zone of dates and reads all of them as UTC. */
function datesOnPage({ pdfium, file, names }: FileAnnotations, pageIndex: number) {
  const dates = new Map<string, Pick<PdfAnnotationObject, 'modified' | 'created'>>();
  forEachAnnotation(pdfium, file, pageIndex, (annotation) => {
    const [modified, created] = ['M', 'CreationDate'].map((key) => readPdfDate(readEntry(pdfium, annotation, key)));
    dates.set(names.of(annotation), { modified, created });
  });
  return dates;
}

/**
 * Corrects the colours and line widths of `markup`. PDFium reads the width from `BS` only, not from the older `Border`.
 * The default is 1, but few programs draw a border around free text then. Lines without a colour are black, where
 * PDFium says red.
 */
function correctLines(
  { pdfium, names }: FileAnnotations,
  pageKey: number,
  markup: PdfAnnotationObject[],
  framesWithoutAppearance: ReadonlyMap<string, Box>,
) {
  const { raw } = pdfium;
  const isText = ({ type }: PdfAnnotationObject) => type === PdfAnnotationSubtype.FREETEXT;
  const withLines = new Map(
    markup
      .filter((annotation) => isText(annotation) || 'strokeColor' in annotation)
      .map((annotation) => [annotation.id, annotation]),
  );
  if (withLines.size === 0) return;
  names.forEachNamed(pageKey, new Set(withLines.keys()), (annotation, name) => {
    const properties = withLines.get(name);
    if (!properties) return;
    applyAppearanceColors(pdfium, annotation, properties);
    if (!isText(properties) && !('strokeWidth' in properties)) return;
    if (!isText(properties) && !raw.FPDFAnnot_HasKey(annotation, 'C'))
      Object.assign(properties, { strokeColor: '#000000' });
    if (raw.FPDFAnnot_HasKey(annotation, 'BS')) return;
    const width = withMemory(pdfium, 12, (pointer) =>
      raw.FPDFAnnot_GetBorder(annotation, pointer, pointer + 4, pointer + 8)
        ? readFloats(pdfium, pointer + 8, 1)[0]
        : undefined,
    );
    Object.assign(properties, {
      strokeWidth: width ?? (isText(properties) && !framesWithoutAppearance.has(name) ? 0 : 1),
    });
  });
}
