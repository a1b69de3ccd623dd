/*
 * Checks how pictures and signatures placed in a document reach storage, other users and later
 * sessions. The tests drive one or two browsers through DocumentSteps and count the image elements
 * in the viewer frame, mostly against a count taken at the start, so that pictures already in the
 * shared document do not matter. Uploads are disturbed in two places: page.route catches the
 * signed storage requests in the browser, while control.post('next') makes the request for the
 * signed URL fail or wait. Either has to be set up before placePicture, because choosing the file
 * already leads to the upload.
 */
import type { Page, Request } from '@playwright/test';
import { DocumentSteps, openTogether, shared } from './documentSteps';
import { expect, test } from './fixtures';
import { killInBackgroundAndRestart } from './homeSteps';
import { maya, tomas } from './people';
import { expectHome, signIn, signOut, startAs } from './signIn';

// Creates a PNG with a red square of 40 by 40 pixels.
const redSquare = (page: Page) =>
  page.evaluate(async () => {
    // The callback runs in the browser, where OffscreenCanvas exists, and cannot use variables of
    // the test.
    const canvas = new OffscreenCanvas(40, 40);
    const context = canvas.getContext('2d');
    if (context) context.fillStyle = 'red';
    context?.fillRect(0, 0, 40, 40);
    // convertToBlob without options gives a PNG, which matches the MIME type in placePicture. A
    // plain array of numbers passes from the page to the test, where it becomes a Buffer again.
    return [...new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())];
  });

/**
 * The position is in pixels of the browser window, not of the PDF page. The caller must have
 * chosen the Annotate toolbar. The function returns when the file has been handed over and does
 * not wait for the upload or the picture, so tests can act while the upload is still running.
 */
async function placePicture(document: DocumentSteps, [x, y]: [number, number]) {
  const buffer = Buffer.from(await redSquare(document.page));
  await document.chooseTool('Image');
  await document.page.mouse.click(x, y);
  // Start listening before the click that opens the chooser, or the event could be missed.
  // Awaiting it here would block, because the click comes later.
  const chooser = document.page.waitForEvent('filechooser');
  await document.frame.getByRole('button', { name: 'Photo library' }).click();
  await (await chooser).setFiles({ name: 'red.png', mimeType: 'image/png', buffer });
}

/**
 * The locator is evaluated again at each use. count() reads the number once without waiting, while
 * toHaveCount retries until the number is reached.
 */
const pictures = (document: DocumentSteps) => document.frame.locator('[data-annotation] image');

test('other users get an image only after its upload', { tag: '@plain' }, async ({ page, openBrowser, control }) => {
  const colleague = await openBrowser();
  const [mine, theirs] = await openTogether(page, colleague);
  const before = await pictures(theirs).count();

  await mine.chooseToolbar('Annotate');
  await placePicture(mine, [150, 480]);
  await expect(pictures(theirs)).toHaveCount(before + 1);
  // The colleague already shows the picture, so its change must be in the log by now. Exactly one
  // entry means that no earlier change announced a picture that was not yet uploaded.
  const changes = (await control.log()).filter(({ name }) => name === 'annotationChanged');
  expect(changes).toHaveLength(1);
  // The change may refer to the picture but must not carry its bytes as a data URL.
  expect(JSON.stringify(changes[0].input)).not.toContain('base64');

  // Until now the colleague got the picture as a live update. Opening the document again checks
  // that it is also part of the stored state.
  await theirs.leave();
  await theirs.open(shared);
  await expect(pictures(theirs)).toHaveCount(before + 1);
});

