/*
 * Opens documents under difficult conditions and checks that the user gets either the document or
 * one clear message with a way back to the list. Files are uploaded directly to the service before
 * the app starts, so they are in the list after sign-in. Failures come from broken files, from
 * page.route in the browser or from control.post at the service. Where a problem is temporary, the
 * same page must open a document afterwards without being loaded again.
 */
import type { Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { DocumentSteps, shared, sharedId, startAtShared } from './documentSteps';
import { pdfFile, type TestFile } from './files';
import { expect, test } from './fixtures';
import { setHidden } from './homeSteps';
import { daniel, maya } from './people';
import { startAs } from './signIn';

/**
 * Uploads through a separate session of maya, without a browser. The result is the document id,
 * which the deletion test needs. The list shows the name without its extension, so 'Secret.pdf' is
 * found as 'Secret'.
 */
const store = async (service: string, { name, buffer, mimeType }: TestFile) =>
  (await signInAt(service, maya)).upload(new Uint8Array(buffer), name, mimeType);

/**
 * A document that is in the list from the start. Seeing it means that the list is back, and some
 * tests open it as an intact file.
 */
const listed = 'Home Insurance Policy';

test('a protected document opens with its password, and cancelling returns to the list', async ({ page, service }) => {
  const secret = await pdfFile('Secret.pdf', { password: 'sesame' });
  await store(service, secret);
  // Remove the end of the file. The viewer must repair it.
  const torn = secret.buffer.subarray(0, secret.buffer.lastIndexOf('startxref') - 40);
  // Only the name and the bytes differ, so the password stays the same. If 'startxref' begins at
  // byte 5000, the first 4960 bytes are kept.
  await store(service, { ...secret, name: 'Torn secret.pdf', buffer: torn });
  await startAs(page, maya, 'Maya Lindqvist');
  const question = page.getByRole('textbox', { name: 'Your password' });
  // Without exact, the text would also match 'Torn secret', because the default search ignores
  // case and accepts parts.
  await page.getByText('Secret', { exact: true }).click();
  await question.fill('wrong');
  await page.getByRole('button', { name: 'Submit' }).click();
  await expect(page.getByText('Password is incorrect')).toBeVisible();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect(question).toBeHidden();
  await expect(page.getByText(listed)).toBeVisible();

  for (const name of ['Secret', 'Torn secret']) {
    await page.getByText(name, { exact: true }).click();
    await question.fill('sesame');
    await page.getByRole('button', { name: 'Submit' }).click();
    await new DocumentSteps(page).expectOpen();
    // Leaves through the browser history, so the viewer must have its own entry there.
    await page.goBack();
    await expect(page.getByText(listed)).toBeVisible();
  }
});

const officeType = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';
const unreadable = 'Cannot open this file, please check your network and try later!';
/**
 * Each entry holds the word for the test title, the preparation and the expected message. The
 * files are all called 'Old plan', so one test body can open them.
 */
const failures: [string, (page: Page, service: string) => Promise<unknown>, string][] = [
  [
    'damaged',
    (_page, service) =>
      store(service, { name: 'Old plan.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.7 torn') }),
    unreadable,
  ],
  [
    'missing',
    async (page, service) => {
      await store(service, await pdfFile('Old plan.pdf'));
      // The document is in the list, but its file cannot be downloaded. The route is set before
      // the app starts, so an early download would fail too.
      await page.route('**/storage/signed/documents/**', (route) => route.fulfill({ status: 404 }));
    },
    unreadable,
  ],
  [
    'Word',
    (_page, service) => store(service, { name: 'Old plan.docx', mimeType: officeType, buffer: Buffer.from('PK') }),
    'Word, Excel and PowerPoint files cannot be opened here. Please save the file as a PDF first.',
  ],
];
for (const [what, prepare, message] of failures) {
  test(`a ${what} file shows one error message and returns to the list`, async ({ page, service }) => {
    await prepare(page, service);
    await startAs(page, maya, 'Maya Lindqvist');
    await page.getByText('Old plan', { exact: true }).click();
    // The locator is strict: two matching messages would make this line fail, which is how a
    // repeated message is noticed.
    await expect(page.getByText(message)).toBeVisible();
    await page.getByRole('button', { name: /^ok$/i }).click();
    await expect(page.getByText(listed)).toBeVisible();
  });
}

