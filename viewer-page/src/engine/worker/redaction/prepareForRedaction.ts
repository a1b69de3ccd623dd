import type { PdfDocumentObject } from '@embedpdf/models';
import { applyToBox, type Box, inflate, isFlat, type Matrix, overlaps } from '../../../view/pageSpace';
import { pageInfoOf } from '../openFile';
import { documentPointer, heap, PageObjectType, type Pdfium, readFilled, withFloats, withMemory } from '../pdfium';
import { matrixOf } from '../vectorPaths';

/** In pixels a point. */
const previewScale = 1;
const gradientScale = 150 / 72;
/** A mask is often finer than its picture. */
const imageScale = 300 / 72;
const maxPixels = 16_000_000;
/** Of all pictures together that a page gets: the engine holds each until the file is written. */
const maxPixelsPerPage = 4 * maxPixels;
const invisible = 3;
const white = 0xffffffff;
/** Smoothed, the edges of a picture take on some of what lies beside them. */
const clear = 0x00ffffff;
const maxFrameSegments = 5;
/** What the engine tells of each colour part where a pattern fills: one that repeats a piece, and one of shades. */
const tilingPatternTone = 191;
const shadingPatternTone = 255;
const grey = 128;
/** Each draws the whole page. */
const maxAttempts = 8;

type Color = [red: number, green: number, blue: number, alpha: number];

/** A page in the engine's memory: nothing that happens here is in the file before the page is written. */
class PageObjects {
  /** How much of their fineness the pictures keep. */
  private resolutionFactor = 1;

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

