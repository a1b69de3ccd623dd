/*
 * Uploads files through the home screen and checks progress, errors, names and destinations. An
 * answer prepared with `control.post('next', …)` applies to coming requests, so it has to be
 * posted before the upload that it should affect. Results are checked in the page's list, in the
 * service through `signInAt` or the log, and in the browser's IndexedDB, where files wait while
 * they are being uploaded.
 */
import type { Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { DocumentSteps } from './documentSteps';
import { pdfFile } from './files';
import { expect, test } from './fixtures';
import { openLink, share, upload } from './homeSteps';
import { clara, maya, tomas } from './people';
import { expectHome, signIn, signOut, start, startAs } from './signIn';

/**
 * Titles are listed without the file extension. Exact matching keeps a short one such as "Own"
 * from matching longer texts.
 */
const row = (page: Page, name: string) => page.getByText(name, { exact: true });
/**
 * Runs inside the page, because IndexedDB belongs to the page's origin. The promise turns the
 * database's callbacks into something that `evaluate` can wait for.
 */
const storedFiles = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>((resolve, reject) => {
        // Without a version number, an existing database is opened as it is. The app creates the
        // `files` store, so call this only after it has done so.
        const opening = indexedDB.open('tavix-files');
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const count = opening.result.transaction('files').objectStore('files').count();
          count.onsuccess = () => resolve(count.result);
        };
      }),
  );

test('a slow upload shows its progress, and the file arrives unchanged', async ({ page, control, service }) => {
  // At the 4,000,000 bytes per second set below, the 16,000,000 extra bytes take about four
  // seconds, long enough to observe several progress values.
  const file = await pdfFile('Boat licence.pdf', { extraBytes: 16_000_000 });
  await startAs(page, maya, 'Maya Lindqvist');
  await control.post('next', { name: '/document/upload', bytesPerSecond: 4_000_000 });
  await upload(page, [file]);

  await expect(page.getByRole('button', { name: 'Uploading 1 file' })).toBeVisible();
  const progress = page.getByRole('progressbar');
  const seen = new Set<string | null>();
  // `toPass` repeats the whole callback after 50 ms, while `seen` lives outside it and collects
  // values across the failed attempts. It takes four different values to pass, where a missing
  // attribute counts as one (null).
  await expect(async () => {
    seen.add(await progress.getAttribute('aria-valuenow'));
    expect(seen.size).toBeGreaterThan(3);
  }).toPass({ intervals: [50] });

  await expect(page.getByRole('button', { name: '1 completed' })).toBeVisible();
  // Nothing is clicked in between, so the summary has to disappear by itself.
  await expect(page.getByRole('button', { name: '1 completed' })).toBeHidden();
  await expect(row(page, 'Boat licence')).toBeVisible();
  // Polls because the stored copy may be deleted slightly after the row appears.
  await expect.poll(() => storedFiles(page)).toBe(0);

  // Takes the first document, so this relies on the new upload being at the top of the service's
  // list.
  const [{ signedUrl }] = await (await signInAt(service, maya)).ownDocuments();
  const stored = await fetch(signedUrl);
  expect(Buffer.from(await stored.arrayBuffer()).equals(file.buffer)).toBe(true);
});

test('an upload of many files leaves out removed ones and includes later ones', async ({ page, control }) => {
  // Both ends are included: `batch(2, 11)` creates 11 - 2 + 1 = 10 files, from "Batch 2.pdf" to
  // "Batch 11.pdf".
  const batch = (from: number, to: number) =>
    Promise.all(Array.from({ length: to - from + 1 }, (_, index) => pdfFile(`Batch ${from + index}.pdf`)));
  await startAs(page, maya, 'Maya Lindqvist');
  // Slow down the upload, because files can be removed only while they are being sent.
  await control.post('next', { name: '/document/upload', bytesPerSecond: 500_000 });
  // At 500,000 bytes per second, the 12,000,000 extra bytes take 24 seconds, so the first file is
  // still being sent when it is removed.
  await upload(page, [await pdfFile('Batch 1.pdf', { extraBytes: 12_000_000 }), ...(await batch(2, 11))]);
  await expect(page.getByRole('button', { name: 'Uploading 11 files' })).toBeVisible();
  // Posted once the first upload is running, so it applies to the requests after it. The delay
  // leaves time to remove Batch 4 before its turn, and 20 is more than the number of files that
  // remain.
  await control.post('next', { name: '/document/upload', delayMs: 300, times: 20 });
  await page.getByRole('button', { name: 'Remove Batch 1.pdf' }).click();
  await page.getByRole('button', { name: 'Remove Batch 4.pdf' }).click();
  // `\d files` accepts a single digit only. "Uploading 11 files" doesn't match, so the click waits
  // until the two removals have brought the number down to 9.
  await page.getByRole('button', { name: /Uploading \d files/ }).click();
  await upload(page, await batch(12, 13));

  const wanted = [2, 3, 5, 6, 7, 8, 9, 10, 11, 12, 13].map((number) => `Batch ${number}`);
  // `slice(6)` cuts off "Batch ", so that 10 is sorted after 9 and the order on the page doesn't
  // matter. A file that is listed twice would still fail the comparison.
  const listed = async () =>
    (await page.getByText(/^Batch \d+$/).allTextContents()).sort((a, b) => Number(a.slice(6)) - Number(b.slice(6)));
  await expect.poll(listed, { timeout: 30_000 }).toEqual(wanted);
  // Counting only status 201 leaves out the interrupted request of Batch 1. Equal numbers then
  // prove that no file was stored twice.
  const sent = (await control.log()).filter(({ name, status }) => name === '/document/upload' && status === 201);
  expect(sent).toHaveLength(wanted.length);
});

