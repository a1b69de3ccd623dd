import { applyToBox, type Box, type Matrix, overlaps } from '../../view/pageSpace';
import { heap, type Pdfium, withFloats, withMemory } from './pdfium';
import { matrixOf, multiply } from './vectorPaths';

const imageType = 3;
const formType = 5;
/** As scanners see it: a mask is often finer than its picture. */
const pixelsPerPoint = 300 / 72;
const mostPixels = 16_000_000;

const setMatrix = (pdfium: Pdfium, object: number, matrix: Matrix) =>
  withFloats(pdfium, [...matrix], (pointer) => pdfium.raw.FPDFPageObj_SetMatrix(object, pointer));

function pixelSize(pdfium: Pdfium, picture: number): [number, number] {
  const { raw } = pdfium;
  return withMemory(pdfium, 8, (pointer) => {
    raw.FPDFImageObj_GetImagePixelSize(picture, pointer, pointer + 4);
    return [raw.pdfium.getValue(pointer, 'i32'), raw.pdfium.getValue(pointer + 4, 'i32')];
  });
}

function hasHoles(pdfium: Pdfium, bitmap: number): boolean {
  const { raw } = pdfium;
  const start = raw.FPDFBitmap_GetBuffer(bitmap);
  const size = raw.FPDFBitmap_GetStride(bitmap) * raw.FPDFBitmap_GetHeight(bitmap);
  const pixels = heap(pdfium).subarray(start, start + size);
  for (let at = 3; at < pixels.length; at += 4) if (pixels[at] < 255) return true;
  return false;
}

function mergeMask(pdfium: Pdfium, document: number, picture: number, [a, b, c, d]: Matrix) {
  const { raw } = pdfium;
  const own = matrixOf(pdfium, picture);
  const [width, height] = pixelSize(pdfium, picture);
  const wide = Math.max(width, Math.hypot(a, b) * pixelsPerPoint);
  const high = Math.max(height, Math.hypot(c, d) * pixelsPerPoint);
  const scale = Math.min(1, Math.sqrt(mostPixels / (wide * high)));
  setMatrix(pdfium, picture, [Math.ceil(wide * scale), 0, 0, Math.ceil(high * scale), 0, 0]);
  const bitmap = raw.FPDFImageObj_GetRenderedBitmap(document, 0, picture);
  setMatrix(pdfium, picture, own);
  if (!bitmap) return;
  if (hasHoles(pdfium, bitmap)) raw.FPDFImageObj_SetBitmap(0, 0, picture, bitmap);
  raw.FPDFBitmap_Destroy(bitmap);
}

/**
 * Blacking out a part of a picture, the engine spoils masks that aren't laid out like the picture itself, as in scans
 * made of layers: all of it would turn black. Such pictures get a mask that it can work with.
 */
export function mergeMasks(pdfium: Pdfium, document: number, pagePtr: number, areas: Box[]) {
  const { raw } = pdfium;
  const visit = (object: number, toPage: Matrix) => {
    const type = raw.FPDFPageObj_GetType(object);
    if (type !== formType && type !== imageType) return;
    const place = multiply(toPage, matrixOf(pdfium, object));
    for (let at = 0; type === formType && at < raw.FPDFFormObj_CountObjects(object); at++) {
      visit(raw.FPDFFormObj_GetObject(object, at), place);
    }
    // What the page itself makes transparent would become so twice.
    if (type !== imageType || raw.FPDFPageObj_HasTransparency(object)) return;
    const box = applyToBox(place, [0, 0, 1, 1]);
    if (areas.some((area) => overlaps(area, box))) mergeMask(pdfium, document, object, place);
  };
  for (let at = 0; at < raw.FPDFPage_CountObjects(pagePtr); at++) {
    visit(raw.FPDFPage_GetObject(pagePtr, at), [1, 0, 0, 1, 0, 0]);
  }
}
