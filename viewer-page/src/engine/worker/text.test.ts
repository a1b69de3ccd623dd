/*
 * Builds small PDF files with pdf-lib and runs them through the engine, to check links, the
 * outline, the boxes of letters, and search. Each test starts an engine, writes raw PDF objects
 * into a file, and opens it with `openFile` before it asks for anything. Expected boxes are left,
 * bottom, right, top, with the origin at the bottom left of the page.
 */
import { type PDFContext, PDFName, PDFString } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../jest/viewerEngine';
import type { PageLink, PageText, SearchHit } from '../protocol';

it('ignores a link to another file, even if its target also exists in this one', async () => {
  const call = await startEngine();
  const bytes = await makeFile(({ context, catalog }, page) => {
    catalog.set(PDFName.of('Dests'), context.obj({ prices: [page.ref, 'Fit'] }));
    // The first link stays within the file, the second names another file. Only the first may come
    // back, although `prices` exists here for both.
    for (const F of [{}, { S: 'GoToR', F: PDFString.of('prices.pdf') }]) {
      // `F` is spread last, so that its `S` replaces `GoTo` by `GoToR`.
      const A = { S: 'GoTo', D: 'prices', ...F };
      page.node.addAnnot(context.register(context.obj({ Type: 'Annot', Subtype: 'Link', Rect: [0, 0, 9, 9], A })));
    }
  });
  await call('openFile', bytes, '');
  expect(await call<PageLink[]>('readLinks', 0)).toEqual([{ box: [0, 0, 9, 9], destination: { pageIndex: 0 } }]);
});

it('reads no destination for an outline entry whose page has been deleted', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file) => {
    const { context, catalog } = file;
    // The added page comes after the one that `makeFile` passes to other tests, so its index is 1.
    const entry = { Title: PDFString.of('Prices'), Dest: [file.addPage().ref, 'Fit'] };
    const item = context.register(context.obj(entry));
    catalog.set(PDFName.of('Outlines'), context.obj({ First: item, Last: item }));
  });
  await call('openFile', bytes, '');
  expect(await call('readOutline')).toMatchObject([{ title: 'Prices', destination: { pageIndex: 1 } }]);
  await call('changePages', { kind: 'delete', indexes: [1] });
  // The entry itself stays, only without a target. `toEqual` treats an undefined `destination`
  // like a missing one.
  expect(await call('readOutline')).toEqual([{ title: 'Prices', children: [] }]);
});

// A letter is 20 by 20 at 20, 300, so the first is [20, 300, 40, 320] and the second starts at 40.
// Halved by the page's matrix, they are the two boxes of the first case. `0 Tz` scales the width
// to zero, so both letters stay at 20, and their matrix has no inverse; the boxes must still be
// finite.
it.each([
  ['fill their whole box', '', 0.5, [10, 150, 20, 160, 20, 150, 30, 160]],
  ['have no width', '0 Tz', 1, [20, 300, 20, 320, 20, 300, 20, 320]],
])('finds letters that %s in a form XObject', async (_name, style, scale, boxes) => {
  const call = await startEngine();
  const bytes = await makeFile(({ context }, page) => {
    const facts = { Type: 'Font', Subtype: 'Type3', FontBBox: [0, 0, 1, 1], FontMatrix: [1, 0, 0, 1, 0, 0] };
    const letters = { FirstChar: 65, LastChar: 65, Widths: [1], Encoding: { Differences: [65, 'A'] } };
    // The glyph paints the full unit square. With the identity as the font's matrix, size 20 makes
    // it 20 units wide and high.
    const CharProcs = { A: context.register(context.stream('1 0 0 0 1 1 d1 0 0 1 1 re f')) };
    const Resources = { Font: { F: { ...facts, ...letters, CharProcs } } };
    const inner = context.stream(`BT /F 20 Tf ${style} 20 300 Td (AA) Tj ET`, {
      Subtype: 'Form',
      BBox: [0, 0, 400, 400],
      Resources,
    });
    // The page lists only the form. The font is in the form's own resources.
    page.node.set(PDFName.of('Resources'), context.obj({ XObject: { X: context.register(inner) } }));
    page.node.set(PDFName.of('Contents'), context.register(context.stream(`${scale} 0 0 ${scale} 0 0 cm /X Do`)));
  });
  await call('openFile', bytes, '');
  // Spread into a plain array, because `toEqual` also compares the type, and a typed array would
  // not match.
  expect([...(await call<PageText>('readPageText', 0)).boxes]).toEqual(boxes);
});

/** The codes 61 to 63 are the letter seen, the ligature lam-alef, and the letter mim. */
function makeArabicFont(context: PDFContext) {
  // Pairs of a code and its text in UTF-16. Code 62 stands for two letters, which is what makes it
  // a ligature.
  const letters = '<61> <0633> <62> <06440627> <63> <0645>';
  const map = `begincmap 1 begincodespacerange <00> <ff> endcodespacerange 3 beginbfchar ${letters} endbfchar endcmap`;
  const facts = { Type: 'Font', Subtype: 'TrueType', BaseFont: 'Arial', FirstChar: 0x61, LastChar: 0x63 };
  return { ...facts, Widths: [500, 500, 500], ToUnicode: context.register(context.stream(map)) };
}

function makeChineseFont(context: PDFContext) {
  const BaseFont = 'STSong-Light';
  const CIDSystemInfo = { Registry: PDFString.of('Adobe'), Ordering: PDFString.of('GB1'), Supplement: 2 };
  // There is no font file in the descriptor, so PDFium has to find a substitute and take the text
  // from the encoding.
  const FontDescriptor = { Type: 'FontDescriptor', FontName: BaseFont, Flags: 4, Ascent: 880, Descent: -120 };
  const descendant = { Type: 'Font', Subtype: 'CIDFontType0', BaseFont, CIDSystemInfo, FontDescriptor };
  const DescendantFonts = [context.register(context.obj(descendant))];
  return { Type: 'Font', Subtype: 'Type0', BaseFont, Encoding: 'UniGB-UCS2-H', DescendantFonts };
}

// The Arabic codes are in the order seen from left to right, mim first, while the expected word is
// in reading order. The Chinese codes are Unicode already. Without stated widths, each Chinese
// glyph is as wide as the font size: two of 20 reach from 20 to 60.
it.each([
  ['an Arabic word with a ligature', makeArabicFont, '636261', 'سلام', [20, 296, 51, 319]],
  ['Chinese without an embedded font', makeChineseFont, '4e2d56fd', '中国', [20, 295, 60, 317]],
])('reads, finds and marks %s', async (_name, makeFont, codes, words, box) => {
  const hits: SearchHit[] = [];
  // Hits arrive through this callback while the search runs, not as the result of the call.
  const call = await startEngine((found) => hits.push(...(found as SearchHit[])));
  const bytes = await makeFile(({ context }, page) => {
    page.node.set(PDFName.of('Resources'), context.obj({ Font: { F: makeFont(context) } }));
    page.node.set(PDFName.of('Contents'), context.register(context.stream(`BT /F 20 Tf 20 300 Td <${codes}> Tj ET`)));
  });
  await call('openFile', bytes, '');
  expect(String.fromCodePoint(...(await call<PageText>('readPageText', 0)).characters)).toBe(words);
  await call('search', words, 0);
  // One hit with one box: the letters of a word, including both of the ligature, have to merge
  // into a single mark.
  expect(hits.map(({ boxes }) => boxes.map((found) => found.map(Math.round)))).toEqual([[box]]);
});
