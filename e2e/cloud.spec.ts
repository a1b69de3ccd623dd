/*
 * Follows documents from connected drives through the app: importing them, saving annotations
 * back, sharing them by link, and coping with a drive that fails or stays silent. Tests connect a
 * drive, tick files in its list and then work with the imported rows as with other documents. The
 * server's log shows what was sent to the drive, and held requests or thumbnails create the
 * moments in which a slow answer could get in the user's way.
 */
import type { Page } from '@playwright/test';
import { DocumentSteps } from './documentSteps';
import { expect, test } from './fixtures';
import { button, connectDrive, copyLink, openLink } from './homeSteps';
import { clara, maya, tomas } from './people';
import { startAs } from './signIn';

const row = (page: Page, name: string) => page.getByText(name, { exact: true }).first();

async function choose(page: Page, ...names: string[]) {
  for (const name of names) await page.getByRole('checkbox', { name }).click();
  await page.getByRole('button', { name: 'Select' }).click();
}

test('annotations on a document from Google Drive are saved to the file there', { tag: '@plain' }, async ({
  page,
  control,
}) => {
  test.slow();
  await startAs(page, maya, 'Maya Lindqvist');
  // The last argument decides the outcome: "Cancel" leads to the denied message, an account's
  // address to the list of files.
  await connectDrive(page, 'Google Drive', 'Cancel');
  await expect(page.getByText('Access denied')).toBeVisible();
  await connectDrive(page, 'Google Drive', maya);
  await choose(page, 'Conference Programme.pdf', 'Floor plan.png');
  await expect(page.getByText('Your document(s) were successfully imported')).toBeVisible();

  const document = new DocumentSteps(page);
  await document.open('Conference Programme');
  await page.getByRole('button', { name: 'Try it now' }).click();
  await document.chooseToolbar('Draw');
  for (let index = 0; index < 5; index += 1) {
    // The boxes are 30 wide and start 50 apart, at x 60 to 90, 110 to 140 and so on, so they don't
    // touch.
    await document.draw('Rectangle', [60 + index * 50, 500], [90 + index * 50, 520]);
  }
  await document.expectAnnotationCount(5);
  // Reads the log anew on each call, which lets it be polled.
  const calls = async (name: RegExp) => (await control.log()).filter((entry) => name.test(entry.name));
  // Waiting for the response first means the request and the upload are already in the log when
  // they are counted. Five rectangles have to result in one of each.
  await expect.poll(() => calls(/^responseAutoSync$/), { timeout: 20_000 }).toHaveLength(1);
  expect(await calls(/^requestAutoSync$/)).toHaveLength(1);
  expect(await calls(/^\/google\/upload/)).toMatchObject([
    { status: 200, input: { name: 'Conference Programme.pdf' } },
  ]);

  await document.leave();
  // The annotations must come back from what was saved, not from the page's memory.
  await page.reload();
  await document.open('Conference Programme');
  await expect.poll(async () => (await document.exportAnnotations()).length).toBe(5);
});

test('files imported from a drive reach the Zurava, and failed ones show an error message', async ({
  page,
  openBrowser,
}) => {
  test.slow();
  await startAs(page, clara, 'Harbor & Pine');
  const colleague = await openBrowser();
  await startAs(colleague, tomas, 'Harbor & Pine');
  for (const person of [page, colleague]) await person.getByRole('tab', { name: 'Harbor & Pine' }).click();

  await connectDrive(page, 'Google Drive', clara);
  // One file imports and the other two fail, giving the two error messages checked below.
  await choose(page, 'Conference Programme.pdf', 'Not for you.pdf', 'Aerial survey.pdf');
  await page.getByRole('button', { name: 'No', exact: true }).click();
  await expect(page.getByText('Document size restricted')).toBeVisible();
  await page.getByRole('button', { name: 'Ok', exact: true }).click();
  // Looks in the colleague's browser, where nothing was clicked since the import, so the new row
  // has to appear by itself.
  await expect(row(colleague, 'Conference Programme')).toBeVisible({ timeout: 30_000 });
  await expect(page.getByText('Make sure you have download permissions for this shared file.')).toBeVisible();
});

