import type { PdfDocumentObject } from '@embedpdf/models';
import { applyToBox, type Box, inflate, isFlat, type Matrix, overlaps } from '../../view/pageSpace';
import { factsOf } from './openFile';
import { documentPointer, heap, type Pdfium, readFilled, withFloats, withMemory } from './pdfium';
import { matrixOf } from './vectorPaths';

const pathType = 2;
const imageType = 3;
const shadingType = 4;
const formType = 5;

/** In pixels a point. */
const asPlan = 1;
const asShaded = 150 / 72;
/** A mask is often finer than its picture. */
const asScanned = 300 / 72;
const mostPixels = 16_000_000;
const segmentsOfFrame = 5;
/** What the engine tells of each colour part where a pattern fills: one that repeats a piece, and one of shades. */
const ofPieces = 191;
const ofShades = 255;
const grey = 128;
/** Each draws the whole page. */
const mostTrials = 20;

/** A page in the engine's memory: nothing that happens here is in the file before the page is written. */
class PageSheet {
  constructor(
    private readonly pdfium: Pdfium,
    private readonly document: number,
    private readonly pagePtr: number,
    private readonly seen: Box,
    private readonly areas: Box[],
  ) {}

  private objects(): number[] {
    const { raw } = this.pdfium;
    const count = raw.FPDFPage_CountObjects(this.pagePtr);
    return Array.from({ length: count }, (_, index) => raw.FPDFPage_GetObject(this.pagePtr, index));
  }

  /** As much as the page shows of it. `place` is that of the form around it. */
  private boxOf(object: number, place: Matrix = [1, 0, 0, 1, 0, 0]): Box {
    const bounds = readFilled(this.pdfium, 4, (pointer) =>
      this.pdfium.raw.FPDFPageObj_GetBounds(object, pointer, pointer + 4, pointer + 8, pointer + 12),
    ) as Box;
    const [left, bottom, right, top] = applyToBox(place, bounds);
    const [seenLeft, seenBottom, seenRight, seenTop] = this.seen;
    return [Math.max(left, seenLeft), Math.max(bottom, seenBottom), Math.min(right, seenRight), Math.min(top, seenTop)];
  }

  private isTouched(object: number) {
    const box = this.boxOf(object);
    return this.areas.some((area) => overlaps(area, box));
  }

  private replace(index: number, old: number, parts: number[]) {
    const { raw } = this.pdfium;
    raw.FPDFPage_RemoveObject(this.pagePtr, old);
    for (const [at, part] of parts.entries()) raw.FPDFPage_InsertObjectAtIndex(this.pagePtr, part, index + at);
    raw.FPDFPageObj_Destroy(old);
  }

  /** Each while the page shows none of the others. */
  private eachAlone<T>(objects: number[], use: (object: number) => T): T[] {
    const show = (object: number, isShown: boolean) => this.pdfium.raw.FPDFPageObj_SetIsActive(object, isShown);
    for (const object of objects) show(object, false);
    const results = objects.map((object) => {
      show(object, true);
      const result = use(object);
      show(object, false);
      return result;
    });
    for (const object of objects) show(object, true);
    return results;
  }

  /** Gives blue, green, red and cover of each pixel. */
  private draw<T>(
    [left, bottom, right, top]: Box,
    density: number,
    use: (pixels: Uint8Array, bitmap: number) => T,
    ground = 0,
  ): T {
    const { raw } = this.pdfium;
    const [wide, high] = [right - left, top - bottom];
    const scale = Math.min(density, Math.sqrt(mostPixels / (wide * high)));
    const [width, height] = [wide, high].map((length) => Math.max(1, Math.round(length * scale)));
    const [x, y] = [width / wide, height / high];
    const bitmap = raw.FPDFBitmap_Create(width, height, 1);
    if (!bitmap) throw new RangeError('Out of memory');
    try {
      raw.FPDFBitmap_FillRect(bitmap, 0, 0, width, height, ground);
      const place = [x, 0, 0, y, (this.seen[0] - left) * x, (top - this.seen[3]) * y];
      withFloats(this.pdfium, [...place, 0, 0, width, height], (matrix) =>
        raw.FPDF_RenderPageBitmapWithMatrix(bitmap, this.pagePtr, matrix, matrix + 24, 0),
      );
      const start = raw.FPDFBitmap_GetBuffer(bitmap);
      return use(heap(this.pdfium).subarray(start, start + width * height * 4), bitmap);
    } finally {
      raw.FPDFBitmap_Destroy(bitmap);
    }
  }

