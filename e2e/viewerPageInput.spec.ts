/*
 * Operates the viewer by touch, pen and keyboard on a narrow touch screen. Touches and pen strokes
 * are sent through the Chrome DevTools Protocol, which takes positions in the window, so tests
 * that aim at something on a page first measure where it is. The tests then wait for an expected
 * event by its name. Where a gesture must have no other effect, they also look at the events that
 * are still pending.
 */
import { PDFDocument, StandardFonts } from '@cantoo/pdf-lib';
import { type CDPSession, expect } from '@playwright/test';
import { makeFile } from './viewedFiles';
import { test, type Viewer } from './viewerPage';

test.use({ hasTouch: true, viewport: { width: 400, height: 800 } });

async function letter(): Promise<Uint8Array> {
  const file = await PDFDocument.create();
  const font = await file.embedFont(StandardFonts.Helvetica);
  for (let number = 0; number < 5; number++) {
    // The baseline is 380 points above the bottom, or 120 below the top, so a long press at 80,
    // 112 hits a letter while the page is shown at about its own size.
    file.addPage([400, 500]).drawText('Dear neighbours', { x: 60, y: 380, size: 24, font });
  }
  return file.save();
}

type Point = [x: number, y: number];

/** Moves several fingers at once. `rest` is the time in ms before they are lifted. */
async function touch(input: CDPSession, fingers: [from: Point, to: Point][], rest = 0) {
  // Gives all fingers at a share of their way. From 180 to 100, a share of 0.25 is 160. All of
  // them go into one event, so they move together.
  const at = (share: number) =>
    fingers.map(([from, to], id) => ({
      id,
      x: from[0] + (to[0] - from[0]) * share,
      y: from[1] + (to[1] - from[1]) * share,
    }));
  await input.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) });
  // Fingers that rest get no move events at all, because a long press needs them to stay in place.
  for (const share of rest ? [] : [0.25, 0.5, 0.75, 1]) {
    await input.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(share) });
  }
  await new Promise((resolve) => setTimeout(resolve, rest));
  // An empty list lifts all fingers.
  await input.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

const pageWidth = async (viewer: Viewer) => (await viewer.frame.locator('.page').first().boundingBox())?.width ?? 0;

test('one finger draws, two fingers zoom, and a long press selects a word to copy', async ({ viewer }) => {
  await viewer.open(await letter());
  const input = await viewer.page.context().newCDPSession(viewer.page);
  // Positions on the page are added to this, because the page doesn't start at the top of the
  // window.
  const top = (await viewer.frame.locator('.page').first().boundingBox())?.y ?? 0;
  await viewer.press('Rectangle');
  await touch(input, [
    [
      [80, top + 200],
      [200, top + 280],
    ],
  ]);
  expect(await viewer.event('onExportAnnotationCommand')).toMatchObject({ action: 'add' });

  const before = await pageWidth(viewer);
  // The fingers go from 40 to 200 pixels apart. The check just asks for half as much width again,
  // so it doesn't depend on the exact zoom.
  await touch(input, [
    [
      [180, top + 200],
      [100, top + 200],
    ],
    [
      [220, top + 200],
      [300, top + 200],
    ],
  ]);
  await expect.poll(() => pageWidth(viewer)).toBeGreaterThan(before * 1.5);
  // The rectangle tool was chosen when the two fingers moved, but there must be no second
  // annotation from them.
  expect(await viewer.pendingEvents()).toEqual(['onToolChanged']);

  await viewer.chooseToolbar('Tools', 'View');
  // Returns to the first zoom, which the position of the long press below depends on.
  await viewer.frame.locator('.viewport').press('Control+0');
  await expect.poll(() => pageWidth(viewer)).toBe(before);
  await touch(
    input,
    [
      [
        [80, top + 112],
        [80, top + 112],
      ],
    ],
    700,
  );
  const copy = viewer.frame.getByRole('menuitem', { name: 'Copy' });
  // Makes the app refuse the text. The menu has to stay open after the failure, so that the second
  // click can try again.
  await viewer.page.evaluate(() => {
    window.app.refusal = 'No clipboard';
  });
  await copy.click();
  await expect(viewer.frame.getByText('The text could not be copied')).toBeVisible();
  await viewer.page.evaluate(() => {
    window.app.refusal = undefined;
  });
  await copy.click();
  await expect(copy).toBeHidden();
});

test('a stylus draws without a tool, while a finger scrolls', async ({ viewer }) => {
  await viewer.open(await letter(), { useStylusAsPen: true });
  const input = await viewer.page.context().newCDPSession(viewer.page);
  // Pen input is sent as mouse events with another pointer type. The height is fixed, so the
  // stroke is a horizontal line.
  const write = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', x: number) =>
    input.send('Input.dispatchMouseEvent', { type, x, y: 300, button: 'left', buttons: 1, pointerType: 'pen' });
  await write('mousePressed', 100);
  for (const x of [130, 160, 190]) await write('mouseMoved', x);
  await write('mouseReleased', 190);
  expect(await viewer.event('onExportAnnotationCommand')).toMatchObject({ annotationType: 'Free hand' });

  // The finger moves up by 300 pixels. It has to scroll, and must not draw although the pen just
  // did.
  await touch(input, [
    [
      [200, 500],
      [200, 200],
    ],
  ]);
  await expect
    .poll(() => viewer.frame.locator('.viewport').evaluate(({ scrollTop }) => scrollTop))
    .toBeGreaterThan(100);
  expect(await viewer.pendingEvents()).toEqual([]);
});

