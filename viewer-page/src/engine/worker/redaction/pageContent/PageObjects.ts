import { applyToBox, type Box, cornersOf, intersect, type Matrix, overlaps } from '../../../../view/pageSpace';
import type { PageText } from '../../../protocol';
import { heap, PageObjectType, type Pdfium, readFilled, withFloats, withMemory } from '../../pdfium';
import { readTextPage } from '../../text';
import { matrixOf } from '../../vectorPaths';
import { ImageObjects } from './ImageObjects';
import { findMarked, hasTextUnder } from './markedText';
import { PageRenderer } from './PageRenderer';

/**
 * Returns the corners of a small box within a glyph, so that it touches no others. Without a font, glyphs are flat, and
 * PDFium looks for them at their left edge.
 */
function centerOf([left, bottom, right, top]: Box) {
  const [x, y] = [top - bottom < 0.1 ? left : (left + right) / 2, (bottom + top) / 2];
  return cornersOf([x - 0.02, y - 0.02, x + 0.02, y + 0.02]);
}

type Color = [red: number, green: number, blue: number, alpha: number];

/** The objects of a page that PDFium has loaded. Changes reach the file only when the page's content is written. */
export class PageObjects {
  readonly renderer: PageRenderer;
  readonly images: ImageObjects;

  constructor(
    readonly pdfium: Pdfium,
    document: number,
    readonly pagePtr: number,
    readonly visibleBox: Box,
    private readonly redactedAreas: Box[],
    private readonly redactedImages: Map<number, Box[]>,
  ) {
    this.renderer = new PageRenderer(pdfium, pagePtr, visibleBox);
    this.images = new ImageObjects(pdfium, document, this.renderer, redactedImages);
  }

  all(): number[] {
    const { raw } = this.pdfium;
    const count = raw.FPDFPage_CountObjects(this.pagePtr);
    return Array.from({ length: count }, (_, index) => raw.FPDFPage_GetObject(this.pagePtr, index));
  }

  at(indexes: number[]): number[] {
    const objects = this.all();
    return indexes.map((index) => objects[index]);
  }

  inForm(form: number): number[] {
    const { raw } = this.pdfium;
    const count = raw.FPDFFormObj_CountObjects(form);
    return Array.from({ length: count }, (_, index) => raw.FPDFFormObj_GetObject(form, index));
  }

  typeOf(object: number) {
    return this.pdfium.raw.FPDFPageObj_GetType(object);
  }

  /** The visible part of an object. `formMatrix` is needed for an object within a form. */
  boxOf(object: number, formMatrix: Matrix = [1, 0, 0, 1, 0, 0]): Box {
    const bounds = readFilled(this.pdfium, 4, (pointer) =>
      this.pdfium.raw.FPDFPageObj_GetBounds(object, pointer, pointer + 4, pointer + 8, pointer + 12),
    ) as Box;
    return this.visiblePartOf(applyToBox(formMatrix, bounds));
  }

  visiblePartOf = (box: Box): Box => intersect(box, this.visibleBox);

  redactedPartsOf(object: number): Box[] {
    const box = this.boxOf(object);
    return this.redactedAreas.filter((area) => overlaps(area, box)).map((area) => intersect(area, box));
  }

  isInRedactedArea = (object: number) => this.redactedPartsOf(object).length > 0;

  isForm = (object: number) => this.typeOf(object) === PageObjectType.form;

  isFormInRedactedArea = (object: number) => this.isForm(object) && this.isInRedactedArea(object);

  insert(index: number, objects: number[]) {
    for (const [offset, object] of objects.entries()) {
      this.pdfium.raw.FPDFPage_InsertObjectAtIndex(this.pagePtr, object, index + offset);
    }
  }

  /** Takes the object off the page, but doesn't destroy it. */
  detach(object: number) {
    this.pdfium.raw.FPDFPage_RemoveObject(this.pagePtr, object);
  }

  remove(objects: number[]) {
    for (const object of objects) {
      this.detach(object);
      this.pdfium.raw.FPDFPageObj_Destroy(object);
    }
  }

  /** Takes all objects out of a form. They stay where they were on the page. */
  detachFromForm(form: number): number[] {
    const { raw } = this.pdfium;
    const matrix = matrixOf(this.pdfium, form);
    const objects = this.inForm(form);
    for (const object of objects) {
      raw.FPDFFormObj_RemoveObject(form, object);
      raw.FPDFPageObj_Transform(object, ...matrix);
      raw.FPDFPageObj_TransformClipPath(object, ...matrix);
    }
    return objects;
  }