  look = () => this.draw(this.seen, asPlan, (pixels) => pixels.slice());

  /** What touched forms hold goes to the page itself. Gives how many there were to be asked for. */
  takeApart(isApart: (form: number) => boolean): number {
    const { raw } = this.pdfium;
    let forms = 0;
    for (let index = 0; index < raw.FPDFPage_CountObjects(this.pagePtr); index++) {
      const form = raw.FPDFPage_GetObject(this.pagePtr, index);
      if (raw.FPDFPageObj_GetType(form) !== formType || !this.isTouched(form)) continue;
      if (!isApart(forms++)) continue;
      this.replace(index, form, this.partsOf(form));
      // The first part may be a form, too.
      index--;
    }
    return forms;
  }

  private partsOf(form: number): number[] {
    const { raw } = this.pdfium;
    const place = matrixOf(this.pdfium, form);
    const count = raw.FPDFFormObj_CountObjects(form);
    const parts = Array.from({ length: count }, (_, at) => raw.FPDFFormObj_GetObject(form, at));
    // Patterns and masks are measured from the form, and would lie elsewhere without it.
    const pictureFor = (part: number) => {
      const box = this.boxOf(part, place);
      if (raw.FPDFPageObj_GetType(part) === formType || isFlat(box)) return undefined;
      const isBound = this.hasPattern(part, box, ofPieces, ofShades) || this.hasMask(part, box);
      return isBound ? this.drawnPicture(box, asScanned) : undefined;
    };
    const pictures = this.eachAlone(this.objects(), (object) =>
      object === form ? this.eachAlone(parts, pictureFor) : [],
    ).flat();
    return parts.map((part, at) => {
      raw.FPDFFormObj_RemoveObject(form, part);
      raw.FPDFPageObj_Transform(part, ...place);
      raw.FPDFPageObj_TransformClipPath(part, ...place);
      const picture = pictures[at];
      if (picture) raw.FPDFPageObj_Destroy(part);
      return picture ?? part;
    });
  }

  replaceByPictures() {
    const objects = this.objects();
    for (const [index, picture] of this.eachAlone(objects, (object) => this.pictureFor(object)).entries()) {
      if (picture) this.replace(index, objects[index], [picture]);
    }
  }

  /** Nothing where the engine can work with the object itself. */
  private pictureFor(object: number): number | undefined {
    const { raw } = this.pdfium;
    const type = raw.FPDFPageObj_GetType(object);
    const box = this.boxOf(object);
    if (box[2] <= box[0] || box[3] <= box[1]) return undefined;
    if (type === shadingType) return this.drawnPicture(box, asShaded);
    if (!this.isTouched(object)) return undefined;
    if (type === formType) {
      const isHidden = this.draw(box, asPlan, coverOf)[1] === 0;
      return isHidden || this.colorsGround(box) ? undefined : this.drawnPicture(box, asScanned);
    }
    const isTransparent = raw.FPDFPageObj_HasTransparency(object);
    if (type === pathType) {
      const isFrame = raw.FPDFPath_CountSegments(object) <= segmentsOfFrame;
      const needsPicture =
        this.hasPattern(object, box, ofPieces) || this.hasMask(object, box) || (!isFrame && this.isCutOff(object, box));
      // Touched drawings go anyway, but frames stay, with what they show.
      return needsPicture && (isFrame || !this.colorsGround(box)) ? this.drawnPicture(box, asScanned) : undefined;
    }
    if (type !== imageType) return undefined;
    const [least, most] = this.draw(box, asPlan, coverOf);
    const isEven = least === most;
    if (isEven && isTransparent && this.colorsGround(box)) {
      this.unshare(object);
      return undefined;
    }
    // What the page hides for now stays so. What only the picture itself says of that is lost, and it would come to light.
    if (isEven && most === 0) {
      return raw.FPDFPageObj_CountMarks(object) > 0 ? undefined : this.drawnPicture(box, asPlan);
    }
    return least === 255 ? this.copyOf(object) : this.drawnPicture(box, this.densityOf(object));
  }

