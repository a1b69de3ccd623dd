/*
 * Checks that redacting an image on one page removes it from the file only if nothing else draws
 * it. Most cases go through blackOutFirst, which gives two pages the same resources, redacts the
 * first page, and compares pictures of the second one from before and after. It also searches the
 * saved streams for the image data. The two tables hold what the second page shows: in the first
 * it needs the image, in the second the image is merely listed. The last test covers the opposite
 * problem, names that are used but not listed.
 */
import { deflateSync } from 'node:zlib';
import { decodePDFRawStream, PDFDict, PDFDocument, PDFName, PDFRawStream, type PDFRef } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../../jest/viewerEngine';
import type { OpenedFile, RedactedFile, RenderedImage } from '../../protocol';

const space = { BBox: [0, 0, 400, 400] };
/** Some programs write a `BBox` for images, too. */
const picture = { Subtype: 'Image', Width: 16, Height: 16, BitsPerComponent: 8, ColorSpace: 'DeviceGray', ...space };
const form = { Subtype: 'Form', ...space };
/**
 * Scales the image, which is one unit wide and high, to 400 by 400. The cases replace the first X,
 * which is the name of the image.
 */
const drawn = '400 0 0 400 0 0 cm /X Do ';
const asHex = { Filter: 'ASCIIHexDecode' };
/**
 * The closing bracket marks the end of the data for the hex filter.
 */
const hex = (content: string) => `${Buffer.from(content).toString('hex')}>`;

type Add = (content: string | Uint8Array, facts?: object) => PDFRef;
interface Pages {
  first?: string;
  second: PDFRef;
  /** Resources of both pages besides the image X. */
  listed?: Record<string, Record<string, unknown>>;
  comment?: PDFRef;
}
/**
 * The reference to the shared resources is passed in before they exist, so that forms, fonts and
 * appearances can point to them.
 */
type Make = (add: Add, Resources: PDFRef) => Pages;

/** Both pages share their resources. Redacts the first page; `make` defines what the second one shows. */
async function blackOutFirst(make: Make) {
  const bytes = await makeFile((file, page) => {
    const { context } = file;
    const add: Add = (content, facts = {}) => context.register(context.stream(content, facts as never));
    const resources = context.nextRef();
    const { first = drawn, second, listed = {}, comment } = make(add, resources);
    // XObject is taken out, so that its entries are added beside X instead of replacing it.
    const { XObject, ...others } = listed;
    // The text has 16 characters and is repeated 16 times, which gives the 256 bytes of a gray
    // image of 16 by 16 pixels. It also makes the image easy to find again.
    const X = add('Ann Hall, at sea'.repeat(16), picture);
    context.assign(resources, context.obj({ XObject: { X, ...XObject }, ...others } as never));
    for (const [{ node }, content] of [[page, add(first)] as const, [file.addPage([400, 400]), second] as const]) {
      node.set(PDFName.of('Resources'), resources);
      node.set(PDFName.of('Contents'), content);
    }
    const stamp = { Type: 'Annot', Subtype: 'Stamp', F: 4, Rect: [0, 0, 400, 400], AP: { N: comment } };
    file.getPage(1).node.set(PDFName.of('Annots'), context.obj((comment ? [stamp] : []) as never));
  });
  const call = await startEngine();
  const look = async ({ pages }: OpenedFile) => {
    // A scale of 0.1 turns the 400 units of the page into 40 pixels.
    const request = { pageKey: pages[1].key, scale: 0.1, x: 0, y: 0, width: 40, height: 40 };
    return new Uint8Array((await call<RenderedImage>('render', request)).pixels);
  };
  const opened = await call<OpenedFile>('openFile', bytes, '');
  const before = await look(opened);
  const areas = [{ pageKey: opened.pages[0].key, boxes: [[100, 100, 300, 300]] }];
  const saved = (await call<RedactedFile>('redact', areas, [], [])).bytes;
  const { context } = await PDFDocument.load(saved);
  // Streams are decoded before the search, because the engine may have compressed the image data.
  const holdsPicture = context.enumerateIndirectObjects().some(([, object]) => {
    return object instanceof PDFRawStream && Buffer.from(decodePDFRawStream(object).decode()).includes('Ann Hall');
  });
  // The saved bytes are opened again, so the second picture shows the new file and uses its own
  // page keys.
  return { before, after: await look(await call<OpenedFile>('openFile', saved, '')), holdsPicture };
}

