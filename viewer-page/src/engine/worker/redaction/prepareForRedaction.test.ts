/*
 * Tests redaction through the engine's own calls: each test builds a small PDF, opens it, redacts
 * a box and checks what is left. Where looks matter, a page is rendered before and after, and the
 * two are compared by samples, by channel or with `findDifferingBoxes`. The first rendering has to
 * come before `redact`, because the opened page itself changes and keeps its key. Where content
 * must be gone, the tests read the page's text or decode the streams of the saved file. The table
 * `things` feeds one test with many kinds of content that share the resource name "X".
 */
import {
  decodePDFRawStream,
  type PDFContext,
  PDFDict,
  PDFDocument,
  PDFHexString,
  PDFName,
  PDFRawStream,
  PDFString,
} from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../../jest/viewerEngine';
import type { OpenedFile, PageText, RedactedFile, RenderedImage } from '../../protocol';
import { copyPixels, findDifferingBoxes, type Rendering } from './pageContent/compareRenderings';

/**
 * Inverts the samples, since a zero bit paints in a stencil mask but is transparent in a soft
 * mask. With this, the same rows show the same part of the image in both.
 */
const grey = { ColorSpace: 'DeviceGray', Decode: [1, 0] };

it.each([
  { mask: 'a stencil mask', name: 'Mask', more: { ImageMask: true }, matrix: '400 0 0 400 0 0' },
  { mask: 'a soft mask', name: 'SMask', more: grey, matrix: '400 0 0 400 0 0' },
  { mask: 'a rotated stencil mask', name: 'Mask', more: { ImageMask: true }, matrix: '0 400 -400 0 400 0' },
])('keeps the appearance of an image with $mask next to a redaction area', async ({ name, more, matrix }) => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    const { context } = file;
    const image = { Type: 'XObject', Subtype: 'Image' };
    // The mask shows the upper left quarter of the image and a strip at the right.
    const rows = Uint8Array.from({ length: 32 }, (_, at) => (at % 2 ? 0xfc : at < 16 ? 0 : 0xff));
    // Each row has two bytes, one bit a column, and zero bits show the ink. The first byte is 0 in
    // rows 0 to 7, which shows columns 0 to 7. The second is always 0xfc, which shows columns 14
    // and 15.
    const mask = context.stream(rows, { ...image, ...more, Width: 16, Height: 16, BitsPerComponent: 1 });
    // A single black pixel under a mask of 16 by 16, so a replacement drawn at the image's own
    // resolution would lose the shape of the mask.
    const size = { Width: 1, Height: 1, BitsPerComponent: 8, ColorSpace: 'DeviceGray' };
    const ink = context.stream(new Uint8Array(1), { ...image, ...size, [name]: context.register(mask) });
    page.node.setXObject(PDFName.of('Ink'), context.register(ink));
    page.node.set(PDFName.of('Contents'), context.register(context.stream(`${matrix} cm /Ink Do`)));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const request = { pageKey: pages[0].key, scale: 0.1, x: 0, y: 0, width: 40, height: 40 };
  const look = async () => {
    const { pixels } = await call<RenderedImage>('render', request);
    // At scale 0.1, these are the points 50, 150, 250 and 390, in mask columns 2, 6, 10 and 15.
    // Unrotated, the upper two rows give "##.#" and the lower two "...#". The redacted box takes
    // up pixels 19 and 20, so no sample falls into it.
    const at = [5, 15, 25, 39];
    return at.flatMap((y) => at.map((x) => (new Uint8Array(pixels)[(y * 40 + x) * 4] < 128 ? '#' : '.'))).join('');
  };
  const before = await look();
  // Both signs must occur, or a blank page would pass the comparison below.
  expect(new Set(before).size).toBe(2);
  await call('redact', [{ pageKey: pages[0].key, boxes: [[190, 190, 210, 210]] }], [], []);
  expect(await look()).toBe(before);
});

const form = { Type: 'XObject', Subtype: 'Form', BBox: [0, 0, 400, 400] };

/** An image whose bytes are text, so that it can be found in the saved file. */
const photo = (context: PDFContext) => {
  // 256 pixels of one byte each. The text has 16 characters, so every row repeats it and the
  // picture consists of vertical stripes.
  const size = { Width: 16, Height: 16, BitsPerComponent: 8, ColorSpace: 'DeviceGray' };
  return context.stream('Ann Hall, at sea'.repeat(16), { Type: 'XObject', Subtype: 'Image', ...size });
};