  /** As a marker does, say. */
  private colorsGround(box: Box): boolean {
    const alone = this.draw(box, asPlan, (pixels) => pixels.slice());
    const laidOn = alone.map((part, at) => {
      const cover = alone[at | 3] / 255;
      return at % 4 === 3 ? 255 : part * cover + grey * (1 - cover);
    });
    return !this.draw(box, asPlan, (pixels) => looksAlike(pixels, laidOn), 0xff000000 + grey * 0x10101);
  }

  /** Without the line around it. */
  private insideOf(object: number, box: Box): Box {
    const [line = 0] = readFilled(this.pdfium, 1, (pointer) =>
      this.pdfium.raw.FPDFPageObj_GetStrokeWidth(object, pointer),
    );
    return inflate(box, -line - 1);
  }

  /** Other colours are seen than the one that the engine tells of patterns. */
  private hasPattern(object: number, box: Box, ...told: number[]): boolean {
    const { raw } = this.pdfium;
    const inside = this.insideOf(object, box);
    const tone = withMemory(this.pdfium, 16, (pointer) => {
      const places = [0, 4, 8, 12].map((offset) => pointer + offset) as [number, number, number, number];
      if (!raw.FPDFPageObj_GetFillColor(object, ...places)) return undefined;
      const [red, green, blue] = places.map((place) => raw.pdfium.getValue(place, 'i32'));
      return told.find((tone) => tone === red && tone === green && tone === blue);
    });
    if (tone === undefined || isFlat(inside)) return false;
    const isOther = (part: number, at: number) => at % 4 < 3 && Math.abs(part - tone) > 8;
    return this.draw(inside, asPlan, (pixels) =>
      pixels.some((part, at) => isOther(part, at) && pixels[at | 3] === 255),
    );
  }

  private hasMask(object: number, box: Box): boolean {
    const inside = this.insideOf(object, box);
    if (!this.pdfium.raw.FPDFPageObj_HasTransparency(object) || isFlat(inside)) return false;
    const [least, most] = this.draw(inside, asPlan, coverOf);
    return least < most;
  }

  /** The engine would write what is left of a drawing without the clipping around it. */
  private isCutOff(path: number, [left, bottom, right, top]: Box): boolean {
    const { raw } = this.pdfium;
    const clip = raw.FPDFPageObj_GetClipPath(path);
    for (let index = raw.FPDFClipPath_CountPaths(clip) - 1; index >= 0; index--) {
      const count = raw.FPDFClipPath_CountPathSegments(clip, index);
      if (count > segmentsOfFrame) return true;
      for (let at = 0; at < count; at++) {
        const segment = raw.FPDFClipPath_GetPathSegment(clip, index, at);
        const [x, y] = readFilled(this.pdfium, 2, (pointer) =>
          raw.FPDFPathSegment_GetPoint(segment, pointer, pointer + 4),
        );
        if ((x > left && x < right) || (y > bottom && y < top)) return true;
      }
    }
    return false;
  }

  private densityOf(picture: number): number {
    const { raw } = this.pdfium;
    const [a, b, c, d] = matrixOf(this.pdfium, picture);
    return withMemory(this.pdfium, 8, (pointer) => {
      raw.FPDFImageObj_GetImagePixelSize(picture, pointer, pointer + 4);
      const [width, height] = [0, 4].map((offset) => raw.pdfium.getValue(pointer + offset, 'i32'));
      return Math.max(asScanned, width / Math.hypot(a, b), height / Math.hypot(c, d));
    });
  }

