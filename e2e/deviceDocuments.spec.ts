/*
 * Checks that files handed to the app on a device reach their owner's account, with the
 * annotations drawn on them, despite interrupted uploads, ended sessions, a missing network or an
 * app that is killed. Many tests share a generated PDF, draw on it, interrupt the app, sign in,
 * and count the annotations that the reopened document exports. Fates for uploads are queued
 * through control before the step that starts the upload. The restart helpers return another page,
 * so the page variable, and any DocumentSteps still needed, must be replaced after each restart.
 */
import type { Locator, Page } from '@playwright/test';
import { DocumentSteps } from './documentSteps';
import { pdfFile } from './files';
import { type Control, expect, test } from './fixtures';
import { button, expectSending, killAndRestart, killInBackgroundAndRestart, openLink, share } from './homeSteps';
import { clara, maya, sofia, tomas } from './people';
import { readWithPdfjs } from './readWithPdfjs';
import { expectHome, revokeSession, signIn, signOut, start, startAs, startLiveAs } from './signIn';

/**
 * One test cuts '&source=s3' out of this link by its exact spelling, so a change here must keep
 * that part or adapt the test.
 */
const form = 'https://app.tavix.example/open-form?from=forms/Tax.pdf&remoteId=forms/tax&source=s3';

/**
 * Returns while the upload is still held on the server, so the caller can change the session or
 * the screen in the middle of it. Two requests are held, which also covers a second attempt. The
 * upload goes on when the caller uses release.
 */
async function openHeldFile(page: Page, control: Control) {
  await startLiveAs(page, control, maya, 'Maya Lindqvist');
  await control.post('next', { name: '/document/upload', isHeld: true, times: 2 });
  await share(page, await pdfFile('Handed over.pdf'));
  const document = new DocumentSteps(page);
  await document.expectOpen();
  await expectSending(page);
  return document;
}

/** Keeps releasing held requests, including later ones, until the element appears. */
const release = (control: Control, sign: Locator) =>
  expect(async () => {
    await control.post('release');
    // The wait is short so that the next release follows soon. A longer one would leave fewer
    // releases within the 20 seconds.
    await expect(sign).toBeVisible({ timeout: 1000 });
  }).toPass({ timeout: 20_000 });

test("a guest's file keeps its annotations after signing in, even if the upload is interrupted", {
  tag: '@plain',
}, async ({ page, control }) => {
  test.slow();
  await start(page);
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
  await share(page, await pdfFile('Boat licence.pdf', { extraBytes: 3_000_000 }));
  let document = new DocumentSteps(page);
  await document.expectOpen();
  await document.chooseToolbar('Draw');
  // The rectangles span x 60 to 90, 120 to 150 and 180 to 210. The gaps keep a new drag from
  // starting on an earlier rectangle.
  for (const x of [60, 120, 180]) await document.draw('Rectangle', [x, 400], [x + 30, 430]);
  await document.expectAnnotationCount(3);

  // At this speed, the 3,000,000 extra bytes alone take 10 seconds, which leaves time to end the
  // app during the upload.
  await control.post('next', { name: '/document/upload', bytesPerSecond: 300_000 });
  await document.leave();
  // Playwright refuses to click when several elements match, so last() picks one of the buttons
  // with this name.
  await page.getByRole('button', { name: 'Sign in', exact: true }).last().click();
  await signIn(page, maya);
  // The app must be killed during the upload, not before it, so the test first waits for the sign
  // that sending has begun.
  await expectSending(page);
  page = await killAndRestart(page);
  document = new DocumentSteps(page);
  // Users with a paid plan can work without a Zurava, so the app doesn't create one.
  await expectHome(page, 'Maya Lindqvist');
  await expect(page.getByText('Boat licence', { exact: true }).first()).toBeVisible({ timeout: 60_000 });

  // Opening the document from the list and exporting shows that the three rectangles belong to the
  // stored document and not just to the viewer in which they were drawn.
  await document.open('Boat licence');
  await expect.poll(async () => (await document.exportAnnotations()).length, { timeout: 30_000 }).toBe(3);
});

