import { constants, inflateSync } from 'node:zlib';
import { PDFDocument, StandardFonts } from '@cantoo/pdf-lib';
import type { Viewer } from './viewerPage';

/** Creates pages of 400 by 500 points, each with a different word in the same position. */
export async function makeFile(
  count = 3,
  change: (file: PDFDocument) => unknown = () => undefined,
): Promise<Uint8Array> {
  const file = await PDFDocument.create();
  const font = await file.embedFont(StandardFonts.Helvetica);
  for (let number = 1; number <= count; number++) {
    const page = file.addPage([400, 500]);
    page.drawText(`Some words around secret${number} and after`, { x: 60, y: 380, size: 14, font });
  }
  await change(file);
  return file.save({ useObjectStreams: false });
}

export const nameIn = (event: Record<string, unknown>) => /name="([^"]+)"/.exec(String(event.xfdfCommand))?.[1] ?? '';

/** Returns the file's content as text, including decompressed streams. */
export function contentOf(file: Buffer): string {
  const text = file.toString('latin1');
  const streams = Array.from(text.matchAll(/>>\s*stream\r?\n/g), ({ index, 0: start }) => index + start.length);
  const unpacked = streams.map((start) => {
    try {
      return inflateSync(file.subarray(start), { finishFlush: constants.Z_SYNC_FLUSH }).toString('latin1');
    } catch {
      // The stream isn't compressed, so `text` already contains it.
      return '';
    }
  });
  return text + unpacked.join('');
}

export const hex = (text: string) => Buffer.from(text, 'latin1').toString('hex').toUpperCase();

/** Measures all elements at once, so that an ongoing zoom doesn't distort the comparison. */
export const framesOf = (viewer: Viewer, ...selectors: string[]) =>
  viewer.frame.evaluate(
    (all) => all.map((selector) => document.querySelector(selector)?.getBoundingClientRect().toJSON() as DOMRect),
    selectors,
  );