  /** PDFium stores the parts of a colour at the four `pointers`; `read` returns them. */
  private withColor<T>(use: (pointers: Color, read: () => Color) => T): T {
    return withMemory(this.pdfium, 16, (pointer) => {
      const pointers: Color = [pointer, pointer + 4, pointer + 8, pointer + 12];
      return use(pointers, () => pointers.map((part) => this.pdfium.raw.pdfium.getValue(part, 'i32')) as Color);
    });
  }

  fillColorOf(object: number): Color | undefined {
    return this.withColor((pointers, read) =>
      this.pdfium.raw.FPDFPageObj_GetFillColor(object, ...pointers) ? read() : undefined,
    );
  }

  /**
   * Sets the colours of text and paths to their RGB values. PDFium loses those of other colour spaces, such as CMYK.
   */
  convertColors(objects: number[]) {
    const { raw } = this.pdfium;
    this.withColor((pointers, read) => {
      for (const object of objects) {
        if (raw.FPDFPageObj_GetFillColor(object, ...pointers)) raw.FPDFPageObj_SetFillColor(object, ...read());
        if (raw.FPDFPageObj_GetStrokeColor(object, ...pointers)) raw.FPDFPageObj_SetStrokeColor(object, ...read());
      }
    });
  }

  /** Removes text, and the pixels of images, under the redacted areas, and paints these black. */
  redact() {
    this.removeRedactedText();
    this.redactWithout((object, type) => type === PageObjectType.text || this.redactedImages.has(object), true);
  }

  /** Removes only text. Never write the page after that alone: its images would still be complete. */
  removeRedactedText() {
    const { raw } = this.pdfium;
    this.withText((textPage, text) => {
      const marked = findMarked(this.pdfium, textPage, text, this.redactedAreas);
      const objects = new Set([...marked.keys()].map((index) => raw.FPDFText_GetTextObject(textPage, index)));
      const points = Float32Array.from([...marked.values()].flatMap(centerOf).flatMap(({ x, y }) => [x, y]));
      this.without(
        (object, type) => type === PageObjectType.image || (type === PageObjectType.text && !objects.has(object)),
        () =>
          withMemory(this.pdfium, Math.max(1, points.byteLength), (quads) => {
            heap(this.pdfium).set(new Uint8Array(points.buffer), quads);
            raw.EPDFText_RedactInQuads(this.pagePtr, quads, marked.size, true, false);
          }),
      );
    });
    // PDFium misplaces some text in form XObjects.
    if (this.withText((_, text) => hasTextUnder(text, this.redactedAreas))) {
      this.redactWithout((_, type) => type === PageObjectType.image);
    }
  }

  /** Calls `use` with PDFium's text page and its content. */
  private withText<T>(use: (textPage: number, text: PageText) => T): T {
    const { raw } = this.pdfium;
    const textPage = raw.FPDFText_LoadPage(this.pagePtr);
    try {
      return use(textPage, readTextPage(this.pdfium, textPage));
    } finally {
      raw.FPDFText_ClosePage(textPage);
    }
  }

  /**
   * Calls `act` while some objects are inactive, so that PDFium leaves them out. Otherwise, it would redact an image on
   * all pages that show it.
   */
  private without(isSpared: (object: number, type: number) => boolean, act: () => void) {
    const { raw } = this.pdfium;
    const withInner = (object: number): number[] => [
      object,
      ...(this.isForm(object) ? this.inForm(object).flatMap(withInner) : []),
    ];
    const spared = this.all()
      .flatMap(withInner)
      .filter((object) => isSpared(object, this.typeOf(object)));
    for (const object of spared) raw.FPDFPageObj_SetIsActive(object, false);
    act();
    for (const object of spared) raw.FPDFPageObj_SetIsActive(object, true);
  }

  private redactWithout(isSpared: (object: number, type: number) => boolean, paintsBlack = false) {
    this.without(isSpared, () => {
      for (const [left, bottom, right, top] of this.redactedAreas) {
        withFloats(this.pdfium, [left, top, right, bottom], (area) =>
          this.pdfium.raw.EPDFText_RedactInRect(this.pagePtr, area, true, paintsBlack),
        );
      }
    });
  }

  /** Has PDFium write the page's content with all objects, unchanged ones too. */
  rewrite() {
    const { raw } = this.pdfium;
    for (const object of this.all()) {
      raw.FPDFPageObj_SetIsActive(object, false);
      raw.FPDFPageObj_SetIsActive(object, true);
    }
    raw.FPDFPage_GenerateContent(this.pagePtr);
  }
}
