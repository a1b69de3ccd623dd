import { type PdfAnnotationObject, PdfAnnotationSubtype } from '@embedpdf/models';
import type { Box } from '../../../view/pageSpace';
import { boxToEngine } from '../../engineSpace';
import type { RenderedImage } from '../../protocol';
import { indexOfPage, pageInfoOf } from '../openFile';
import { toPromise, withAnnotationNamed, withPage } from '../pdfium';
import type { FileAnnotations } from './FileAnnotations';

/** In pixels. */
const maxImageSize = 1600;

/**
 * Renders one annotation alone, even if it is hidden. Resolves to undefined if the file has no appearance for it and
 * PDFium can't generate one.
 */
export async function renderAnnotation(
  { pdfium, file }: FileAnnotations,
  pageKey: number,
  name: string,
  box: Box,
): Promise<RenderedImage | undefined> {
  const started = performance.now();
  const { raw } = pdfium;
  const page = file.pages[indexOfPage(file, pageKey)];
  if (!page) return undefined;
  /** Returns the previous flags. */
  const changeFlags = (flags: number) =>
    withPage(pdfium, file, page.index, (handle) =>
      withAnnotationNamed(pdfium, handle.pagePtr, name, (annotation) => {
        const hasAppearance = () => raw.EPDFAnnot_HasAppearanceStream(annotation, 0);
        const before = raw.FPDFAnnot_GetFlags(annotation);
        raw.FPDFAnnot_SetFlags(annotation, flags);
        // Saving removes generated appearances. PDFium generates them again when it loads the page's form.
        if (!hasAppearance()) handle.withFormHandle(() => undefined);
        if (hasAppearance()) return before;
        raw.FPDFAnnot_SetFlags(annotation, before);
        return undefined;
      }),
    );
  const rect = boxToEngine(pageInfoOf(page), box);
  const annotation = { id: name, type: PdfAnnotationSubtype.STAMP, rect } as PdfAnnotationObject;
  const options = { scaleFactor: Math.min(4, maxImageSize / Math.max(rect.size.width, rect.size.height)) };
  const flags = changeFlags(0);
  if (flags === undefined) return undefined;
  try {
    const image = await toPromise(pdfium.native.renderPageAnnotationRaw(file, page, annotation, options));
    const { data, width, height } = image;
    return { width, height, pixels: data.buffer as ArrayBuffer, milliseconds: performance.now() - started };
  } finally {
    changeFlags(flags);
  }
}