const pattern = (context: PDFContext, content: string) => {
  // One tile is as large as the page, so the pattern shows its content once. The content may use
  // `P`, the photo, and `F`, which halves the opacity.
  const facts = { PatternType: 1, PaintType: 1, TilingType: 1, BBox: [0, 0, 400, 400], XStep: 400, YStep: 400 };
  const Resources = { XObject: { P: context.register(photo(context)) }, ExtGState: { F: { ca: 0.5 } } };
  return context.stream(content, { ...facts, Resources });
};

const calGray = ['CalGray', { WhitePoint: [0.95, 1, 1.09] }];

/** Resources named "X", and the page content that uses them. */
const things: Record<string, { kind: string; content: string; make(context: PDFContext): unknown }> = {
  'a white background in another color space': {
    kind: 'ColorSpace',
    content: '1 0 0 rg 0 0 400 400 re f /X cs 1 sc 20 20 360 360 re f',
    make: (context) => context.obj(calGray),
  },
  'a round shape with white text': {
    kind: 'Font',
    content: `0 0 .5 rg 20 200 m 20 -20 380 -20 380 200 c 380 420 20 420 20 200 c f
      1 g BT /X 40 Tf 90 100 Td (agreed) Tj ET`,
    make: (context) => context.obj({ Type: 'Font', Subtype: 'Type1', BaseFont: 'Helvetica' }),
  },
  'a highlight that uses the resources of the page': {
    kind: 'XObject',
    content: '0 0 1 rg 20 20 100 60 re f /X Do',
    // The form has no resources of its own, so `M` must be found in those of the page. Both shapes
    // end below 150 and stay outside the redacted box.
    make: (context) => context.stream('/M gs 1 1 0 rg 10 10 60 100 re f', { ...form, BBox: [0, 0, 100, 120] }),
  },
  'a form XObject with its own matrix': {
    kind: 'XObject',
    content: '/X Do',
    // The matrix moves the square from 10–160 to 40–340 across and 50–350 up. If it got lost when
    // the form is replaced by its objects, the square would shrink and move.
    make: (context) =>
      context.stream('1 0 0 rg 10 10 150 150 re f', {
        ...form,
        Matrix: [2, 0, 0, 2, 20, 30],
        Group: { S: 'Transparency' },
      }),
  },
  'a transparent group': {
    kind: 'XObject',
    content: '/T gs /X Do',
    // The opacity applies to the group as a whole, so only blue shows where the squares overlap,
    // from 100 to 300. If each square became half transparent by itself, red would shine through.
    make: (context) =>
      context.stream('1 0 0 rg 0 0 300 300 re f 0 0 1 rg 100 100 300 300 re f', {
        ...form,
        Group: { S: 'Transparency' },
      }),
  },
  'a partly transparent form XObject': {
    kind: 'XObject',
    content: '/X Do',
    // Only the red part is half transparent here, by a state from the form's own resources. The
    // redacted box lies where it covers the blue.
    make: (context) =>
      context.stream('0 0 1 rg 0 0 300 300 re f /H gs 1 0 0 rg 100 0 300 400 re f', {
        ...form,
        Resources: { ExtGState: { H: { ca: 0.5 } } },
      }),
  },
  'a group that blends with earlier content': {
    kind: 'XObject',
    content: '0 0 1 rg 0 0 400 200 re f /D gs /X Do',
    // The difference of yellow and blue is white, that of yellow and the white page is blue. The
    // redacted box spans the border at 200, so a lost blend mode would show as plain yellow around
    // it.
    make: (context) => context.stream('1 1 0 rg 0 0 300 400 re f', { ...form, Group: { S: 'Transparency', I: true } }),
  },
  'an inline image': {
    kind: 'ColorSpace',
    content: '400 0 0 400 0 0 cm BI /W 2 /H 2 /BPC 8 /CS /X /F /AHx ID 00010100> EI',
    // The inline image finds its palette by name in the resources of the page. Its four bytes 0,
    // 1, 1, 0 make a checkerboard of blue and orange, whose centre is redacted.
    make: (context) => context.obj(['Indexed', 'DeviceRGB', 1, PDFHexString.of('0000ffff8000')]),
  },
  'a slightly tinted image': {
    kind: 'XObject',
    content: '.9 1 1 rg 0 0 400 400 re f /M gs 400 0 0 400 0 0 cm /X Do',
    make: photo,
  },
  'a shading': {
    kind: 'Shading',
    content: '/X sh',
    make: (context) => {
      const colors = { FunctionType: 2, Domain: [0, 1], C0: [1, 0, 0], C1: [0, 0, 1], N: 1 };
      return context.obj({ ShadingType: 2, ColorSpace: 'DeviceRGB', Coords: [0, 0, 400, 400], Function: colors });
    },
  },
  'an image': { kind: 'XObject', content: '400 0 0 400 0 0 cm /X Do', make: photo },
  'an image in a pattern': {
    kind: 'Pattern',
    content: '/Pattern cs /X scn 0 0 400 400 re f',
    make: (context) => pattern(context, '400 0 0 400 0 0 cm /P Do'),
  },
  'a transparent image in a pattern': {
    kind: 'Pattern',
    content: '/Pattern cs /X scn 0 0 400 400 re f',
    make: (context) => pattern(context, '/F gs 400 0 0 400 0 0 cm /P Do'),
  },
  'a highlight with a pattern': {
    kind: 'XObject',
    content: '1 1 0 rg 0 0 400 400 re f /M gs /X Do',
    make: (context) => {
      // The pattern is known only to the form, while the blend mode comes from the page.
      const P = context.register(pattern(context, '400 0 0 400 0 0 cm /P Do'));
      const Group = { S: 'Transparency' };
      return context.stream('/Pattern cs /P scn 0 0 400 400 re f', { ...form, Group, Resources: { Pattern: { P } } });
    },
  },
  'an image on a hidden layer': {
    kind: 'XObject',
    content: '1 0 0 rg 0 0 100 400 re f 400 0 0 400 0 0 cm /X Do',
    make: (context) => {
      const layer = context.register(context.obj({ Type: 'OCG', Name: PDFString.of('Notes') }));
      const layers = context.obj({ OCGs: [layer], D: { OFF: [layer] } });
      context.lookup(context.trailerInfo.Root, PDFDict).set(PDFName.of('OCProperties'), layers);
      const picture = photo(context);
      // The layer is named by the image alone and not in the page content. `imageForImage` must
      // then replace the image, or it would become visible.
      picture.dict.set(PDFName.of('OC'), layer);
      return picture;
    },
  },
  'a part of a drawing': {
    kind: 'ExtGState',
    content: `0 1 1 rg 0 0 400 400 re f /X gs [30 20] 0 d 20 w 1 1 0 RG
      180 200 m 190 210 210 210 220 200 c 20 300 m 100 90 300 90 380 300 c S`,
    // The first curve lies wholly inside the redacted box. The second dips to a height of about
    // 142 and, being 20 wide, just reaches the box's lower edge at 150.
    make: (context) => context.obj({ BM: 'Multiply' }),
  },
  'an image in a mask': {
    kind: 'ExtGState',
    content: '/X gs 1 0 0 rg 0 0 400 400 re f',
    make: (context) => {
      const Resources = { XObject: { P: context.register(photo(context)) } };
      const group = { ...form, Group: { S: 'Transparency', CS: 'DeviceGray' }, Resources };
      // The photo is never drawn itself and only sets how opaque the red is, but its bytes have to
      // vanish as well.
      const G = context.register(context.stream('400 0 0 400 0 0 cm /P Do', group));
      return context.obj({ SMask: { S: 'Luminosity', G } });
    },
  },
};