test("files that weren't uploaded wait for their owner, with all annotations", async ({ page, control }) => {
  test.slow();
  const document = new DocumentSteps(page);
  // Returns when the viewer is open, which doesn't mean that the file has been uploaded.
  const open = async (name: string, extraBytes = 0) => {
    await share(page, await pdfFile(`${name}.pdf`, { extraBytes }));
    await document.expectOpen();
  };
  const draw = async () => {
    await document.chooseToolbar('Draw');
    await document.draw('Rectangle', [60, 400], [90, 430]);
    await document.expectAnnotationCount(1);
  };
  await startAs(page, clara, 'Harbor & Pine');
  // The first upload is refused by the server, while the second one below is cut off by signing
  // out. Both files must survive on the device.
  await control.post('next', { name: 'uploadDocumentToPersonal', code: 'too_many_requests' });
  await open('Refused for today');
  await expect(page.getByText(/The file is kept on this device/)).toBeVisible();
  await draw();
  // The document exists only on this device, so the app must not join a room.
  expect((await control.log()).filter(({ name }) => name === 'connection')).toEqual([]);
  await document.leave();
  await expectHome(page, 'Harbor & Pine');
  // The 3,000,000 extra bytes need 60 seconds at this speed, so the upload is still running when
  // the user signs out.
  await control.post('next', { name: 'uploadDocumentToPersonal', bytesPerSecond: 50_000, times: 2 });
  await open('Cut off', 3_000_000);
  await draw();
  await document.leave();
  await signOut(page);

  await signIn(page, tomas);
  await expectHome(page, 'Harbor & Pine');
  // The second user's own upload must work while files of the first user are waiting on the same
  // device.
  await open('His own');
  await expect(page.getByText(/Document has been saved to/)).toBeVisible({ timeout: 20_000 });
  // The app reopens an uploaded file. A click on the old viewer would be lost.
  await document.expectOpen();
  await document.leave();
  // The list has loaded once this name is visible. Without this line, the check for the hidden
  // name could pass on an empty list.
  await expect(page.getByText('His own', { exact: true })).toBeVisible();
  await expect(page.getByText('Cut off', { exact: true })).toBeHidden();
  // The upload is held so that the user leaves the viewer before it can finish. The file must
  // still appear in the list.
  await control.post('next', { name: 'uploadDocumentToPersonal', isHeld: true });
  await share(page, await pdfFile('Closed at once.pdf'));
  await document.leave();
  await release(control, page.getByText('Closed at once', { exact: true }));
  await signOut(page);

  await signIn(page, clara);
  // After the owner's return, both files must be uploaded without being shared again, each with
  // the one rectangle drawn on it.
  for (const name of ['Refused for today', 'Cut off']) {
    await expect(page.getByText(name, { exact: true })).toBeVisible({ timeout: 30_000 });
    await document.open(name);
    await expect.poll(async () => (await document.exportAnnotations()).length, { timeout: 20_000 }).toBe(1);
    await document.leave();
  }
});

test('an upload continues after the user signs in again, with the annotations drawn meanwhile', async ({
  page,
  control,
}) => {
  const document = await openHeldFile(page, control);
  await document.chooseToolbar('Draw');
  // The session ends while the upload is held. The rectangle is drawn without a valid session and
  // the ellipse after signing in, both before the release.
  await revokeSession(page, control, maya);
  await document.draw('Rectangle', [60, 400], [90, 430]);
  await document.button(/^Sign in/).click();
  await signIn(page, maya);
  await document.draw('Ellipse', [160, 400], [190, 430]);
  await release(control, page.getByText(/Document has been uploaded to/));
  await document.expectOpen();
  // The viewer is checked first, then the document opened anew from the list, since an annotation
  // could show in one and be absent from the other.
  await document.expectAnnotationCount(2);
  await document.leave();
  await document.open('Handed over');
  await expect.poll(async () => (await document.exportAnnotations()).length).toBe(2);
});