test('uploads continue after the user signs out and in again in another tab', async ({ page, context, control }) => {
  // The page caches only one large file, so the other must be read from IndexedDB.
  const names = ['Scan 1', 'Scan 2'];
  const files = await Promise.all(names.map((name) => pdfFile(`${name}.pdf`, { extraBytes: 17_000_000 })));
  await startAs(page, maya, 'Maya Lindqvist');
  const other = await context.newPage();
  // The tab belongs to the same browser context and shares its session, so it needs no sign-in of
  // its own.
  await start(other);
  await expectHome(other, 'Maya Lindqvist');
  // At this speed, a file of 17,000,000 extra bytes needs 34 seconds, longer than the 20 seconds
  // allowed at the end. The test can therefore pass only if the interrupted file is sent again,
  // not if the slow request simply finishes.
  await control.post('next', { name: '/document/upload', bytesPerSecond: 500_000 });
  // Only the upload that the sign-out interrupts is slow.
  const sending = page.waitForRequest('**/document/upload');
  await upload(page, files);
  // The wait was registered before the upload began, so the request can't be missed. From here on,
  // the sign-out interrupts a request that is really under way.
  await sending;
  await expect(page.getByRole('progressbar')).toBeVisible();
  await signOut(other);
  await signIn(other, maya);
  for (const name of names) await expect(row(page, name)).toBeVisible({ timeout: 20_000 });
});

test('each failed upload shows its own error message, and the other files are uploaded', async ({ page, control }) => {
  const broken = { name: 'Broken.pdf', mimeType: 'application/pdf', buffer: Buffer.from('no document at all') };
  const empty = { ...broken, name: 'Empty.pdf', buffer: Buffer.alloc(0) };
  const text = { name: 'Notes.txt', mimeType: 'text/plain', buffer: Buffer.from('Notes') };
  await startAs(page, maya, 'Maya Lindqvist');
  // The first upload gets a successful status but an empty list instead of a document, which has
  // to count as a failure.
  await control.post('next', { name: '/document/upload', httpStatus: 200, body: [] });
  await upload(page, [await pdfFile('Unanswered.pdf'), broken, empty, text, await pdfFile('Fine.pdf')]);

  await expect(page.getByRole('button', { name: '1 completed, 4 failed' })).toBeVisible();
  // The messages add up to the four failures: one for the unanswered request, two for the files
  // that are PDFs only by name, and one for the text file, which lists the accepted types.
  await expect(page.getByText('Something went wrong')).toHaveCount(1);
  await expect(page.getByText('File type must be: .pdf.', { exact: true })).toHaveCount(2);
  await expect(page.getByText('File type must be: .pdf, .png, .jpeg, .jpg, .pptx, .docx, .xlsx')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).last().click();
  await expect(row(page, 'Fine')).toBeVisible();
  // Failed files must not stay in the browser's storage either.
  await expect.poll(() => storedFiles(page)).toBe(0);
});