it.each(Object.keys(things))('removes %s only where it is redacted', async (name) => {
  const { kind, content, make } = things[name];
  const withPages = (...contents: string[]) =>
    makeFile((file, page) => {
      const { context } = file;
      const ways = { T: { ca: 0.5 }, M: { BM: 'Multiply' }, D: { BM: 'Difference' } };
      const thing = context.register(make(context) as never);
      // For the kind "ExtGState", this list takes the place of `ways` in the resources below, so
      // it must contain them, too.
      const list = context.register(context.obj({ ...ways, X: thing }));
      const resources = context.obj({ ExtGState: ways, [kind]: list });
      for (const [index, drawn] of contents.entries()) {
        const { node } = index === 0 ? page : file.addPage([400, 400]);
        // Like A4 pages, it isn't a whole number of points wide.
        node.set(PDFName.of('MediaBox'), context.obj([0, 0, 399.7, 400]));
        // Shared by the pages, so a redaction of the first could spoil the second if it changed
        // the common objects.
        node.set(PDFName.of('Resources'), resources);
        node.set(PDFName.of('Contents'), context.register(context.stream(drawn)));
      }
    });
  const call = await startEngine();
  const open = async (bytes: ArrayBuffer) => (await call<OpenedFile>('openFile', bytes, '')).pages;
  const look = async (pageKey: number): Promise<Rendering> => {
    const request = { pageKey, scale: 1, x: 0, y: 0, width: 400, height: 400 };
    const { pixels } = await call<RenderedImage>('render', request);
    return { pixels: new Uint8Array(pixels), width: 400, box: [0, 0, 400, 400] };
  };
  const redact = async (pageKey: number) =>
    (await call<RedactedFile>('redact', [{ pageKey, boxes: [[150, 150, 250, 250]] }], [], [])).bytes;

  const pages = await open(await withPages(content, content));
  const before = [await look(pages[0].key), await look(pages[1].key)];
  // A blank page has the value 255 throughout, which would make the comparison worthless.
  expect(new Set(before[0].pixels).size).toBeGreaterThan(1);
  const saved = await open(await redact(pages[0].key));
  for (const [index, { key }] of saved.entries()) {
    const after = await look(key);
    // Takes over the redacted box with one point around it, for soft edges, so that only changes
    // elsewhere count.
    copyPixels(after, before[index], [[149, 149, 251, 251]]);
    expect(findDifferingBoxes(before[index], after)).toEqual([]);
  }
  // The second page still lists "X" but doesn't draw it. In the file above it does, so the photo
  // had to stay there.
  const [{ key }] = await open(await withPages(content, '0 0 9 9 re f'));
  // PDFium compresses streams that weren't compressed.
  const { context } = await PDFDocument.load(await redact(key));
  const streams = context.enumerateIndirectObjects().map(([, object]) => object);
  for (const stream of streams.filter((object) => object instanceof PDFRawStream)) {
    // Rows 0 to 5 and 10 to 15 of the photo lie outside the box, so the words would turn up if its
    // original stream were still in the file.
    expect(Buffer.from(decodePDFRawStream(stream).decode()).includes('Ann Hall')).toBe(false);
  }
});

