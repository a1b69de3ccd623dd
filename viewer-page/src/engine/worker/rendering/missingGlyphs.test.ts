/*
 * Renders a page whose only text is one glyph of a font that isn't embedded, and counts how many
 * canvases are created. One means that the engine handed the letter to the browser, none that it
 * found nothing to draw.
 */
import { PDFName, PDFString } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../../jest/viewerEngine';
import type { OpenedFile } from '../../protocol';

/**
 * Maps glyph 0x0210, which is 528, to U+0416, the Cyrillic letter Ж.
 */
const letterOfNumber = 'begincmap 1 beginbfchar <0210> <0416> endbfchar endcmap';

/** Contains glyph 528 of a font that isn't embedded. */
const fileWithLetter = (isNamed: boolean) =>
  makeFile(({ context }, page) => {
    const system = { Registry: PDFString.of('Adobe'), Ordering: PDFString.of('Identity'), Supplement: 0 };
    const glyphs = { Type: 'Font', Subtype: 'CIDFontType2', BaseFont: 'Arial', CIDSystemInfo: system };
    const font = {
      Type: 'Font',
      Subtype: 'Type0',
      BaseFont: 'Arial',
      Encoding: 'Identity-H',
      DescendantFonts: [context.register(context.obj(glyphs))],
      ...(isNamed && { ToUnicode: context.register(context.stream(letterOfNumber)) }),
    };
    page.node.setFontDictionary(PDFName.of('F'), context.register(context.obj(font)));
    page.node.set(PDFName.of('Contents'), context.register(context.stream('BT /F 20 Tf 50 50 Td <0210> Tj ET')));
  });

it.each([
  ['named', true, 1],
  ['unknown', false, 0],
])('draws a letter of a missing font only if the file names the letter: %s', async (_name, isNamed, count) => {
  // Without a context, `drawMissingGlyphs` returns PDFium's image unchanged, so the test needs no
  // real canvas, only the number of constructor calls.
  const canvas = jest.fn(() => ({ getContext: () => null }));
  Object.assign(globalThis, { OffscreenCanvas: canvas });
  const call = await startEngine();
  const { pages } = await call<OpenedFile>('openFile', await fileWithLetter(isNamed), '');
  await call('render', { pageKey: pages[0].key, scale: 1, x: 0, y: 0, width: 400, height: 400 });
  expect(canvas).toHaveBeenCalledTimes(count);
});