  private objectsInForm(form: number): number[] {
    const { raw } = this.pdfium;
    const count = raw.FPDFFormObj_CountObjects(form);
    return Array.from({ length: count }, (_, index) => raw.FPDFFormObj_GetObject(form, index));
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

  private isInRedactedArea(object: number) {
    const box = this.boxOf(object);
    return this.areas.some((area) => overlaps(area, box));
  }

  private insert(index: number, parts: number[]) {
    for (const [at, part] of parts.entries()) {
      this.pdfium.raw.FPDFPage_InsertObjectAtIndex(this.pagePtr, part, index + at);
    }
  }

  private limitResolutionFor(boxes: Box[]) {
    const sizes = boxes.map(([left, bottom, right, top]) => Math.max(0, right - left) * Math.max(0, top - bottom));
    const points = sizes.reduce((sum, size) => sum + size, 0);
    this.resolutionFactor = Math.min(1, Math.sqrt(maxPixelsPerPage / points) / imageScale);
  }

  /** Each of the chosen ones while the page shows none of the others. Afterwards the engine writes all of them anew. */
  private renderEachAlone(objects: number[], chosen: number[], use: (object: number) => void) {
    if (chosen.length === 0) return;
    const show = (object: number, isShown: boolean) => this.pdfium.raw.FPDFPageObj_SetIsActive(object, isShown);
    for (const object of objects) show(object, false);
    for (const object of chosen) {
      show(object, true);
      use(object);
      show(object, false);
    }
    for (const object of objects) show(object, true);
  }

  /** Gives blue, green, red and cover of each pixel. */
  private renderBox<T>(
    [left, bottom, right, top]: Box,
    density: number,
    use: (pixels: Uint8Array, bitmap: number) => T,
    background = clear,
  ): T {
    const { raw } = this.pdfium;
    const [wide, high] = [right - left, top - bottom];
    const scale = Math.min(density, Math.sqrt(maxPixels / (wide * high)));
    const [width, height] = [wide, high].map((length) => Math.max(1, Math.round(length * scale)));
    const [x, y] = [width / wide, height / high];
    const bitmap = raw.FPDFBitmap_Create(width, height, 1);
    if (!bitmap) throw new RangeError('Out of memory');
    try {
      raw.FPDFBitmap_FillRect(bitmap, 0, 0, width, height, background);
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

  /** Also what nothing has happened to. */
  writeAll() {
    const { raw } = this.pdfium;
    for (const object of this.objects()) {
      raw.FPDFPageObj_SetIsActive(object, false);
      raw.FPDFPageObj_SetIsActive(object, true);
    }
    raw.FPDFPage_GenerateContent(this.pagePtr);
  }

  at = (indexes: number[]) => {
    const objects = this.objects();
    return indexes.map((index) => objects[index]);
  };

  /** Where the engine puts the parts of a colour, and what stands there. */
  private withColor<T>(use: (places: Color, read: () => Color) => T): T {
    return withMemory(this.pdfium, 16, (pointer) => {
      const places: Color = [pointer, pointer + 4, pointer + 8, pointer + 12];
      return use(places, () => places.map((place) => this.pdfium.raw.pdfium.getValue(place, 'i32')) as Color);
    });
  }

  /** Of words and drawings, the engine forgets colours that were mixed for a press, say. */
  recolor(objects: number[]) {
    const { raw } = this.pdfium;
    this.withColor((places, read) => {
      for (const object of objects) {
        if (raw.FPDFPageObj_GetFillColor(object, ...places)) raw.FPDFPageObj_SetFillColor(object, ...read());
        if (raw.FPDFPageObj_GetStrokeColor(object, ...places)) raw.FPDFPageObj_SetStrokeColor(object, ...read());
      }
    });
  }

  remove(objects: number[]) {
    for (const object of objects) {
      this.pdfium.raw.FPDFPage_RemoveObject(this.pagePtr, object);
      this.pdfium.raw.FPDFPageObj_Destroy(object);
    }
  }

  /** The places in the row of objects of those that look otherwise on `written`, which should be the same page. */
  findDamagedObjects(written: PageObjects): number[] {
    const { raw } = this.pdfium;
    const isWritten = (object: number) => raw.FPDFPageObj_GetType(object) !== PageObjectType.shading;
    const objects = this.objects();
    const [own, theirs] = [objects.filter(isWritten), written.objects().filter(isWritten)];
    const spots = this.spotsOf(differencesOf(this.renderPreview(), written.renderPreview()));
    if (spots.length === 0 || own.length !== theirs.length) return [];
    const suspects = [...own.keys()].filter((at) => {
      const box = this.boxOf(own[at]);
      const isOwnMatter = raw.FPDFPageObj_GetType(own[at]) === PageObjectType.form && this.isInRedactedArea(own[at]);
      return !isOwnMatter && box[0] < box[2] && box[1] < box[3] && spots.some((spot) => overlaps(spot, box));
    });
    const renderingsOn = (sheet: PageObjects, row: number[]) => {
      const renderings: Rendering[] = [];
      const boxes = suspects.map((at) => this.boxOf(own[at]));
      const chosen = suspects.map((at) => row[at]);
      sheet.renderEachAlone(sheet.objects(), chosen, () => {
        renderings.push(sheet.renderBox(boxes[renderings.length], previewScale, this.toRendering, white));
      });
      return renderings;
    };
    const [before, after] = [renderingsOn(this, own), renderingsOn(written, theirs)];
    // What lies in a hidden layer would be seen there.
    const isSeen = ({ pixels }: Rendering) => pixels.some((part) => part < 255);
    const isDamaged = (_: number, index: number) =>
      isSeen(before[index]) && !isSameRendering(before[index], after[index]);
    return suspects.filter(isDamaged).map((at) => objects.indexOf(own[at]));
  }

  /** Squares on the page, with some room around each. */
  private spotsOf({ places, width }: { places: number[]; width: number }): Box[] {
    const side = 8;
    const [left, , right, top] = this.seen;
    const size = ((right - left) / width) * side;
    const squares = new Map<string, Box>();
    for (const place of places) {
      const [column, row] = [(place >> 2) % width, Math.floor((place >> 2) / width)].map((at) => Math.floor(at / side));
      const [x, y] = [left + column * size, top - row * size];
      squares.set(`${column} ${row}`, [x - 1, y - size - 1, x + size + 1, y + 1]);
    }
    return [...squares.values()];
  }

  renderPreview = (): Rendering => this.renderBox(this.seen, previewScale, this.toRendering, white);

  private toRendering = (pixels: Uint8Array, bitmap: number): Rendering => ({
    pixels: pixels.slice(),
    width: this.pdfium.raw.FPDFBitmap_GetWidth(bitmap),
  });

  hasFormsInRedactedArea = () =>
    this.objects().some(
      (object) => this.pdfium.raw.FPDFPageObj_GetType(object) === PageObjectType.form && this.isInRedactedArea(object),
    );

  /** What touched forms hold goes to the page itself. Gives how many there were to be asked for. */
  flattenForms(shouldFlatten: (form: number) => boolean): number {
    const { raw } = this.pdfium;
    let forms = 0;
    for (let index = 0; index < raw.FPDFPage_CountObjects(this.pagePtr); index++) {
      const form = raw.FPDFPage_GetObject(this.pagePtr, index);
      if (raw.FPDFPageObj_GetType(form) !== PageObjectType.form || !this.isInRedactedArea(form)) continue;
      if (!shouldFlatten(forms++)) continue;
      const parts = this.partsOf(form);
      raw.FPDFPage_RemoveObject(this.pagePtr, form);
      raw.FPDFPageObj_Destroy(form);
      this.insert(index, parts);
      // The first part may be a form, too.
      index--;
    }
    return forms;
  }

  private partsOf(form: number): number[] {
    const { raw } = this.pdfium;
    const place = matrixOf(this.pdfium, form);
    const parts = this.objectsInForm(form);
    // Patterns are measured from the form, and how something shines through is written down there.
    const mayDependOnForm = parts.filter(
      (part) =>
        raw.FPDFPageObj_GetType(part) !== PageObjectType.form &&
        !isFlat(this.boxOf(part, place)) &&
        (raw.FPDFPageObj_HasTransparency(part) ||
          this.toneOf(part, tilingPatternTone, shadingPatternTone) !== undefined),
    );
    const images = new Map<number, number>();
    const renderIfDependent = (part: number) => {
      const box = this.boxOf(part, place);
      const dependsOnForm =
        raw.FPDFPageObj_HasTransparency(part) || this.hasPattern(part, box, tilingPatternTone, shadingPatternTone);
      if (dependsOnForm) images.set(part, this.renderToImage(box, imageScale));
    };
    if (mayDependOnForm.length > 0) {
      this.limitResolutionFor(mayDependOnForm.map((part) => this.boxOf(part, place)));
      this.renderEachAlone(this.objects(), [form], () =>
        this.renderEachAlone(parts, mayDependOnForm, renderIfDependent),
      );
    }
    return this.detachFromForm(form).flatMap((part) => {
      const image = images.get(part);
      return image ? [image, ...this.invisibleTextOf(part)] : [part];
    });
  }

  /** What a form held, in the places that it had there. */
  private detachFromForm(form: number): number[] {
    const { raw } = this.pdfium;
    const place = matrixOf(this.pdfium, form);
    const parts = this.objectsInForm(form);
    for (const part of parts) {
      raw.FPDFFormObj_RemoveObject(form, part);
      raw.FPDFPageObj_Transform(part, ...place);
      raw.FPDFPageObj_TransformClipPath(part, ...place);
    }
    return parts;
  }

  /** People go on searching and selecting what is drawn by a picture now. Uses up the object. */
  private invisibleTextOf(object: number): number[] {
    const { raw } = this.pdfium;
    const type = raw.FPDFPageObj_GetType(object);
    if (type === PageObjectType.text) {
      raw.FPDFTextObj_SetTextRenderMode(object, invisible);
      return [object];
    }
    const words =
      type === PageObjectType.form ? this.detachFromForm(object).flatMap((part) => this.invisibleTextOf(part)) : [];
    raw.FPDFPageObj_Destroy(object);
    return words;
  }

  /** Of those with which the engine can't work itself. `withTwin` lends a page like this one, to try things on. */
  rasterizeObjects(damaged: ReadonlySet<number>, withTwin: (use: (twin: PageObjects) => void) => void) {
    const { raw } = this.pdfium;
    const objects = this.objects();
    const chosen = [...objects.keys()].filter((index) => {
      const type = raw.FPDFPageObj_GetType(objects[index]);
      return (
        type === PageObjectType.shading ||
        damaged.has(objects[index]) ||
        (type !== PageObjectType.text && this.isInRedactedArea(objects[index]))
      );
    });
    if (chosen.length === 0) return;
    const images = new Map<number, number>();
    withTwin((twin) => {
      const twins = twin.objects();
      twin.limitResolutionFor(chosen.map((index) => this.boxOf(objects[index])));
      const indexes = new Map(chosen.map((index) => [twins[index], index]));
      twin.renderEachAlone(twins, [...indexes.keys()], (object) => {
        const index = indexes.get(object) ?? 0;
        const isDamaged = damaged.has(objects[index]);
        const image = isDamaged ? twin.renderToImage(twin.boxOf(object), imageScale) : twin.imageFor(object);
        if (image === 'own') this.unshareImage(objects[index]);
        else if (image) images.set(index, image);
      });
    });
    // From the last: words may come with a picture, and move what follows.
    for (const index of chosen.reverse()) {
      const image = images.get(index);
      if (!image) continue;
      raw.FPDFPage_RemoveObject(this.pagePtr, objects[index]);
      this.insert(index, [image, ...this.invisibleTextOf(objects[index])]);
    }
  }

  /** Nothing where the engine can work with the object itself. */
  private imageFor(object: number): number | 'own' | undefined {
    const { raw } = this.pdfium;
    const type = raw.FPDFPageObj_GetType(object);
    const box = this.boxOf(object);
    if (box[2] <= box[0] || box[3] <= box[1]) return undefined;
    if (type === PageObjectType.shading) return this.renderToImage(box, gradientScale);
    if (type === PageObjectType.form) {
      const image = this.renderToImage(box, imageScale);
      // The engine doesn't tell how it lies on its ground; markers do it so.
      if (this.blendsWithBackdrop(box)) raw.FPDFPageObj_SetBlendMode(image, 'Multiply');
      return image;
    }
    const isTransparent = raw.FPDFPageObj_HasTransparency(object);
    if (type === PageObjectType.path) {
      const isFrame = raw.FPDFPath_CountSegments(object) <= maxFrameSegments;
      const needsPicture =
        this.hasPattern(object, box, tilingPatternTone) ||
        this.hasMask(object, box) ||
        (!isFrame && this.isClipped(object, box));
      // Touched drawings go anyway, but frames stay, with what they show.
      return needsPicture && (isFrame || !this.blendsWithBackdrop(box))
        ? this.renderToImage(box, imageScale)
        : undefined;
    }
    if (type !== PageObjectType.image) return undefined;
    const [least, most] = this.renderBox(box, previewScale, alphaRangeOf);
    const isEven = least === most;
    if (isEven && isTransparent && this.blendsWithBackdrop(box)) return 'own';
    // What the page hides for now stays so. What only the picture itself says of that is lost, and it would come to light.
    if (isEven && most === 0) {
      return raw.FPDFPageObj_CountMarks(object) > 0 ? undefined : this.renderToImage(box, previewScale);
    }
    return least === 255 ? this.copyImage(object) : this.renderToImage(box, this.densityOf(object));
  }

  /** As a marker does, say. */
  private blendsWithBackdrop(box: Box): boolean {
    const { pixels: alone, width } = this.renderBox(box, previewScale, this.toRendering);
    const laidOn = alone.map((part, at) => {
      const alpha = alone[at | 3] / 255;
      return at % 4 === 3 ? 255 : part * alpha + grey * (1 - alpha);
    });
    const onGround = this.renderBox(box, previewScale, this.toRendering, 0xff000000 + grey * 0x10101);
    return !isSameRendering(onGround, { pixels: laidOn, width });
  }

  /** Without the line around it. */
  private insideOf(object: number, box: Box): Box {
    const [line = 0] = readFilled(this.pdfium, 1, (pointer) =>
      this.pdfium.raw.FPDFPageObj_GetStrokeWidth(object, pointer),
    );
    return inflate(box, -line - 1);
  }

  private toneOf(object: number, ...told: number[]): number | undefined {
    return this.withColor((places, read) => {
      if (!this.pdfium.raw.FPDFPageObj_GetFillColor(object, ...places)) return undefined;
      const [red, green, blue] = read();
      return told.find((tone) => tone === red && tone === green && tone === blue);
    });
  }

  /** Other colours are seen than the one that the engine tells of patterns. */
  private hasPattern(object: number, box: Box, ...told: number[]): boolean {
    const inside = this.insideOf(object, box);
    const tone = this.toneOf(object, ...told);
    if (tone === undefined || isFlat(inside)) return false;
    const isOther = (part: number, at: number) => at % 4 < 3 && Math.abs(part - tone) > 8;
    // Pieces may hold pictures, also hidden ones: only what is plainly grey is none of them.
    const isGap = (part: number, at: number) => tone === tilingPatternTone && at % 4 === 3 && part < 255;
    return this.renderBox(inside, previewScale, (pixels) =>
      pixels.some((part, at) => isGap(part, at) || (isOther(part, at) && pixels[at | 3] === 255)),
    );
  }

  private hasMask(object: number, box: Box): boolean {
    const inside = this.insideOf(object, box);
    if (!this.pdfium.raw.FPDFPageObj_HasTransparency(object) || isFlat(inside)) return false;
    const [least, most] = this.renderBox(inside, previewScale, alphaRangeOf);
    return least < most || most === 0;
  }

  /** The engine would write what is left of a drawing without the clipping around it. */
  private isClipped(path: number, [left, bottom, right, top]: Box): boolean {
    const { raw } = this.pdfium;
    const clip = raw.FPDFPageObj_GetClipPath(path);
    for (let index = raw.FPDFClipPath_CountPaths(clip) - 1; index >= 0; index--) {
      const count = raw.FPDFClipPath_CountPathSegments(clip, index);
      if (count > maxFrameSegments) return true;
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

  private densityOf(image: number): number {
    const { raw } = this.pdfium;
    const [a, b, c, d] = matrixOf(this.pdfium, image);
    return withMemory(this.pdfium, 8, (pointer) => {
      raw.FPDFImageObj_GetImagePixelSize(image, pointer, pointer + 4);
      const [width, height] = [0, 4].map((offset) => raw.pdfium.getValue(pointer + offset, 'i32'));
      return Math.max(imageScale, width / Math.hypot(a, b), height / Math.hypot(c, d));
    });
  }

  private createImageObject(bitmap: number, place: Matrix): number {
    const { raw } = this.pdfium;
    const image = raw.FPDFPageObj_NewImageObj(this.document);
    raw.FPDFImageObj_SetBitmap(0, 0, image, bitmap);
    // Setting its matrix, the engine would write the whole page again and again.
    raw.FPDFPageObj_Transform(image, ...place);
    return image;
  }

  private renderToImage(box: Box, density: number): number {
    const [wide, high] = [box[2] - box[0], box[3] - box[1]];
    return this.renderBox(box, density * this.resolutionFactor, (_, bitmap) =>
      this.createImageObject(bitmap, [wide, 0, 0, high, box[0], box[1]]),
    );
  }

  private withPixelsOf<T>(image: number, use: (bitmap: number) => T): T | undefined {
    const bitmap = this.pdfium.raw.FPDFImageObj_GetBitmap(image);
    if (!bitmap) return undefined;
    try {
      return use(bitmap);
    } finally {
      this.pdfium.raw.FPDFBitmap_Destroy(bitmap);
    }
  }

  private copyImage = (image: number) =>
    this.withPixelsOf(image, (bitmap) => this.createImageObject(bitmap, matrixOf(this.pdfium, image)));

  /** Other places that show the same picture keep theirs in the file. */
  private unshareImage = (image: number) =>
    this.withPixelsOf(image, (bitmap) => this.pdfium.raw.FPDFImageObj_SetBitmap(0, 0, image, bitmap));
}

function alphaRangeOf(pixels: Uint8Array): [least: number, most: number] {
  let [least, most] = [255, 0];
  for (let at = 3; at < pixels.length; at += 4) {
    least = Math.min(least, pixels[at]);
    most = Math.max(most, pixels[at]);
  }
  return [least, most];
}

interface Rendering {
  pixels: Uint8Array;
  width: number;
}

/** The places of colour parts. Edges may lie a little differently. */
function differencesOf(one: Rendering, other: Rendering) {
  const { pixels, width } = one;
  const row = width * 4;
  const around = [-row - 4, -row, -row + 4, -4, 0, 4, row - 4, row, row + 4];
  const isNear = (part: number, { pixels: background }: Rendering, at: number) => {
    const near = around.map((offset) => background[at + offset] ?? background[at]);
    return part >= Math.min(...near) - 32 && part <= Math.max(...near) + 32;
  };
  const places: number[] = [];
  // There are millions.
  for (let at = 0; at < pixels.length; at++) {
    const part = pixels[at];
    const twin = other.pixels[at];
    if (Math.abs(part - twin) > 32 && !(isNear(part, other, at) && isNear(twin, one, at))) places.push(at);
  }
  return { places, width };
}

const isSameRendering = (one: Rendering, other: Rendering) =>
  differencesOf(one, other).places.length < one.pixels.length / 10_000;

/** A file of its own with nothing but that page. */
function withCopy<T>(pdfium: Pdfium, document: number, pageIndex: number, use: (copy: number) => T): T {
  const { raw } = pdfium;
  const copy = raw.FPDF_CreateNewDocument();
  try {
    withMemory(pdfium, 4, (index) => {
      raw.pdfium.setValue(index, pageIndex, 'i32');
      raw.FPDF_ImportPagesByIndex(copy, document, index, 1, 0);
    });
    return use(copy);
  } finally {
    raw.FPDF_CloseDocument(copy);
  }
}

/**
 * Blacking something out, the engine writes the page anew, and spoils some of what it draws well: shadings, patterns,
 * masks, colours mixed for a press, forms that state a place of their own; and a picture would get its hole on every page
 * that shows it. What is seen only through a pattern or a mask would stay in the file. So a copy of the page is written
 * first, to see what suffers. That gets plain colours or becomes a picture, and touched forms are taken apart.
 */
export function prepareForRedaction(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  pageIndex: number,
  pagePtr: number,
  areas: Box[],
) {
  const { raw } = pdfium;
  const document = documentPointer(pdfium, file);
  const { left, bottom, width, height } = pageInfoOf(file.pages[pageIndex]);
  const seen: Box = [left, bottom, left + width, bottom + height];
  const withPageOf = <T>(owner: number, index: number, use: (twin: PageObjects) => T): T => {
    const page = raw.EPDF_LoadPageNormalized(owner, index, 0);
    try {
      return use(new PageObjects(pdfium, owner, page, seen, areas));
    } finally {
      raw.FPDF_ClosePage(page);
    }
  };
  const sheet = new PageObjects(pdfium, document, pagePtr, seen, areas);
  const withOwn = <T>(use: (twin: PageObjects) => T) => withPageOf(document, pageIndex, use);
  /** Only what was written shows whether the engine has kept everything. */
  const tryWriting = <T>(prepare: (twin: PageObjects) => unknown, judge: (written: PageObjects) => T): T =>
    withCopy(pdfium, document, pageIndex, (copy) => {
      withPageOf(copy, 0, (twin) => {
        prepare(twin);
        twin.writeAll();
      });
      return withPageOf(copy, 0, judge);
    });
  const damagedBy = (prepare: (twin: PageObjects) => void) =>
    tryWriting(prepare, (written) => withOwn((own) => own.findDamagedObjects(written)));
  const damaged = damagedBy(() => {});
  const stillDamaged = damaged.length > 0 ? damagedBy((twin) => twin.recolor(twin.at(damaged))) : [];
  const drawn = new Set(sheet.at(stillDamaged));
  sheet.recolor(sheet.at(damaged).filter((object) => !drawn.has(object)));
  /** Of some forms, the parts would shine through each other, or lose the mask that they share. */
  const apart: boolean[] = [];
  let shouldFlatten = (form: number) => apart[form] ?? false;
  if (sheet.hasFormsInRedactedArea()) {
    const removeDamaged = (twin: PageObjects) => twin.remove(twin.at(damaged));
    const preview = withOwn((twin) => {
      removeDamaged(twin);
      return twin.renderPreview();
    });
    const tryFlattening = (choose: (form: number) => boolean) => {
      let forms = 0;
      const flattenForms = (twin: PageObjects) => {
        removeDamaged(twin);
        forms = twin.flattenForms(choose);
      };
      const isSame = tryWriting(flattenForms, (written) => isSameRendering(preview, written.renderPreview()));
      return { forms, isSame };
    };
    const all = tryFlattening(() => true);
    if (all.isSame) shouldFlatten = () => true;
    for (let { forms } = all; !all.isSame && apart.length < Math.min(forms, maxAttempts); ) {
      const next = tryFlattening((form) => apart[form] ?? form === apart.length);
      forms = next.forms;
      if (apart.length < forms) apart.push(next.isSame);
    }
    sheet.flattenForms(shouldFlatten);
  }
  sheet.rasterizeObjects(drawn, (use) =>
    withOwn((twin) => {
      twin.flattenForms(shouldFlatten);
      use(twin);
    }),
  );
}