test('a file whose upload ends below another screen keeps what is drawn on it afterwards', async ({
  page,
  control,
}) => {
  const document = await openHeldFile(page, control);
  await document.button('More').click();
  // These screens cover the viewer, so the upload ends while the document isn't in front.
  for (const name of ['Document settings', 'Stylus settings']) await button(page, name).click();
  await release(control, page.getByText(/Document has been uploaded to/));
  await page.goBack();
  await document.expectOpen();
  await document.chooseToolbar('Draw');
  // Drawn after the upload, so this rectangle must be stored with the uploaded document. The count
  // after reopening proves it.
  await document.draw('Rectangle', [60, 400], [90, 430]);
  await document.expectAnnotationCount(1);
  await document.leave();
  await document.open('Handed over');
  await expect.poll(async () => (await document.exportAnnotations()).length).toBe(1);
});

test('an upload waits for its owner while another user is signed in', async ({ page, control }) => {
  const document = await openHeldFile(page, control);
  await revokeSession(page, control, maya);
  await document.button(/^Sign in/).click();
  await signIn(page, sofia);
  // Another user reaches the home screen while the first user's file is still waiting.
  await expectHome(page, 'Castell Legal');
  await signOut(page);
  await signIn(page, maya);
  // Requests are released only after the owner is back, and the file must then appear in the
  // owner's list.
  await release(control, page.getByText('Handed over', { exact: true }));
});

test('files shared during a prompt or after the session has expired are all uploaded', async ({ page, control }) => {
  test.slow();
  const document = new DocumentSteps(page);
  // Counts all upload requests since the start of the test, so the expected numbers are running
  // totals: 2, then 3, then 4.
  const expectUploads = async (count: number) => {
    const uploads = async () => (await control.log()).filter(({ name }) => name === '/document/upload').length;
    await expect.poll(uploads, { timeout: 30_000 }).toBe(count);
  };
  const shareAfterSession = async (name: string) => {
    // The session is revoked before the file is shared, so the app meets the expired session while
    // it handles the new file.
    await control.post('expire', { email: maya, revoked: true });
    await share(page, await pdfFile(name));
    await expect(page.getByText('Still with us?')).toBeVisible({ timeout: 20_000 });
  };
  await startAs(page, maya, 'Maya Lindqvist');
  await openLink(page, form);
  await share(page, await pdfFile('First.pdf'));
  await share(page, await pdfFile('Second.pdf'));
  // Both files were shared after the link had been opened. Each needs its own confirmation; the
  // loop variable merely counts.
  for (const _file of ['First', 'Second']) await button(page, 'Confirm').click();
  await expectUploads(2);

  await page.reload();
  // With a document open, the third file arrives over it and has to be confirmed after the session
  // prompt.
  await document.open('First');
  await shareAfterSession('Third.pdf');
  await button(page, 'Continue').click();
  await button(page, 'Confirm').click();
  await expectUploads(3);

  await shareAfterSession('Fourth.pdf');
  // The app ends while the prompt is still unanswered. The fourth file must be remembered over the
  // restart and be uploaded after signing in.
  page = await killAndRestart(page);
  await button(page, 'Sign in').click();
  await expectUploads(4);
  await page.reload();
  for (const name of ['Tax', 'First', 'Second', 'Third', 'Fourth']) {
    // On a slow device, the reload may interrupt the last file, which then opens again over the list.
    await expect(page.getByText(name, { exact: true })).toBeAttached({ timeout: 20_000 });
  }
});