test('the keyboard focus stays in an open panel, and returns to its button afterwards', async ({ viewer }) => {
  await viewer.open(await letter());
  await viewer.press('Outline');
  await expect(viewer.frame.getByRole('region', { name: 'Contents' })).toBeFocused();
  // Matches a focused button outside the panel. It is checked after each step, so the focus can't
  // leave and come back unnoticed.
  const covered = viewer.frame.locator('button:focus:not(.panel button)');
  for (let step = 0; step < 8; step++) {
    await viewer.page.keyboard.press('Tab');
    await expect(covered).toHaveCount(0);
  }
  await viewer.press('Close');
  const outline = viewer.frame.getByRole('button', { name: 'Outline' });
  await expect(outline).toBeFocused();
  // Like a dialog of the app, which takes the focus and returns it to the viewer.
  await viewer.page.evaluate(() => {
    // The button is in the document around the frame. Focusing the frame again must lead back to
    // the element inside that had the focus before.
    const dialog = document.body.appendChild(document.createElement('button'));
    dialog.focus();
    document.querySelector('iframe')?.focus();
  });
  await expect(outline).toBeFocused();

  await viewer.chooseToolbar('Tools', 'View');
  await viewer.press('Search');
  await expect(viewer.frame.getByRole('searchbox')).toBeFocused();
  // Tab leaves the search box first, so Escape has to close the panel from another element, too.
  for (const key of ['Tab', 'Escape']) await viewer.page.keyboard.press(key);
  await expect(viewer.frame.getByRole('button', { name: 'Search', exact: true })).toBeFocused();
});

test('comments and texts can be added by keyboard, in the middle of what is visible', async ({ viewer }) => {
  await viewer.open(await letter());
  const { keyboard } = viewer.page;
  const pages = viewer.frame.getByRole('region', { name: 'Pages' });
  await viewer.frame.getByRole('button', { name: 'Comment', exact: true }).press('Enter');
  await pages.press('PageDown');
  // Waits for the scrolling, since the comment goes to the page that is visible when Enter is
  // pressed.
  await expect(viewer.frame.getByRole('status', { name: 'Page 2 of 5' })).toBeVisible();
  await keyboard.press('Enter');
  const { xfdfCommand } = await viewer.event('onExportAnnotationCommand');
  // XFDF counts pages from 0, so this is the second page.
  expect(xfdfCommand).toMatch(/<text [^>]*page="1"/);

  await viewer.frame.getByRole('button', { name: 'Text', exact: true }).press('Enter');
  await pages.focus();
  // The first Enter places the text, the letters fill it, and Escape finishes it.
  for (const key of ['Enter', 'H', 'i', 'Escape']) await keyboard.press(key);
  expect((await viewer.event('onExportAnnotationCommand')).xfdfCommand).toContain('>Hi<');
  await expect(pages).toBeFocused();
});

/**
 * Runs inside the frame, so the height is that of the viewer. The upper edge is enough, even if
 * the rest is cut off.
 */
const isInSight = (element: Element) => element.getBoundingClientRect().top < window.innerHeight;

test('a finger can drag a page to the other end of a long list', async ({ viewer }) => {
  await viewer.open(await makeFile(300));
  await viewer.press('Pages');
  const input = await viewer.page.context().newCDPSession(viewer.page);
  const list = await viewer.frame.locator('.panel-body').boundingBox();
  // Its image is drawn, because the finger must not depend on that.
  const first = await viewer.frame.locator('.thumbnail canvas').first().boundingBox();
  if (!list || !first) throw new Error('No pages');
  const x = first.x + 30;
  const drag = (type: 'touchStart' | 'touchMove', y: number) =>
    input.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y }] });
  // The finger stays where it is until the page is marked as dragged. Moving earlier could scroll
  // the list instead.
  await drag('touchStart', first.y + 40);
  await expect(viewer.frame.locator('.thumbnail.is-dragged')).toBeVisible();
  const last = viewer.frame.locator('.thumbnail').last();
  // Fingers never rest completely.
  for (let moves = 0; !(await last.evaluate(isInSight)); moves++) {
    // Switches between 10 and 11 pixels above the lower edge, which keeps the list scrolling. The
    // loop ends once the last page is in sight.
    await drag('touchMove', list.y + list.height - 10 - (moves % 2));
  }
  await input.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  const { insertBeforePage } = await viewer.event('onMovePages');
  // Where the page lands depends on how far the list has scrolled, so any place near the end of
  // the 300 pages will do.
  expect(insertBeforePage).toBeGreaterThan(290);
});