test('a failed image upload can be repeated or cancelled', async ({ page, control }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open(shared);
  const before = await pictures(document).count();
  await document.chooseToolbar('Annotate');

  // Two failures cover the first attempt and the first retry. The second retry is the third
  // request and gets through.
  await control.post('next', { name: 'getPresignedUrlForDocumentImage', code: 'internal_server_error', times: 2 });
  await placePicture(document, [150, 480]);
  await expect(page.getByText('Image upload failed')).toBeVisible();
  await page.getByRole('button', { name: 'Retry' }).click();
  // Wait until the message has gone before expecting it again. Otherwise the message of the first
  // failure would satisfy the next line before the retry has failed.
  await expect(page.getByText('Image upload failed')).toBeHidden();
  await expect(page.getByText('Image upload failed')).toBeVisible();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(pictures(document)).toHaveCount(before + 1);

  await control.post('next', { name: 'getPresignedUrlForDocumentImage', code: 'internal_server_error' });
  await placePicture(document, [250, 560]);
  await page.getByRole('button', { name: 'Cancel' }).click();
  // Only the picture from the retries may remain. With 2 pictures at the start, the count is 3
  // after the second retry and still 3 after cancelling.
  await expect(pictures(document)).toHaveCount(before + 1);
});

test('an image upload survives an expired URL and closing the document', async ({ page, openBrowser }) => {
  const colleague = await openBrowser();
  const [mine, theirs] = await openTogether(page, colleague);
  const before = await pictures(theirs).count();
  await mine.chooseToolbar('Annotate');

  let tries = 0;
  // The promise hands its resolve function to letGo, so the test can open the gate from outside.
  // The executor runs at once, so the empty function is replaced before anyone calls it.
  let letGo = () => {};
  const hasLeft = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  await page.route('**/storage/signed/**', async (route) => {
    // Downloads use the same signed paths and must pass, or the documents and pictures themselves
    // could not load.
    if (route.request().method() !== 'PUT') return route.continue();
    tries += 1;
    // The first upload gets 403, as with an expired URL. The second waits until the document has
    // been left, and then goes on to the real storage.
    if (tries === 1) return route.fulfill({ status: 403 });
    await hasLeft;
    return route.continue();
  });
  await placePicture(mine, [150, 480]);
  await page.getByRole('button', { name: 'Retry' }).click();
  // Leave only when the second upload has reached the gate. Leaving earlier would not test an
  // upload that is under way.
  await expect.poll(() => tries).toBe(2);
  await mine.leave();
  await expect(page.getByText('Home Insurance Policy')).toBeVisible();
  // The upload may finish only now, when the sender is back in the list. The colleague can get the
  // picture only if the app completes the work without the open document.
  letGo();
  await expect(pictures(theirs)).toHaveCount(before + 1);
});

test('an image appears in the reopened document when its upload finishes', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open(shared);
  const before = await pictures(document).count();
  await document.chooseToolbar('Annotate');
  let letGo = () => {};
  const isBack = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  await page.route('**/storage/signed/**', async (route) => {
    if (route.request().method() === 'PUT') await isBack;
    return route.continue();
  });
  // Listen before placing the picture, since the upload could start before placePicture returns.
  const upload = page.waitForRequest((request) => request.method() === 'PUT');
  await placePicture(document, [150, 480]);
  await upload;
  await document.leave();
  await document.open(shared);
  // This annotation is part of the shared document, so its appearance shows that the annotations
  // have been loaded. Only then does the count on the next line say anything about the unfinished
  // picture.
  await expect(document.annotation('seed-frame')).toBeVisible();
  await expect(pictures(document)).toHaveCount(before);
  // The document is open again, so the picture has to be added to a viewer that was opened after
  // the upload began.
  letGo();
  await expect(pictures(document)).toHaveCount(before + 1);
});

test('an image that is uploading can be undone and redone, and survives a restart', async ({ page, openBrowser }) => {
  const [mine, theirs] = await openTogether(page, await openBrowser());
  const before = await pictures(theirs).count();
  await mine.chooseToolbar('Draw');
  await mine.draw('Rectangle', [80, 420], [180, 500]);
  // The rectangle is the fourth annotation, so the shared document starts with three. Waiting for
  // it at the colleague's side makes sure that a later change from 4 could only come from the
  // picture.
  await theirs.expectAnnotationCount(4);

  const isUpload = (request: Request) => request.method() === 'PUT';
  // A handler that neither continues nor answers leaves the request pending. Uploads therefore
  // hang without an error, while other requests pass.
  await page.route('**/storage/signed/**', (route) => (isUpload(route.request()) ? undefined : route.continue()));
  await mine.chooseToolbar('Annotate');
  const uploads = page.waitForRequest(isUpload);
  await placePicture(mine, [250, 560]);
  await uploads;
  await mine.expectAnnotationCount(5);
  await mine.button('Undo').click();
  await mine.expectAnnotationCount(4);
  await mine.button('Redo').click();
  await mine.expectAnnotationCount(5);
  // The picture, its undo and its redo are local as long as the upload is pending. The colleague
  // keeps the three original annotations and the rectangle.
  await theirs.expectAnnotationCount(4);

  // Remove the block before the restart, or the repeated upload would hang as well. The colleague
  // then sees the picture only if the app has kept it across the restart.
  await page.unroute('**/storage/signed/**');
  await killInBackgroundAndRestart(page);
  await expect(pictures(theirs)).toHaveCount(before + 1);
});

