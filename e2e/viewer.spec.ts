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
  const titles = page.getByText(/Home Insurance Policy|Apartment Lease 2026/);
  await expect(titles.first()).toHaveText('Home Insurance Policy');
  await document.open(shared);
  await expect.poll(document.annotations).not.toEqual({});
  await page.goBack();
  await expect(titles.first()).toBeVisible();
});

test('another user sees a new annotation at once and can change it', async ({ page, openBrowser, control }) => {
  const colleague = await openBrowser();
  const [mine, theirs] = await openTogether(page, colleague);
  await Promise.all([mine.expectAnnotationCount(3), theirs.expectAnnotationCount(3)]);
  const [before] = (await control.log()).slice(-1);

  await mine.chooseToolbar('Draw');
  await mine.draw('Rectangle', [80, 420], [180, 500]);
  await theirs.expectAnnotationCount(4);
  await expectSameAnnotations(mine, theirs);

  await theirs.page.mouse.click(80, 450);
  await theirs.drag([80, 450], [130, 480]);
  const sent = async () =>
    (await control.log(before.n))
      .filter(({ name }) => name === 'annotationChanged')
      .map(({ user, input }) => [user, (input as { annotationAction: string }).annotationAction]);
  await expect.poll(sent).toEqual([
    [maya, 'add'],
    [ingrid, 'modify'],
  ]);
  await expectSameAnnotations(mine, theirs);

  const seen = await theirs.annotations();
  await mine.leave();
  await mine.open(shared);
  await expect.poll(mine.annotations).toEqual(seen);
});

/** Opens a document, writes each text on its first page, and returns that page as the downloaded file shows it. */
async function downloadWithTexts(page: Page, texts: string[], annotate = async (_document: DocumentSteps) => {}) {
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open('Home Insurance Policy');
  await document.chooseToolbar('Annotate');
  await annotate(document);
  for (const [index, text] of texts.entries()) {
    await document.chooseTool('Text');
    await page.mouse.click(60, 490 + index * 30);
    await page.keyboard.type(text);
    await page.keyboard.press('Escape');
  }
  const [firstPage] = await readWithPdfjs(await document.download());
  return firstPage;
}

test('other programs show the annotations in a downloaded file', async ({ page }) => {
  const { texts, colorAt } = await downloadWithTexts(page, ['Approved'], (document) =>
    document.draw('Highlight', [60, 379], [180, 379]),
  );
  expect(texts).toEqual([expect.stringContaining('This document brings together'), 'Approved']);
  expect(colorAt(200, 426)).toEqual([255, 216, 77]);
});

test('texts of several words are complete in a downloaded file', async ({ page }) => {
  const written = ['Yes, approved', 'To VA 11'];
  const { texts } = await downloadWithTexts(page, written);
  expect(texts).toEqual(expect.arrayContaining(written));
});