test('images with a wrong extension and names without one are uploaded', async ({ page, service }) => {
  const image = (name: string, base64: string) => ({
    name,
    mimeType: 'image/jpeg',
    buffer: Buffer.from(base64, 'base64'),
  });
  const png = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
  const webp = 'UklGRhoAAABXRUJQVlA4TA0AAAAvAAAAEAcQERGIiP4HAA==';
  await startAs(page, maya, 'Maya Lindqvist');
  await upload(page, [image('Receipt.jpg', png), image('Ticket.jpg', webp), await pdfFile('Offer No. 5')]);
  await expect(page.getByRole('button', { name: '3 completed' })).toBeVisible();
  await expect(row(page, 'Offer No. 5')).toBeVisible();

  const own = await (await signInAt(service, maya)).ownDocuments(3);
  // Reads the first three bytes of each stored file as six hexadecimal digits, enough to tell the
  // formats apart.
  const stored = own.slice(0, 3).map(async ({ name, signedUrl }) => {
    const content = Buffer.from(await (await fetch(signedUrl)).arrayBuffer());
    return [name, content.toString('hex', 0, 3)];
  });
  // Shows two ways to resolve a wrong extension: `Receipt.jpg` keeps its PNG content and gets a
  // new name, whereas `Ticket.jpg` keeps its name and is stored as JPEG. Comparing an object makes
  // the order of the documents irrelevant.
  expect(Object.fromEntries(await Promise.all(stored))).toEqual({
    'Receipt.png': '89504e',
    'Ticket.jpg': 'ffd8ff',
    'Offer No. 5.pdf': '255044',
  });

  // The ".5" looks like an extension but belongs to the name, so the title has to keep it. Sharing
  // opens the document, which is why the test leaves it before looking at the list.
  await share(page, await pdfFile('Offer v1.5'));
  const document = new DocumentSteps(page);
  await document.expectOpen();
  await document.leave();
  await expect(row(page, 'Offer v1.5')).toBeVisible();
});

test('uploading a protected file asks for its password', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await upload(page, [await pdfFile('Secret.pdf', { password: 'sesame' })]);
  await page.getByRole('textbox', { name: 'Your password' }).fill('wrong');
  await page.getByRole('button', { name: 'Submit' }).click();
  // The dialog has to stay open after a wrong password, because the second attempt uses the same
  // field.
  await expect(page.getByText('Password is incorrect')).toBeVisible();
  await page.getByRole('textbox', { name: 'Your password' }).fill('sesame');
  await page.getByRole('button', { name: 'Submit' }).click();
  await expect(row(page, 'Secret')).toBeVisible();
});

test('an upload that loses its connection shows an error, and the next file is uploaded', { tag: '@plain' }, async ({
  page,
}) => {
  await startAs(page, maya, 'Maya Lindqvist');
  // Aborts one request only. The second file's request reaches the service as usual.
  await page.route('**/document/upload', (route) => route.abort(), { times: 1 });
  // The slash in the second name becomes an underscore in the title.
  await upload(page, [await pdfFile('Lost.pdf'), await pdfFile('Found/again.pdf')]);
  await expect(page.getByRole('button', { name: '1 completed, 1 failed' })).toBeVisible();
  await expect(page.getByText('Network Error')).toBeVisible();
  await expect(row(page, 'Found_again')).toBeVisible();
});

test('an upload notifies the members of its Zurava if the user agrees, even with another one open', async ({
  page,
  openBrowser,
  control,
}) => {
  await startAs(page, clara, 'Harbor & Pine');
  const colleague = await openBrowser();
  await startAs(colleague, tomas, 'Harbor & Pine');
  for (const person of [page, colleague]) await person.getByRole('tab', { name: 'Harbor & Pine' }).click();

  await upload(page, [await pdfFile('Mooring plan.pdf')]);
  await expect(page.getByText('Do you want to notify everyone in')).toBeVisible();
  // Opens another Zurava while the question is still unanswered. The question and the upload have
  // to stay with the first one.
  await openLink(page, 'https://app.tavix.example/zurava/castell-legal/documents/zurava');
  // Proves that the other list is on screen, so that the next check doesn't look at the page
  // before the navigation.
  await expect(page.getByText('Engagement Letter')).toBeVisible();
  await expect(page.getByText('Do you want to notify everyone in Harbor & Pine about')).toBeVisible();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(row(colleague, 'Mooring plan')).toBeVisible();

  const log = await control.log();
  const sent = log.find(({ name }) => name === 'uploadDocumentToOrganization');
  expect(sent?.input).toMatchObject({ isNotify: true });
});

test('a file is uploaded to the list, team or folder that is open', { tag: '@plain' }, async ({ page }) => {
  await startAs(page, clara, 'Harbor & Pine');
  await upload(page, [await pdfFile('Own.pdf')]);
  await expect(row(page, 'Own')).toBeVisible();

  await page.getByRole('tab', { name: 'Teams' }).click();
  await upload(page, [await pdfFile('Team.pdf')]);
  await expect(row(page, 'Team')).toBeVisible();
  // The personal document isn't in the team's list, so the two uploads really went to different
  // places.
  await expect(row(page, 'Own')).toBeHidden();

  await page.getByRole('tab', { name: 'Harbor & Pine' }).click();
  await page.getByRole('button', { name: 'Contracts', exact: true }).click();
  await upload(page, [await pdfFile('Filed.pdf')]);
  // Declines to notify the members. The upload into the folder has to continue all the same.
  await page.getByRole('button', { name: 'No', exact: true }).click();
  await expect(row(page, 'Filed')).toBeVisible();
  // The reload leaves the folder, so a document filed in it is no longer in view.
  await page.reload();
  await expect(row(page, 'Filed')).toBeHidden();
});