test('users whose access request is accepted can open a document from a drive', async ({ page, openBrowser }) => {
  test.slow();
  await startAs(page, maya, 'Maya Lindqvist');
  await connectDrive(page, 'Google Drive', maya);
  await choose(page, 'Conference Programme.pdf');
  await expect(row(page, 'Conference Programme')).toBeVisible();
  const link = await copyLink(page, 'Conference Programme');
  const colleague = await openBrowser();
  await startAs(colleague, tomas, 'Harbor & Pine');
  await openLink(colleague, link);
  await colleague.getByRole('button', { name: 'Request access' }).click();
  await colleague.getByRole('button', { name: 'Maybe later' }).click();

  await page.getByRole('button', { name: /notification/i }).click();
  await page.getByRole('tab', { name: /request/i }).click();
  await page.getByRole('button', { name: 'Accept' }).first().click();
  // The link is opened again only after this message, since before it the colleague would still
  // lack access.
  await expect(page.getByText('Request has been accepted')).toBeVisible({ timeout: 20_000 });
  await openLink(colleague, link);
  await new DocumentSteps(colleague).expectOpen();
});

test('users can go back while a drive does not respond', async ({ page, control }) => {
  test.slow();
  await startAs(page, maya, 'Maya Lindqvist');
  await connectDrive(page, 'Dropbox', maya);
  await choose(page, 'Conference Programme.pdf');
  const document = new DocumentSteps(page);
  // A hold covers one request, so it is posted again before the second attempt.
  const silence = { name: 'files/download', isHeld: true };

  await control.post('next', silence);
  // A plain click, because the document can't finish opening while its download is held.
  await row(page, 'Conference Programme').click();
  await button(page, 'Back').click();
  // The first download is still unanswered here, and opening the document again must work
  // regardless.
  await document.open('Conference Programme');

  await control.post('next', silence);
  await document.button('More').click();
  await button(page, 'Make a copy').click();
  // Makes sure the copy screen is open, so that going back closes it and not the document.
  await expect(button(page, 'Back')).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await document.expectOpen();
  await document.leave();
  await expect(row(page, 'Conference Programme')).toBeVisible();
});

test.describe('on a tablet', () => {
  test.use({ viewport: { width: 810, height: 1080 } });

  test('a drive folder loads more files until the window is full', async ({ page }) => {
    await startAs(page, clara, 'Harbor & Pine');
    await connectDrive(page, 'Google Drive', clara);
    await page.getByRole('button', { name: 'Bank statements' }).click();
    // Reached without scrolling, so the list has to ask for more files on its own.
    await expect(page.getByRole('checkbox')).toHaveCount(27);
  });
});

test('a file can be chosen while its thumbnail loads', async ({ page }) => {
  // A placeholder until the promise below stores its resolve function here, which happens as soon
  // as the promise is created.
  let sendThumbnails = () => {};
  const isPressed = new Promise<void>((resolve) => {
    sendThumbnails = resolve;
  });
  // Set up before signing in, so no thumbnail gets through early. Requests after the release
  // continue at once, because the promise stays resolved.
  await page.route(/\/thumbnails\//, async (route) => {
    await isPressed;
    await route.continue();
  });
  await startAs(page, clara, 'Harbor & Pine');
  await connectDrive(page, 'Google Drive', clara);
  const file = page.getByRole('checkbox', { name: 'Conference Programme.pdf' });
  await file.hover({ position: { x: 20, y: 20 } });
  await page.mouse.down();
  // Lets the picture arrive between press and release. A browser sends the click to an element
  // that contains both targets, so replacing the pressed one in between could lose it.
  sendThumbnails();
  // The button is released only after the image is in place, or the change might come too late to
  // matter.
  await expect(file.locator('img')).toHaveCount(1);
  await page.mouse.up();
  await expect(file).toBeChecked();
});