test('a file opens again if the app ended while it was open, but only once if it had not loaded', async ({ page }) => {
  test.slow();
  await start(page);
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
  await share(page, await pdfFile('Ends the app.pdf'));
  for (const _time of ['first', 'second']) {
    // Killing the app while the progress bar is visible means that the file hadn't loaded. The
    // first restart opens the file again, which the second pass waits for. After the second one,
    // the test goes straight to signing in.
    await expect(page.getByRole('progressbar', { name: 'Loading' })).toBeVisible();
    page = await killAndRestart(page);
  }
  await signIn(page, maya);
  await expectHome(page, 'Maya Lindqvist');

  let document = new DocumentSteps(page);
  await document.open('Home Insurance Policy');
  await share(page, await pdfFile('Handed over.pdf'));
  await button(page, 'Confirm').click();
  // This file is also interrupted while loading, but just once, so the restarted app must open it
  // again and upload it.
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toBeVisible();
  page = await killAndRestart(page);
  document = new DocumentSteps(page);
  await expect(page.getByText(/Document has been uploaded to/)).toBeVisible({ timeout: 20_000 });
  await document.expectOpen();
  await document.leave();
  await expect(page.getByText('Handed over', { exact: true })).toBeVisible();
  // The file that had ended the app twice must not have been added to the account.
  await expect(page.getByText('Ends the app', { exact: true })).toBeHidden();
});

test("a guest's file keeps its changes however often the app ends, and is uploaded with them", async ({
  page,
  openBrowser,
}) => {
  test.slow();
  await start(page);
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
  await share(page, await pdfFile('Boat licence.pdf'));
  let document = new DocumentSteps(page);
  await document.expectOpen();
  await document.chooseToolbar('Draw');
  await document.draw('Rectangle', [60, 420], [160, 500]);
  await page.keyboard.press('Escape');
  // Remembers the annotations before the rectangle is moved, as the state that both the undo and
  // the restart must bring back.
  const drawn = await document.annotations();
  // The rectangle spans x 60 to 160 and y 420 to 500, so this point lies on its left edge. The
  // drag then moves it by 30 and 20 pixels.
  await page.mouse.click(60, 450);
  await document.drag([60, 450], [90, 470]);
  // Waits until the move has taken effect. Otherwise the undo could come too early, and the
  // comparison after it would prove nothing.
  await expect.poll(document.annotations).not.toEqual(drawn);
  await document.button('Undo').click();
  await expect.poll(document.annotations).toEqual(drawn);
  page = await killInBackgroundAndRestart(page);
  document = new DocumentSteps(page);
  await expect.poll(document.annotations, { timeout: 20_000 }).toEqual(drawn);
  await document.chooseToolbar('Annotate');
  await document.chooseTool('Text');
  // The text goes above the rectangle, whose upper edge is at y 420, so the click doesn't select
  // the rectangle.
  await page.mouse.click(120, 400);
  await page.keyboard.type('Renewed');
  await page.keyboard.press('Escape');
  await document.expectAnnotationCount(2);
  // Nothing is changed between these restarts, so the second one shows that restoring a file
  // doesn't use up or duplicate its annotations.
  for (const _time of ['first', 'second']) {
    page = await killAndRestart(page);
    document = new DocumentSteps(page);
    await document.expectAnnotationCount(2);
  }
  await document.button(/^Sign in/).click();
  await signIn(page, maya);
  await expect(page.getByText(/Document has been uploaded to/)).toBeVisible({ timeout: 20_000 });

  // Another browser has no local copy of the file, so whatever it shows must have come from the
  // server.
  document = new DocumentSteps(await openBrowser());
  await startAs(document.page, maya, 'Maya Lindqvist');
  await document.open('Boat licence');
  await expect.poll(async () => (await document.exportAnnotations()).length).toBe(2);
  // Reads the downloaded PDF with a second library, to see that the text is part of the file
  // itself.
  const [firstPage] = await readWithPdfjs(await document.download());
  expect(firstPage.texts).toContain('Renewed');
});