  private newPicture(bitmap: number, place: number[]): number {
    const { raw } = this.pdfium;
    const picture = raw.FPDFPageObj_NewImageObj(this.document);
    raw.FPDFImageObj_SetBitmap(0, 0, picture, bitmap);
    withFloats(this.pdfium, place, (matrix) => raw.FPDFPageObj_SetMatrix(picture, matrix));
    return picture;
  }

  private drawnPicture(box: Box, density: number): number {
    const place = [box[2] - box[0], 0, 0, box[3] - box[1], box[0], box[1]];
    return this.draw(box, density, (_, bitmap) => this.newPicture(bitmap, place));
  }

  private withPixelsOf<T>(picture: number, use: (bitmap: number) => T): T | undefined {
    const bitmap = this.pdfium.raw.FPDFImageObj_GetBitmap(picture);
    if (!bitmap) return undefined;
    const result = use(bitmap);
    this.pdfium.raw.FPDFBitmap_Destroy(bitmap);
    return result;
  }

  private copyOf = (picture: number) =>
    this.withPixelsOf(picture, (bitmap) => this.newPicture(bitmap, matrixOf(this.pdfium, picture)));

  /** Other places that show the same picture keep theirs in the file. */
  private unshare = (picture: number) =>
    this.withPixelsOf(picture, (bitmap) => this.pdfium.raw.FPDFImageObj_SetBitmap(0, 0, picture, bitmap));
}

function coverOf(pixels: Uint8Array): [least: number, most: number] {
  let [least, most] = [255, 0];
  for (let at = 3; at < pixels.length; at += 4) {
    least = Math.min(least, pixels[at]);
    most = Math.max(most, pixels[at]);
  }
  return [least, most];
}

function looksAlike(before: Uint8Array, after: Uint8Array) {
  const different = before.reduce((count, part, at) => count + (Math.abs(part - after[at]) > 32 ? 1 : 0), 0);
  return different < before.length / 10_000;
}

/**
 * Blacking something out, the engine writes the page anew, and spoils some of what it draws well: shadings would be gone,
 * forms that state a place of their own would lie elsewhere, masked pictures would disappear, and a picture would get its
 * hole on every page that shows it. What is seen only through a pattern or a mask would stay in the file. So touched forms
 * are taken apart before, and the rest becomes pictures of its own.
 */
export function makeRewritable(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  pageIndex: number,
  pagePtr: number,
  areas: Box[],
) {
  const { raw } = pdfium;
  const document = documentPointer(pdfium, file);
  const { left, bottom, width, height } = factsOf(file.pages[pageIndex]);
  const sheetOf = (pointer: number) =>
    new PageSheet(pdfium, document, pointer, [left, bottom, left + width, bottom + height], areas);
  const sheet = sheetOf(pagePtr);
  let look: Uint8Array | undefined;
  const tryApart = (isApart: (form: number) => boolean) => {
    const copy = raw.EPDF_LoadPageNormalized(document, pageIndex, 0);
    const trial = sheetOf(copy);
    const forms = trial.takeApart(isApart);
    look ??= forms > 0 ? sheet.look() : undefined;
    const isSame = !look || looksAlike(look, trial.look());
    raw.FPDF_ClosePage(copy);
    return { forms, isSame };
  };
  const all = tryApart(() => true);
  /** Of some, the parts would shine through each other, or lose the mask that they share. */
  const apart: boolean[] = [];
  for (let { forms } = all; !all.isSame && apart.length < Math.min(forms, mostTrials); ) {
    const next = tryApart((form) => apart[form] ?? form === apart.length);
    forms = next.forms;
    if (apart.length < forms) apart.push(next.isSame);
  }
  sheet.takeApart((form) => apart[form] ?? all.isSame);
  sheet.replaceByPictures();
}