for (const platform of ['android', 'ios']) {
  test(`an image that is uploading when its user signs out is sent only when they return: ${platform}`, async ({
    page,
    control,
  }) => {
    await page.goto(`/?platform=${platform}`);
    await startAs(page, maya, 'Maya Lindqvist');
    const document = new DocumentSteps(page);
    await document.open(shared);
    const before = await pictures(document).count();
    await document.chooseToolbar('Annotate');
    // The answer to the URL request is held back until 'release', so the picture is still waiting
    // when its user signs out.
    await control.post('next', { name: 'getPresignedUrlForDocumentImage', isHeld: true });
    await placePicture(document, [150, 480]);
    await document.leave();
    await signOut(page);
    await signIn(page, tomas);
    await expectHome(page, 'Harbor & Pine');
    // The late answer arrives while another user is signed in. It must not lead to a change under
    // that user's name.
    await control.post('release');
    await signOut(page);
    await signIn(page, maya);
    await expectHome(page, 'Maya Lindqvist');
    await document.open(shared);
    await expect(pictures(document)).toHaveCount(before + 1);
    // flatMap filters and maps in one step: other log entries become an empty array and vanish.
    // The sets ignore how many changes were sent, but they differ if nobody or anyone besides maya
    // sent one.
    const senders = (await control.log()).flatMap(({ name, user }) => (name === 'annotationChanged' ? user : []));
    expect(new Set(senders)).toEqual(new Set([maya]));
  });
}

/**
 * With saved signatures the tool first shows a list, so the pad needs one more click unless
 * isFirst is true. Afterwards the new signature is ready, and the caller places it with a click on
 * the page.
 */
