/*
 * Two users have the same document open while one changes pages or redacts words. A successful
 * save must reach the other user and the service, and a rejected one must leave the document as it
 * was. The `next` control makes the coming sync request fail, so it must be posted before the step
 * that triggers the save. The last test needs one user, as the redaction is refused because of an
 * attached file.
 */
import { PDFDocument } from '@cantoo/pdf-lib';
import { signInAt } from '../local-service/testing/TestApp';
import { DocumentSteps, openTogether, sharedId } from './documentSteps';
import { pdfFile } from './files';
import { type Control, expect, test } from './fixtures';
import { maya, tomas } from './people';
import { startAs } from './signIn';

async function eventsOf(control: Control, name: string) {
  return (await control.log()).filter((entry) => entry.name === name);
}

const pageCount = (document: DocumentSteps, count: number) =>
  expect(document.frame.getByRole('status', { name: `Page 1 of ${count}` })).toBeVisible();

test('other users see saved page changes, but not an inserted file that is rejected', {
  tag: '@plain',
}, async ({ page, openBrowser, control }) => {
  test.slow();
  const colleague = await openBrowser();
  const [mine, theirs] = await openTogether(page, colleague, tomas);
  const footer = mine.frame.locator('.page-actions');

  await mine.button('Pages').click();
  await mine.button('Select page 3').click();
  await footer.getByRole('button', { name: 'Bookmark' }).click();
  await page.getByRole('textbox').fill('Intro');
  await page.getByRole('button', { name: 'Bookmark', exact: true }).click();
  await expect(page.getByText('Page 3 bookmarked')).toBeVisible();
  // Clicking page 3 again takes it out of the selection, so the insertion below refers to page 1.
  await mine.button('Select page 3').click();
  await mine.button('Select page 1').click();
  await mine.button('Insert').click();
  await mine.frame.getByRole('menuitem', { name: 'Blank page' }).click();
  // The blank page makes 4 + 1 = 5 pages, and the colleague sees it before the Pages panel is
  // closed.
  await pageCount(theirs, 5);
  await mine.frame.getByRole('region', { name: 'Pages' }).getByRole('button', { name: 'Close' }).click();
  await expect(page.getByText('Syncing is done!')).toBeVisible({ timeout: 30_000 });
  await expect(colleague.getByText('Document has been updated')).toBeVisible();
  // Bookmarking and inserting must end up in a single upload.
  expect(await eventsOf(control, '/document/v2/sync-file-s3')).toHaveLength(1);
  // The bookmark must have moved with its page.
  await mine.button('Pages').click();
  // `nth` counts from 0, so `nth(3)` is page 4: the bookmark was set on page 3, and the blank page
  // inserted ahead of it moved it by one.
  await expect(mine.frame.locator('.thumbnail').nth(3).locator('.thumbnail-bookmark')).toBeVisible();

  await control.post('next', { name: '/document/v2/sync-file-s3', code: 'internal_error', httpStatus: 400 });
  await mine.button('Select page 1').click();
  await mine.button('Insert').click();
  // Starts listening before the click, since the event could otherwise pass unnoticed. It is
  // awaited only after the click, because nothing would open the chooser before.
  const chooser = page.waitForEvent('filechooser');
  await mine.frame.getByRole('menuitem', { name: /file/i }).click();
  await (await chooser).setFiles(await pdfFile('Annex.pdf'));
  await page.getByRole('button', { name: /^ok$/i }).click({ timeout: 30_000 });
  await mine.expectOpen();
  // Back at 5 pages, the document holds the blank page from before but nothing of the rejected
  // file.
  await pageCount(mine, 5);
  await expect(colleague.getByRole('button', { name: 'Reload' })).toBeHidden();
});

test('redacted content disappears for all users, and a rejected redaction removes nothing', {
  tag: '@plain',
}, async ({ page, openBrowser, service, control, isPlain }) => {
  test.slow();
  const colleague = await openBrowser();
  const [mine, theirs] = await openTogether(page, colleague, tomas);
  // The colleague has a page change of their own under way when the redaction arrives.
  await theirs.button('Pages').click();
  await theirs.button('Select page 2').click();
  await theirs.frame
    .locator('.page-actions')
    .getByRole('button', { name: /rotate/i })
    .click();

  const coverWords = async () => {
    await mine.chooseToolbar('Redact');
    await mine.chooseTool('Redact text');
    await mine.drag([42, 365], [92, 365]);
  };
  // The first "Apply" is in the viewer and the second confirms it in the app's dialog.
  const apply = async () => {
    await mine.button('Apply').click();
    await page.getByRole('button', { name: 'Apply', exact: true }).click();
  };
  await coverWords();
  await control.post('next', { name: '/document/v2/sync-file-s3', code: 'internal_error', httpStatus: 400 });
  await apply();
  await page.getByRole('button', { name: /^ok$/i }).click({ timeout: 30_000 });
  await mine.expectOpen();
  // The words and the highlight on them must survive the rejected redaction.
  await expect(mine.annotation('seed-highlight')).toBeVisible();

  // The document was opened again after the rejection, so the words must be marked anew.
  await coverWords();
  await page.goBack();
  // Going back with unapplied marks asks first, and "Keep editing" must keep them for the `apply`
  // below.
  await page.getByRole('button', { name: 'Keep editing' }).click();
  // Some networks block sockets but allow HTTP requests. Limited backends need the socket to delete the annotations.
  if (!isPlain) await control.post('drop', { email: maya, forMs: 600_000 });
  await apply();

  await colleague.getByRole('button', { name: 'Reload' }).click({ timeout: 30_000 });
  await theirs.expectOpen();
  expect((await theirs.exportAnnotations()).join()).not.toContain('seed-highlight');
  // The redaction must be finished on this side before the service is asked for its annotations.
  await expect(page.getByRole('progressbar')).toHaveCount(0);
  const app = await signInAt(service, maya);
  const { getAnnotations } = await app.get<{ getAnnotations: { annotationId: string; xfdf: string }[] }>(
    'query ($id: ID!) { getAnnotations(documentId: $id) { annotationId xfdf } }',
    { id: sharedId },
  );
  // The service keeps an entry for the deleted annotation, with `<delete>` in its XFDF. If the
  // entry were gone, the value would be undefined and the check would fail.
  expect(getAnnotations.find(({ annotationId }) => annotationId === 'seed-highlight')?.xfdf).toContain('<delete>');
});

test('a rejected redaction names the attached file that repeats the words', async ({ page, service }) => {
  const invoice = await PDFDocument.load((await pdfFile('')).buffer);
  // The attachment repeats a word of the page, so redacting the page alone would leave that word
  // in the file.
  await invoice.attach(new TextEncoder().encode('<note>Hello</note>'), 'invoice.xml');
  const app = await signInAt(service, maya);
  await app.upload(new Blob([new Uint8Array(await invoice.save())]), 'Invoice.pdf');
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open('Invoice');
  await document.chooseToolbar('Redact');
  // Covers a large area, from (10, 200) to (365, 500), instead of selecting single words.
  await document.draw('Redact area', [10, 200], [365, 500]);
  await document.button('Apply').click();
  await page.getByRole('button', { name: 'Apply', exact: true }).click();
  await expect(page.getByText('The attached file "invoice.xml" holds the same words.')).toBeVisible();
});