/**
 * In a name, #58 stands for X, and a percent sign ends the name and starts a comment. The
 * truncated stream lacks the last four bytes, the checksum, though its data is complete.
 */
const needed: Record<string, Make> = {
  'an escaped name': (add) => ({ second: add(drawn.replace('X', '#58')) }),
  'a name followed by a comment': (add) => ({ second: add(drawn.replace('X', 'X%\n')) }),
  'truncated content': (add) => ({
    second: add(deflateSync(drawn).subarray(0, -4), { Filter: 'FlateDecode' }),
  }),
  'a compressed form XObject with the resources of the page': (add) => ({
    second: add('/F Do'),
    listed: { XObject: { F: add(hex(drawn), { ...form, ...asHex }) } },
  }),
  'an annotation appearance without a type': (add, Resources) => ({
    second: add(' '),
    comment: add(drawn, { ...space, Resources }),
  }),
};

it.each(Object.keys(needed))('keeps a redacted image for another page that uses it through %s', async (name) => {
  const { before, after } = await blackOutFirst(needed[name]);
  // An empty page would have hardly any different values. Without this check, two blank pictures
  // would count as equal.
  expect(new Set(before).size).toBeGreaterThan(3);
  expect(after).toEqual(before);
});

/**
 * Removal can take several rounds: once the form or font is dropped from the list, nothing uses
 * the image any more.
 */
const unneeded: Record<string, Make> = {
  'on a page with another compression': (add) => ({ second: add(hex('0 0 9 9 re f'), asHex) }),
  'for a form XObject that used it only in the redaction area': (add, Resources) => ({
    first: '/F Do',
    second: add('0 0 9 9 re f'),
    listed: { XObject: { F: add(drawn, { ...form, Resources }) } },
  }),
  'for a font that draws letters with it': (add, Resources) => {
    const CharProcs = { a: add('1 0 d0 /X Do') };
    const letters = { FirstChar: 65, LastChar: 65, Widths: [1], Encoding: { Differences: [65, 'a'] }, CharProcs };
    const T = { Subtype: 'Type3', FontBBox: [0, 0, 1, 1], FontMatrix: [1, 0, 0, 1, 0, 0], Resources, ...letters };
    // At size 200 from the point 100, 100, the letter fills exactly the redacted box from 100 to
    // 300.
    return { first: 'BT /T 200 Tf 100 100 Td (A) Tj ET', second: add('0 0 9 9 re f'), listed: { Font: { T } } };
  },
};

it.each(Object.keys(unneeded))('removes a redacted image that is still listed %s', async (name) => {
  expect((await blackOutFirst(unneeded[name])).holdsPicture).toBe(false);
});

it('lists all resources that a page uses, even those from an unpacked form XObject', async () => {
  const bytes = await makeFile(({ context }, page) => {
    // Only the form lists Firm. When its content moves into the page, the page's own resources
    // need an entry for each state that is named there.
    const Resources = {
      ExtGState: { Firm: { ca: 1 } },
      Font: { T: { Type: 'Font', Subtype: 'Type1', BaseFont: 'Helvetica' } },
    };
    // The second text is 200 units lower, outside the box, so some content that needs the state
    // remains.
    const words = '/Firm gs BT /T 20 Tf 20 300 Td (Ann Hall) Tj 0 -200 Td (agrees) Tj ET';
    const F = context.register(context.stream(words, { ...form, Resources }));
    page.node.set(PDFName.of('Resources'), context.obj({ XObject: { F } }));
    page.node.set(PDFName.of('Contents'), context.register(context.stream('/F Do')));
  });
  const call = await startEngine();
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const areas = [{ pageKey: pages[0].key, boxes: [[10, 290, 200, 320]] }];
  const { node } = (await PDFDocument.load((await call<RedactedFile>('redact', areas, [], [])).bytes)).getPage(0);
  const content = Buffer.from(decodePDFRawStream(node.Contents() as PDFRawStream).decode()).toString('latin1');
  const listed = node.Resources()?.lookup(PDFName.of('ExtGState'), PDFDict).keys().map(String);
  const named = [...content.matchAll(/(\S+) gs/g)].map(([, name]) => name);
  // With no names found, the next check would pass without testing anything.
  expect(named).toContain('/Firm');
  expect(listed).toEqual(expect.arrayContaining(named));
});
