/*
 * Generates PDF files in memory for a bench: plain text, dense curves, a coloured map and a
 * full-page grayscale image, along with annotation messages to lay over such pages. Positions,
 * shades and dots come from index arithmetic with remainders instead of random numbers, so equal
 * arguments give the same drawing on every run. Where the amount of content matters, raw PDF
 * operators are written into the page's content entry rather than drawn through the library's
 * helpers.
 */
import { PDFDocument, PDFName, StandardFonts } from '@cantoo/pdf-lib';

const words = 'Dates are binding unless both sides agree otherwise in writing. ';

export async function textFile(pages: number): Promise<Uint8Array> {
  const file = await PDFDocument.create();
  const font = await file.embedFont(StandardFonts.TimesRoman);
  for (let number = 0; number < pages; number++) {
    const page = file.addPage([595, 842]);
    for (let line = 0; line < 45; line++) page.drawText(words, { x: 60, y: 780 - line * 16, size: 12, font });
  }
  return file.save();
}

/** Creates a page with many curves, similar to a technical drawing. */
export async function drawingFile(curves: number): Promise<Uint8Array> {
  const file = await PDFDocument.create();
  const page = file.addPage([595, 842]);
  // Wraps at the page size, so points stay on the page however large the index gets: index 10
  // gives "370 68", since 910 % 842 is 68.
  const point = (index: number) => `${(index * 37) % 595} ${(index * 91) % 842}`;
  // A curve starts at its own point and uses the next three as two control points and an end.
  // Index 0 gives "0 0 m 37 91 74 182 111 273 c S".
  const paths = Array.from(
    { length: curves },
    (_, index) => `${point(index)} m ${[1, 2, 3].map((step) => point(index + step)).join(' ')} c S`,
  );
  page.node.set(PDFName.of('Contents'), file.context.register(file.context.flateStream(`0.3 w\n${paths.join('\n')}`)));
  return file.save();
}

/** Creates a page that resembles a city map, with filled areas, streets and names. */
export async function mapFile(areas: number): Promise<Uint8Array> {
  const file = await PDFDocument.create();
  const font = await file.embedFont(StandardFonts.Helvetica);
  const page = file.addPage([842, 595]);
  const parts = Array.from({ length: areas }, (_, index) => {
    const [x, y] = [(index * 53) % 830, (index * 97) % 585];
    // Ranges from 0.3 to 0.99, within the 0 to 1 that the rg operator takes. Index 3 gives 93 % 70
    // = 23, so 0.53.
    const shade = ((index * 31) % 70) / 100 + 0.3;
    const street = `0.5 w 0.6 G ${x} ${y} m ${x + 40} ${y + 9} ${x + 60} ${y - 12} ${x + 90} ${y + 5} c S`;
    return `${shade} 0.9 ${shade} rg ${x} ${y} m ${x + 14} ${y + 3} l ${x + 17} ${y + 15} l ${x + 2} ${y + 12} l f ${street}`;
  });
  // Has to come before the labels, because setting Contents replaces the entry and would drop text
  // already drawn.
  page.node.set(PDFName.of('Contents'), file.context.register(file.context.flateStream(parts.join('\n'))));
  for (let index = 0; index < 300; index++) {
    page.drawText(`Street ${index}`, { x: (index * 71) % 800, y: (index * 37) % 580, size: 5, font });
  }
  return file.save();
}

/** Creates a page like a scanner does: a single grayscale image with 300 dpi. */
export async function scanFile(): Promise<Uint8Array> {
  const [width, height] = [2480, 3508];
  const dots = new Uint8Array(width * height).fill(250);
  for (let index = 0; index < dots.length; index++) {
    const [x, y] = [index % width, Math.floor(index / width)];
    // Dark dots fall in the upper 30 rows of every 60, like lines of writing. At x 12, y 2 the sum
    // is 110, 110 % 97 is 13, so the dot becomes 24.
    if (y % 60 < 30 && (x * 7 + y * 13) % 97 < 20) dots[index] = (x * y) % 90;
  }
  const file = await PDFDocument.create();
  const page = file.addPage([595, 842]);
  const { context } = file;
  const kind = { Type: 'XObject', Subtype: 'Image', BitsPerComponent: 8, ColorSpace: 'DeviceGray' };
  const picture = context.register(context.flateStream(dots, { ...kind, Width: width, Height: height }));
  page.node.setXObject(PDFName.of('Scan'), picture);
  // An image fills a unit square, so the matrix stretches it to the page size. The name must match
  // the one given to setXObject.
  page.node.set(PDFName.of('Contents'), context.register(context.stream('595 0 0 842 0 0 cm /Scan Do')));
  return file.save();
}

const kinds = ['square', 'circle', 'highlight', 'ink'];

/** Returns annotations in the format that the server sends, spread over all pages. */
export function storedAnnotations(count: number, pages: number): string[] {
  return Array.from({ length: count }, (_, index) => {
    const kind = kinds[index % kinds.length];
    // Keeps the 40 by 14 box on a 595 by 842 page: left is at most 519 and bottom at most 779.
    const [left, bottom] = [40 + ((index * 13) % 480), 40 + ((index * 29) % 740)];
    const [right, top] = [left + 40, bottom + 14];
    const rect = [left, bottom, right, top].join(',');
    const coords = kind === 'highlight' ? ` coords="${[left, top, right, top, left, bottom, right, bottom]}"` : '';
    const strokes = `<inklist><gesture>${left},${bottom};${left + 20},${top};${right},${bottom}</gesture></inklist>`;
    // The name includes the count, so sets of different sizes can share a document without equal
    // names. Pages count from 0, and pages must be at least 1 for the remainder to be a number.
    const annotation = `<${kind} name="m${count}-${index}" page="${index % pages}" title="maya@example.com" date="D:20260105100000Z" creationdate="D:20260105100000Z" flags="print" rect="${rect}" color="#E44234" width="1"${coords}>${kind === 'ink' ? strokes : ''}</${kind}>`;
    const xfdf = `<?xml version="1.0" encoding="UTF-8"?><xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve"><add>${annotation}</add><modify/><delete/></xfdf>`;
    return JSON.stringify({ annotationId: `m${count}-${index}`, xfdf, action: 'add' });
  });
}