test('a document that cannot be loaded shows one error message and returns to the list', async ({ page, control }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  // The first opening has to use up all three dropped requests before it reports the error. The
  // second click then gets an answer and opens the document.
  await control.post('next', { name: 'document', drop: true, times: 3 });
  await page.getByText(listed, { exact: true }).click();
  // One message is expected for the whole opening, not one for each dropped request.
  await expect(page.getByText('The service is not responding')).toHaveCount(1);
  await page.getByText(listed, { exact: true }).click();
  await new DocumentSteps(page).expectOpen();
});

test('opening a deleted document shows a message and removes it from the list', async ({ page, service, control }) => {
  const documentId = await store(service, await pdfFile('Short-lived.pdf'));
  await startAs(page, maya, 'Maya Lindqvist');
  const row = page.getByText('Short-lived', { exact: true });
  await expect(row).toBeVisible();
  // While offline, the list still contains the document.
  await control.post('drop', { email: maya, forMs: 15_000 });
  // The deletion goes straight to the service from a second session. The page must not hear of it
  // before the row is clicked, so this has to happen while its connection is down.
  const otherDevice = await signInAt(service, maya);
  const deletion = 'mutation ($input: DeleteDocumentInput!) { deleteDocument(input: $input) { statusCode } }';
  await otherDevice.get(deletion, { input: { documentId } });
  await row.click();
  await expect(page.getByText("Oops! This document isn't available at the moment")).toBeVisible();
  await page.getByRole('button', { name: 'Go to the Document list' }).click();
  await expect(page.getByText(listed)).toBeVisible();
  await expect(row).toBeHidden();
});

test('documents open even if the first download of the viewer fails', async ({ page }) => {
  // The viewer page is fetched soon after sign-in, before a document is opened. Listen before
  // startAs to catch this request, which is the one that is aborted.
  const isFetched = page.waitForRequest('**/viewer-page.html*');
  await page.route('**/viewer-page.html*', (route) => route.abort(), { times: 1 });
  await startAs(page, maya, 'Maya Lindqvist');
  // Makes sure that the single abort has been used in advance, so that opening the document needs
  // a second download.
  await isFetched;
  await new DocumentSteps(page).open(listed);
});

test('a failed download of the PDF engine is repeated with the next document', async ({ page }) => {
  const engine = '**/viewer-engine.*';
  // Without a limit, the route also stops repeated attempts until it is removed.
  await page.route(engine, (route) => route.abort());
  await startAs(page, maya, 'Maya Lindqvist');
  await page.getByText(listed, { exact: true }).click();
  await expect(page.getByText(unreadable)).toBeVisible();
  await page.getByRole('button', { name: /^ok$/i }).click();
  // The page is not reloaded, so the app must forget the failed download and request the engine
  // again.
  await page.unroute(engine);
  await new DocumentSteps(page).open(listed);
});

test('a reloaded document returns to its page, even if the app is hidden meanwhile', async ({ page, control }) => {
  const document = await startAtShared(page, daniel);
  await document.open(shared);
  const lastPage = document.frame.getByRole('status', { name: 'Page 4 of 4' });
  // The wheel acts at the position of the mouse, which therefore has to be over the document
  // first.
  await page.mouse.move(200, 400);
  await page.mouse.wheel(0, 2000);
  await expect(lastPage).toBeVisible();
  let letGo = () => {};
  const isBack = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  // Holds back the storage requests, so the reload cannot finish before letGo.
  await page.route('**/storage/**', (route) => isBack.then(() => route.continue()));
  // The changed role is what makes the app offer 'Reload' to this user.
  await control.post('access', { email: daniel, documentId: sharedId, role: 'SPECTATOR' });
  const file = page.waitForRequest('**/storage/**');
  await page.getByRole('button', { name: 'Reload' }).click();
  await file;
  await expect(document.button('Back')).toBeVisible();
  // Hides the app and shows it again while the file is still held back. The remembered page must
  // survive this, and page 4 must be shown once the file arrives.
  for (const isHidden of [true, false]) await setHidden(page, isHidden);
  letGo();
  await expect(lastPage).toBeVisible();
});
