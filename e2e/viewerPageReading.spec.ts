/*
 * Builds small PDF files in memory, opens them in the viewer and drives it by touch to test links,
 * the outline, search, copying and zooming. makeContract places text and links in page
 * coordinates, and pointOn turns the same coordinates into screen positions for the taps. Taps
 * depend on timing, so scrollToStart and rest let the page settle before the next one. Events sent
 * by the viewer, such as a request to open a URL, show what a tap has done.
 */
import { PDFDocument, PDFName, PDFString, StandardFonts } from '@cantoo/pdf-lib';
import { expect } from '@playwright/test';
import { test, type Viewer } from './viewerPage';

test.use({ hasTouch: true, viewport: { width: 400, height: 800 } });

const pageHeight = 842;
const chapters = ['Scope', 'Prices', 'Payment', 'Notice'].map((title, index) => ({ title, top: 700 - index * 150 }));
const website = 'https://example.com/terms';

/** Selects the word under a finger by a long press. */
async function selectWord(viewer: Viewer, [x, y]: [number, number]) {
  // Playwright's touchscreen can only tap, so the finger goes down and up through the browser's
  // own protocol. It stays down until a selection appears, because a short touch would count as a
  // tap.
  const input = await viewer.page.context().newCDPSession(viewer.page);
  await input.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
  await viewer.frame.locator('.text-selection > div').first().waitFor();
  await input.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

/** Right after scrolling, a tap would only stop the page. Right after another tap, it would zoom. */
const rest = (viewer: Viewer) => viewer.page.waitForTimeout(400);

async function scrollToStart(viewer: Viewer) {
  const viewport = viewer.frame.locator('.viewport');
  await viewport.press('Home');
  await expect.poll(() => viewport.evaluate((element) => element.scrollTop)).toBe(0);
  await rest(viewer);
}

/** Creates a contract with a page for each chapter. Its table of contents is as dense as word processors write it. */
async function makeContract(): Promise<Uint8Array> {
  const file = await PDFDocument.create();
  const { context } = file;
  const font = await file.embedFont(StandardFonts.TimesRoman);
  const contents = file.addPage([595, pageHeight]);
  const link = (line: number, target: object) => {
    const top = 700 - line * 12;
    // The rectangle is upside down, which some programs write.
    const annotation = {
      Type: 'Annot',
      Subtype: 'Link',
      Rect: [500, top + 12, 60, top - 2],
      Border: [0, 0, 0],
      ...target,
    };
    contents.node.addAnnot(context.register(context.obj(annotation)));
  };
  // The references are reserved first because the entries point to their parent and to each other
  // before these objects exist.
  const Outlines = context.nextRef();
  const entries = chapters.map(() => context.nextRef());
  for (const [index, { title, top }] of chapters.entries()) {
    contents.drawText(title, { x: 60, y: 700 - index * 12, size: 10, font });
    const page = file.addPage([595, pageHeight]);
    page.drawText(title, { x: 60, y: top - 16, size: 16, font });
    // The hyphen before the line break only divides a word, while the one in “e-mails” belongs to
    // it.
    const text = 'We don’t com-\npile lists of “e-mails”.';
    page.drawText(text, { x: 60, y: top - 40, size: 12, lineHeight: 14, font });
    // The null values leave the horizontal position and the zoom as they are.
    const Dest = [page.ref, 'XYZ', null, top, null];
    link(index, { Dest });
    const entry = {
      Title: PDFString.of(title),
      Parent: Outlines,
      Dest,
      Prev: entries[index - 1],
      Next: entries[index + 1],
    };
    context.assign(entries[index], context.obj(entry));
  }
  contents.drawText('Terms', { x: 60, y: 700 - chapters.length * 12, size: 10, font });
  link(chapters.length, { A: { S: 'URI', URI: PDFString.of(website) } });
  // An empty page at the end leaves room to scroll the last heading, at 250 of 842, towards the
  // upper edge.
  file.addPage([595, pageHeight]);
  context.assign(
    Outlines,
    context.obj({ First: entries[0], Last: entries[entries.length - 1], Count: entries.length }),
  );
  file.catalog.set(PDFName.of('Outlines'), Outlines);
  return file.save();
}

/** Returns the position on the screen of a point on the page that contains the text. */
async function pointOn(viewer: Viewer, text: string, x: number, y: number): Promise<[number, number]> {
  const page = viewer.frame.locator('.page', { hasText: text });
  const { x: left, y: top, width, height } = (await page.boundingBox()) ?? new DOMRect();
  // PDF pages count y from the bottom, the screen from the top. So y = 705 is 1 - 705 / 842, about
  // 16 % of the page's height, below its upper edge.
  return [left + (x / 595) * width, top + (1 - y / pageHeight) * height];
}

test('entries of a table of contents and of the outline lead to their headings', async ({ viewer }) => {
  await viewer.open(await makeContract());
  await viewer.chooseToolbar('Tools', 'View');
  const { y: top = 0, height = 0 } = (await viewer.frame.locator('.viewport').boundingBox()) ?? {};
  /** Expects the heading near the upper edge. */
  const expectHeading = ({ title, top: y }: (typeof chapters)[number]) =>
    expect.poll(async () => ((await pointOn(viewer, `${title} We`, 60, y))[1] - top) / height).toBeCloseTo(1 / 8, 1);
  // One decimal allows 0.05 around 1/8, so each heading must end between 0.075 and 0.175 of the
  // window's height.
  for (const [index, chapter] of chapters.entries()) {
    await viewer.page.touchscreen.tap(...(await pointOn(viewer, 'Terms', 80, 705 - index * 12)));
    await expectHeading(chapter);
    await scrollToStart(viewer);
  }
  const terms = await pointOn(viewer, 'Terms', 75, 705 - chapters.length * 12);
  // The tap after this lies on the first chapter's link. If that link were followed, the page
  // would scroll and the later tap at the old position would miss.
  await selectWord(viewer, terms);
  // This tap only ends the selection.
  await viewer.page.touchscreen.tap(...(await pointOn(viewer, 'Terms', 450, 705)));
  await rest(viewer);
  await viewer.page.touchscreen.tap(...terms);
  expect(await viewer.event('request')).toEqual({ request: 'openUrl', given: [website] });
  await viewer.press('Outline');
  await viewer.frame.getByRole('button', { name: chapters[2].title }).tap();
  await expectHeading(chapters[2]);
});

test('search and copying join divided words, and any apostrophe or hyphen matches', async ({ viewer }) => {
  await viewer.open(await makeContract());
  await viewer.chooseToolbar('Tools', 'View');
  await viewer.press('Search');
  for (const words of ["don't compile", 'compile', 'don’t', '"e-mails"', 'email']) {
    const found = viewer.frame.getByRole('search').getByRole('status');
    // A search without hits comes between, so that “1 / 4” can't be left over from the previous
    // words.
    await viewer.frame.getByRole('searchbox').fill('Nowhere');
    await expect(found).toHaveText('Not found');
    await viewer.frame.getByRole('searchbox').fill(words);
    await expect(found).toHaveText('1 / 4');
  }
  await selectWord(viewer, await pointOn(viewer, 'Scope We', 115, 663));
  await viewer.frame.getByRole('menuitem', { name: 'Copy' }).click();
  expect(await viewer.event('request')).toEqual({ request: 'copyText', given: ['compile'] });
});

test('a finger that stops the page taps nothing, and a double tap on a link zooms', async ({ viewer }) => {
  const file = await PDFDocument.create();
  for (let number = 1; number <= 30; number++) {
    const A = { S: 'URI', URI: PDFString.of(`${website}#${number}`) };
    const link = file.context.obj({ Type: 'Annot', Subtype: 'Link', Rect: [0, 0, 400, 500], A });
    file.addPage([400, 500]).node.addAnnot(file.context.register(link));
  }
  await viewer.open(await file.save());
  await viewer.chooseToolbar('Tools', 'View');
  const viewport = viewer.frame.locator('.viewport');
  // Resolves at the first scroll event, so the next tap comes while the smooth scrolling is under
  // way.
  await viewport.evaluate(
    (element) =>
      new Promise((scrolled) => {
        element.addEventListener('scroll', scrolled);
        element.scrollTop = 1000;
        element.scrollTo({ top: 4000, behavior: 'smooth' });
      }),
  );
  await viewer.page.touchscreen.tap(200, 400);
  await expect.poll(() => viewport.evaluate((element) => element.scrollTop)).toBe(4000);

  await rest(viewer);
  await rest(viewer);
  await viewer.page.touchscreen.tap(300, 400);
  await viewer.page.touchscreen.tap(300, 400);
  const place = () => viewport.evaluate(({ scrollLeft, scrollWidth }) => [scrollWidth, scrollLeft / scrollWidth]);
  // The content is now 2.5 times as wide as the window of 400. The tapped point went from 300 to
  // 750, and with scrollLeft at 450 it is still at 300 on the screen. In the window of 800, the
  // same zoom and ratio give 2000 and 900.
  await expect.poll(place).toEqual([1000, 0.45]);
  await viewer.page.setViewportSize({ width: 800, height: 400 });
  await expect.poll(place).toEqual([2000, 0.45]);

  await scrollToStart(viewer);
  await viewer.page.touchscreen.tap(300, 300);
  expect(await viewer.event('request')).toEqual({ request: 'openUrl', given: [`${website}#1`] });
});