async function signAnew(document: DocumentSteps, isFirst: boolean) {
  await document.chooseTool('Signature');
  if (!isFirst) await document.button('New signature').click();
  const pad = document.frame.getByLabel('Sign here');
  await expect(pad).toBeVisible();
  const box = (await pad.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  // The stroke starts at a third of the width and half of the height. On a pad of 300 by 180
  // pixels at the origin it runs from (100, 90) through (140, 70) to (180, 110).
  const [x, y] = [box.x + box.width / 3, box.y + box.height / 2];
  await document.drag([x, y], [x + 40, y - 20], [x + 80, y + 20]);
  await document.button('Save').click();
  await expect(pad).toBeHidden();
}

test('users have their signatures in all documents and on all devices', async ({ page, openBrowser }) => {
  // Triples the time limit, as the test uses two browsers and draws three signatures.
  test.slow();
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open(shared);
  const before = await pictures(document).count();
  await document.chooseToolbar('Fill and Sign');
  await signAnew(document, true);
  await page.mouse.click(150, 480);
  await expect(pictures(document)).toHaveCount(before + 1);

  const otherDevice = await openBrowser();
  await startAs(otherDevice, maya, 'Maya Lindqvist');
  const elsewhere = new DocumentSteps(otherDevice);
  await elsewhere.open('Lisbon Itinerary');
  await elsewhere.chooseToolbar('Fill and Sign');
  await elsewhere.chooseTool('Signature');
  await elsewhere.button('Signature 1').click();
  await expect(elsewhere.frame.getByText('Tap where you want to sign')).toBeVisible();
  await otherDevice.mouse.click(150, 480);
  // The count is absolute here, so this document must start without pictures.
  await expect(pictures(elsewhere)).toHaveCount(1);

  for (let count = 2; count <= 3; count++) {
    await elsewhere.button('Signature').click();
    await signAnew(elsewhere, false);
    // Each signature gets its own place: the first is at a height of 480, the next ones at 540 and
    // 570. A click on an existing signature could select it instead.
    await otherDevice.mouse.click(150, 480 + count * 30);
    await expect(pictures(elsewhere)).toHaveCount(count);
  }

  await elsewhere.button('Signature').click();
  await elsewhere.chooseTool('Signature');
  // The list is numbered anew after each deletion, so deleting number 1 twice removes two of the
  // three signatures. The remaining one is then number 1 itself.
  for (let count = 2; count > 0; count--) await elsewhere.button('Delete signature 1').click();
  await elsewhere.button('Signature 1').click();
  await elsewhere.leave();
  await elsewhere.open('Book Club Notes');
  await elsewhere.chooseToolbar('Fill and Sign');
  await elsewhere.chooseTool('Signature');
  const left = elsewhere.frame.locator('.signature-row img');
  // A different document offers the single remaining signature, so the deletions belong to the
  // user and not to the document where they were made.
  await expect(left).toHaveCount(1);
});

test('a signature that is drawn after rotating the phone is saved completely', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open('Lisbon Itinerary');
  await document.chooseToolbar('Fill and Sign');
  await document.chooseTool('Signature');
  const pad = document.frame.getByLabel('Sign here');
  // Measured before the rotation, as the reference for the wider pad below.
  const upright = await pad.boundingBox();
  // The smallest phones.
  await page.setViewportSize({ width: 568, height: 320 });
  await expect(document.button('Close')).toBeInViewport({ ratio: 1 });
  await page.setViewportSize({ width: 812, height: 375 });
  // The new layout takes a moment, so the width is polled. If the upright pad was 350 pixels wide,
  // it must grow beyond 525.
  await expect.poll(async () => (await pad.boundingBox())?.width).toBeGreaterThan(1.5 * (upright?.width ?? 0));
  // The panel slides to its new position. A trial click waits until it has stopped.
  await pad.click({ trial: true });
  const { x = 0, y = 0, width = 0, height = 0 } = (await pad.boundingBox()) ?? {};
  // A flat line from one end to the other. If one end was missing, the picture would be less wide.
  await document.drag([x + 10, y + height * 0.2], [x + width - 10, y + height * 0.2 + 20]);
  await document.button('Save').click();
  await expect(pad).toBeHidden();
  await page.mouse.click(400, 200);
  const picture = await pictures(document).boundingBox();
  // On a pad 800 pixels wide the line covers 780 by 20 pixels, and the ratio must exceed 0.75 *
  // 800 / 23, about 26. Without a picture the fallbacks give 0 / 1, which fails.
  expect((picture?.width ?? 0) / (picture?.height ?? 1)).toBeGreaterThan((0.75 * width) / 23);
});

for (const platform of ['android', 'ios']) {
  test(`an image embedded in an old document is moved to storage once: ${platform}`, async ({ page, control }) => {
    await page.goto(`/?platform=${platform}`);
    await startAs(page, maya, 'Maya Lindqvist');
    const document = new DocumentSteps(page);
    // Reads the log anew at each call, so that polling can notice a change that arrives later.
    const changes = async () => (await control.log()).filter(({ name }) => name === 'annotationChanged');
    await document.open('Exhibition Catalogue – Proofs');
    await expect(pictures(document)).toHaveCount(1);
    // The embedded picture is visible before it has been moved, so the change has to be awaited
    // separately.
    await expect.poll(async () => (await changes()).length).toBe(1);
    expect(JSON.stringify((await changes())[0].input)).toMatch(/proof-stamp.*remoteId/);
    expect(JSON.stringify((await changes())[0].input)).not.toContain('base64');
    await document.leave();
    await document.open('Exhibition Catalogue – Proofs');
    await expect(pictures(document)).toHaveCount(1);
    // The second opening must find the moved picture and send nothing. The log is read after the
    // picture is visible, and still holds only the first change.
    expect(await changes()).toHaveLength(1);
  });
}
