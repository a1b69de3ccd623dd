/*
 * Opens documents in the viewer and checks annotations in the user's own page, in a second user's
 * page and in a downloaded file that is read with PDF.js. `DocumentSteps` does the drawing,
 * counting and downloading, while the helpers here sign in, write texts and measure them. The
 * mouse positions are fixed page coordinates, so they depend on the window size and on the layout
 * of the sample documents.
 */
import type { Page } from '@playwright/test';
import { DocumentSteps, expectSameAnnotations, openTogether, shared } from './documentSteps';
import { expect, test } from './fixtures';
import { ingrid, maya } from './people';
import { readWithPdfjs } from './readWithPdfjs';
import { startAs } from './signIn';

test('a document opens with its annotations, and moves to the top of the list', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open('Home Insurance Policy');
  await document.leave();
  // Matches either title, so `first` is whichever document is higher in the list.
  const titles = page.getByText(/Home Insurance Policy|Apartment Lease 2026/);
  await expect(titles.first()).toHaveText('Home Insurance Policy');
  await document.open(shared);
  // The method is passed on without its object, so it has to work without `this`.
  await expect.poll(document.annotations).not.toEqual({});
  await page.goBack();
  await expect(titles.first()).toBeVisible();
});

test('another user sees a new annotation at once and can change it', async ({ page, openBrowser, control }) => {
  const colleague = await openBrowser();
  const [mine, theirs] = await openTogether(page, colleague);
  await Promise.all([mine.expectAnnotationCount(3), theirs.expectAnnotationCount(3)]);
  // Remembers the last log entry. `control.log(before.n)` below then returns only what came later,
  // without the calls made while opening.
  const [before] = (await control.log()).slice(-1);

  await mine.chooseToolbar('Draw');
  await mine.draw('Rectangle', [80, 420], [180, 500]);
  await theirs.expectAnnotationCount(4);
  await expectSameAnnotations(mine, theirs);

  // The point (80, 450) lies on the left edge of the rectangle, which spans 80 to 180 and 420 to
  // 500. The click selects it, so that the drag moves it.
  await theirs.page.mouse.click(80, 450);
  await theirs.drag([80, 450], [130, 480]);
  const sent = async () =>
    (await control.log(before.n))
      .filter(({ name }) => name === 'annotationChanged')
      .map(({ user, input }) => [user, (input as { annotationAction: string }).annotationAction]);
  // Polls until the log contains exactly these two changes in this order. A repeated or additional
  // change would fail the test.
  await expect.poll(sent).toEqual([
    [maya, 'add'],
    [ingrid, 'modify'],
  ]);
  await expectSameAnnotations(mine, theirs);

  // Keeps the colleague's view for comparison. The reopened document must equal it, which shows
  // that the change was stored and not just passed on.
  const seen = await theirs.annotations();
  await mine.leave();
  await mine.open(shared);
  await expect.poll(mine.annotations).toEqual(seen);
});

/** Opens a document and selects the tools for annotations. */
async function startAnnotating(page: Page) {
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open('Home Insurance Policy');
  await document.chooseToolbar('Annotate');
  return document;
}

/** Writes the texts in two columns. */
async function write(document: DocumentSteps, texts: string[]) {
  const { mouse, keyboard } = document.page;
  for (const [index, text] of texts.entries()) {
    await document.chooseTool('Text');
    // Even indexes go to x = 60 and odd ones to x = 210, with 22 pixels between rows. Index 3, for
    // example, is written at (210, 497).
    await mouse.click(60 + (index % 2) * 150, 475 + Math.floor(index / 2) * 22);
    await keyboard.type(text);
    await keyboard.press('Escape');
  }
}

test('other programs show the annotations in a downloaded file', async ({ page }) => {
  const document = await startAnnotating(page);
  await document.draw('Highlight', [60, 379], [180, 379]);
  await write(document, ['Approved']);
  const [{ texts, colorAt }] = await readWithPdfjs(await document.download());
  expect(texts).toEqual([expect.stringContaining('This document brings together'), 'Approved']);
  // Looks at the painted page, so the highlight has to be drawn in the file and not merely listed
  // as an annotation.
  expect(colorAt(200, 426)).toEqual([255, 216, 77]);
});

/** Returns where each text on the first page ends: right, top and bottom in points. */
const endsOfTexts = (document: DocumentSteps) =>
  document.frame.locator('.page:first-child').evaluate((page) => {
    const { left, top, width } = page.getBoundingClientRect();
    // Converts pixels to points for a page that is 595 points wide. If it is shown 1190 pixels
    // wide, a position 100 pixels from its edge becomes 50. The width serves both directions
    // because the page is scaled evenly.
    const [toRight, down] = [left, top].map((start) => (position: number) => ((position - start) / width) * 595);
    return Array.from(page.querySelectorAll('.annotations text'), (text) => {
      const box = text.getBoundingClientRect();
      return { text: text.textContent, right: toRight(box.right), top: down(box.top), bottom: down(box.bottom) };
    });
  });

test('texts are complete in a downloaded file, in every script and after they were made larger', async ({ page }) => {
  const western = ['Approved by Ingrid', 'Yes, approved', 'To VA 11', '1/3/2027', 'OK', 'To', 'VA', '11'];
  const others = ['Утверждено, Анна', 'Εγκρίθηκε, Ελένη', 'Đã phê duyệt'];
  const document = await startAnnotating(page);
  await write(document, [...western, ...others]);
  await document.chooseToolbar('View');
  // Hits the first text, which starts at (60, 475). Only this one is enlarged below.
  await page.mouse.click(70, 475);
  await document.frame.getByRole('menuitem', { name: 'Style' }).click();
  await document.frame.getByRole('slider', { name: /^Size/ }).fill('22');
  // Measured after the enlargement, so the downloaded file is compared with what the user sees
  // last.
  const ends = await endsOfTexts(document);
  expect(ends.map(({ text }) => text).sort()).toEqual([...western, ...others].sort());

  const [{ texts, colorAt }] = await readWithPdfjs(await document.download());
  expect(texts).toEqual(expect.arrayContaining(western));
  // Other scripts are images in the file, so look for their last character.
  for (const { text, right, top, bottom } of ends) {
    // Covers a strip at the end of the text: ten points per row, half a point apart, going left
    // from the right edge. Index 37, for example, is 3.5 to the left and 3 below the top.
    const points = Array.from({ length: 10 * (bottom - top) }, (_, index) => [
      right - (index % 10) / 2,
      top + Math.floor(index / 10),
    ]);
    // The darkest point must be clearly darker than the paper. If the last character were cut off,
    // the strip would be blank.
    expect(Math.min(...points.map(([x, y]) => colorAt(x, y)[0])), `${text}`).toBeLessThan(128);
  }
});