test('a file that was opened and changed without a network is uploaded with its changes', async ({ page }) => {
  test.slow();
  await startAs(page, maya, 'Maya Lindqvist');
  // Kept in a variable because page is replaced after each restart, while the routes are set and
  // later removed on the context.
  const context = page.context();
  // The app itself loads from the same server.
  await context.route(/\/(graphql|refresh|identity)/, (route) => route.abort('internetdisconnected'));
  page = await killAndRestart(page);
  await share(page, await pdfFile('Boarding pass.pdf'));
  // Each round expects the rectangles of the rounds before, adds one and ends the app. The first
  // is drawn at x 60 to 90, the second at 120 to 150.
  for (const count of [0, 1]) {
    const document = new DocumentSteps(page);
    await document.expectOpen();
    await document.expectAnnotationCount(count);
    await document.chooseToolbar('Draw');
    await document.draw('Rectangle', [60 + count * 60, 400], [90 + count * 60, 430]);
    // When the viewer responds, the app has received the change, too.
    await expect.poll(async () => (await document.exportAnnotations()).length).toBe(count + 1);
    page = await killAndRestart(page);
  }
  const document = new DocumentSteps(page);
  await document.expectAnnotationCount(2);
  await document.leave();
  await expect(page.getByText('The file is kept on this device')).toBeVisible();

  // The routes must be gone before the network change below, or the new attempt would be aborted
  // like the others.
  await context.unrouteAll();
  // The app tries again when the network changes.
  for (const isOffline of [true, false]) await context.setOffline(isOffline);
  await expect(page.getByText(/Document has been uploaded to/)).toBeVisible({ timeout: 20_000 });
  await document.expectOpen();
  await expect.poll(async () => (await document.exportAnnotations()).length).toBe(2);
});

test('a file that arrives over an unsaved one opens after the user has signed in to save that', async ({ page }) => {
  await start(page);
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
  await share(page, await pdfFile('First.pdf'));
  const document = new DocumentSteps(page);
  await document.expectOpen();
  await share(page, await pdfFile('Second.pdf'));
  await button(page, 'Confirm').click();
  // The second file may not replace the first while that is unsaved. Signing in saves the first,
  // and the second must be confirmed once more.
  await expect(page.getByText('Changes not saved')).toBeVisible();
  await page.getByRole('button', { name: 'Sign in', exact: true }).last().click();
  await signIn(page, maya);
  await button(page, 'Confirm').click();
  await document.expectOpen();
  await document.leave();
  for (const name of ['First', 'Second']) {
    await expect(page.getByText(name, { exact: true })).toBeVisible({ timeout: 20_000 });
  }
});

test('opening a form from a link loses no annotations and creates no Zurava', async ({ page, control }) => {
  test.slow();
  await start(page);
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
  await openLink(page, form.replace('&source=s3', ''));
  await share(page, await pdfFile('Boat licence.pdf'));
  const document = new DocumentSteps(page);
  await document.expectOpen();
  await document.chooseToolbar('Draw');
  await document.draw('Rectangle', [60, 400], [90, 430]);
  // The same link arrives again while an annotated file is unsaved, so the app has two things to
  // keep: the file and the request for the form.
  await openLink(page, form);
  await button(page, 'Confirm').click();
  await expect(page.getByText('Changes not saved')).toBeVisible();
  await page.getByRole('button', { name: 'Sign in', exact: true }).last().click();
  await signIn(page, maya);
  await expect(page.getByText(/Document has been uploaded to/)).toBeVisible({ timeout: 20_000 });
  await document.expectOpen();
  await document.expectAnnotationCount(1);
  const sent = async (name: string) => (await control.log()).filter((call) => call.name === name).length;
  // The unsaved file comes first. The form may not be created before the user confirms the link
  // again.
  expect(await sent('createPDFForm')).toBe(0);

  await button(page, 'Confirm').click();
  await expect.poll(() => sent('createPDFForm')).toBe(1);
  await document.expectOpen();
  await openLink(page, form);
  // Cancelling the link must not create another form, which the final count of 1 verifies.
  await page.getByRole('button', { name: 'Cancel' }).click();
  await document.leave();
  await expectHome(page, 'Maya Lindqvist');
  for (const name of ['Boat licence', 'Tax']) await expect(page.getByText(name, { exact: true }).first()).toBeVisible();
  expect([await sent('createPDFForm'), await sent('createOrganization')]).toEqual([1, 0]);
});