it('keeps the letters of a scan sharp that consist of a mask', async () => {
  const call = await startEngine();
  const bytes = await makeFile(({ context }, page) => {
    page.setSize(595.28, 841.89);
    // Zero bits paint, so 0x5b gives three strokes, each one pixel wide. They move by a byte from
    // row to row, as 155 is 22 * 7 + 1, and every third block of 1024 bytes is empty.
    const rows = Uint8Array.from({ length: 155 * 1754 }, (_, at) => (at % 7 < 3 && (at >> 10) % 3 ? 0x5b : 0xff));
    // On this page, that is about 2.08 pixels per point. `resolutionOf` keeps exactly this for one
    // bit per pixel, as other scales would blur the strokes.
    const size = { Width: 1240, Height: 1754, BitsPerComponent: 1 };
    const mask = context.stream(rows, { Type: 'XObject', Subtype: 'Image', ImageMask: true, ...size });
    page.node.setXObject(PDFName.of('X'), context.register(mask));
    const content = '.9 .9 .8 rg 0 0 596 842 re f 0 g 595.28 0 0 841.89 0 0 cm /X Do';
    page.node.set(PDFName.of('Contents'), context.register(context.stream(content)));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const [{ key: pageKey }] = pages;
  const look = async (): Promise<Rendering> => {
    const request = { pageKey, scale: 2, x: 0, y: 0, width: 1190, height: 1684 };
    const { pixels } = await call<RenderedImage>('render', request);
    return { pixels: new Uint8Array(pixels), width: 1190, box: [0, 0, 595, 842] };
  };
  const before = await look();
  await call('redact', [{ pageKey, boxes: [[165, 590, 260, 625]] }], [], []);
  const after = await look();
  copyPixels(after, before, [[163, 588, 262, 627]]);
  expect(findDifferingBoxes(before, after)).toEqual([]);
});

it('removes a whole letter that the area touches, even if content behind it must be restored', async () => {
  const call = await startEngine();
  const bytes = await makeFile(({ context }, page) => {
    const Font = { F: { Type: 'Font', Subtype: 'Type1', BaseFont: 'Helvetica-Bold' } };
    // At x = 200, the curve's middle is at a height of 317.5, so with its width of 30 it covers
    // 302.5 to 332.5. The letter is drawn over it and hides it at 308.
    const content = '1 0 0 RG 30 w 10 100 m 100 390 300 390 390 100 c S BT /F 300 Tf 160 100 Td (I) Tj ET';
    page.node.set(PDFName.of('Resources'), context.obj({ Font }));
    page.node.set(PDFName.of('Contents'), context.register(context.stream(content)));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const [{ key: pageKey }] = pages;
  const colorsAt = async (x: number, y: number) => {
    // Rendering counts y from the top, page coordinates from the bottom.
    const drawing = await call<RenderedImage>('render', { pageKey, scale: 1, x, y: 400 - y, width: 1, height: 1 });
    return [...new Uint8Array(drawing.pixels).subarray(0, 3)];
  };
  expect(await colorsAt(200, 308)).toEqual([0, 0, 0]);
  // Covers the letter's foot and the end of the curve.
  await call('redact', [{ pageKey, boxes: [[0, 90, 250, 130]] }], [], []);
  expect(await colorsAt(200, 308)).toEqual([255, 0, 0]);
  // Only the letter was here, far above the box, so white proves that it is gone as a whole.
  expect(await colorsAt(200, 200)).toEqual([255, 255, 255]);
});

it('keeps transparent text as text next to a redaction area', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    const { context } = file;
    const Resources = { Font: { F: { Type: 'Font', Subtype: 'Type1', BaseFont: 'Helvetica' } } };
    const words = '1 0 0 rg 0 0 400 400 re f 0 g BT /F 20 Tf 20 300 Td (Ann Hall) Tj 0 -200 Td (agrees) Tj ET';
    const X = context.register(context.stream(words, { ...form, Group: { S: 'Transparency' }, Resources }));
    page.node.set(PDFName.of('Resources'), context.obj({ XObject: { X }, ExtGState: { T: { ca: 0.5 } } }));
    page.node.set(PDFName.of('Contents'), context.register(context.stream('/T gs /X Do')));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  await call('redact', [{ pageKey: pages[0].key, boxes: [[10, 290, 200, 320]] }], [], []);
  const { characters } = await call<PageText>('readPageText', 0);
  // Also fails if a replacement adds the remaining word a second time as invisible text.
  expect(String.fromCodePoint(...characters)).toBe('agrees');
});

it('keeps the appearance of colored, clipped and masked content elsewhere on the page', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    const { context } = file;
    const F = { Type: 'Font', Subtype: 'Type1', BaseFont: 'Helvetica' };
    const fade = (C0: number[], C1: number[]) => ({ FunctionType: 2, Domain: [0, 1], C0, C1, N: 1 });
    const colors = { ColorSpace: 'DeviceRGB', Function: fade([1, 0, 0], [0, 0, 1]) };
    const shading = { ShadingType: 2, Coords: [0, 0, 400, 0], Extend: [true, true], ...colors };
    const group = { ...form, Group: { S: 'Transparency', CS: 'DeviceRGB' }, Resources: { Shading: { S: shading } } };
    const G = context.register(context.stream('/S sh', group));
    const resources = {
      Font: { F },
      ColorSpace: { C: ['Separation', 'Spot', 'DeviceCMYK', fade([0, 0, 0, 0], [0, 1, 0, 0])] },
      Pattern: { P: { PatternType: 2, Shading: shading } },
      ExtGState: { M: { SMask: { S: 'Luminosity', G } } },
    };
    page.node.set(PDFName.of('Resources'), context.obj(resources));
    // Only the first text lies in the redacted box. The rest stays above 300 or below 105: a spot
    // colour, a shading pattern, a fading mask, and a red rectangle clipped by letters through "7
    // Tr".
    const content = `BT /F 20 Tf 170 200 Td (Ann) Tj ET
      q /C cs 1 scn 20 300 100 80 re f BT /F 90 Tf 150 310 Td (I) Tj ET Q
      q /Pattern cs /P scn 1 0 0 1 5 5 cm 240 300 100 80 re f Q
      q 1 0 0 1 5 5 cm /M gs 0 .5 0 rg 0 20 200 80 re f Q
      q BT /F 90 Tf 7 Tr 250 20 Td (Hi) Tj ET 1 0 0 rg 220 0 180 100 re f Q`;
    page.node.set(PDFName.of('Contents'), context.register(context.stream(content)));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const [{ key: pageKey }] = pages;
  const look = async () => {
    const request = { pageKey, scale: 0.25, x: 0, width: 100, height: 30 };
    // At scale 0.25, these are the top and bottom 120 points of the page. The strip between them,
    // with the redacted box, is left out.
    const drawings = await Promise.all([0, 70].map((y) => call<RenderedImage>('render', { ...request, y })));
    return drawings.flatMap(({ pixels }) => [...new Uint8Array(pixels)]);
  };
  const before = await look();
  await call('redact', [{ pageKey, boxes: [[150, 190, 250, 220]] }], [], []);
  const after = await look();
  // Leaves room for slightly different edges. A lost clip would turn white into red, a difference
  // of 255 in green and blue.
  expect(Math.max(...after.map((part, at) => Math.abs(part - before[at])))).toBeLessThan(64);
});
