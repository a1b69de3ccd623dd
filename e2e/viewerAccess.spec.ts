/*
 * Checks what the roles allow in the viewer, and what happens to an open document when its access
 * changes. `control.post('access', …)` sets a role, or removes the user if it has no `role`; the
 * page then offers a Reload button, which applies the change. Several tests first record
 * annotations, positions or log entries and compare them after the action. The last ones check
 * that marked areas and written text survive a reload, a killed viewer or a lost connection.
 */
import type { Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { type DocumentSteps, shared, sharedId, startAtShared } from './documentSteps';
import { expect, test } from './fixtures';
import { openTab } from './homeSteps';
import { daniel, maya, sofia, tomas } from './people';
import { readWithPdfjs } from './readWithPdfjs';

/** Left edge of the rectangle that Ingrid drew. */
const onHerFrame: [number, number] = [38, 240];

/**
 * Waits for the sample annotation, because the tests click on it or compare its position right
 * afterwards.
 */
async function openAs(page: Page, email: string, workspace?: string) {
  const document = await startAtShared(page, email, workspace);
  await document.open(shared);
  await expect(document.annotation('seed-frame')).toBeVisible();
  return document;
}

/**
 * Returns the position on the page, or null if the annotation isn't visible. Moving an annotation
 * therefore changes the result.
 */
const whereIs = (document: DocumentSteps, name: string) => document.annotation(name).boundingBox();

/**
 * The tests rely on this position: the left edge is at x = 80, so (80, 450) hits it later.
 */
async function drawSquare(document: DocumentSteps) {
  await document.chooseToolbar('Draw');
  await document.draw('Rectangle', [80, 420], [180, 500]);
}

test("users who can only view a document can't annotate, but can request access", async ({ page, control }) => {
  const document = await openAs(page, sofia, 'Castell Legal');
  const before = await document.annotations();
  await drawSquare(document);
  await expect(page.getByText('Only user with Comment permission can use this feature')).toBeVisible();
  await page.getByRole('button', { name: 'Request comment access' }).click();
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await expect(page.getByText('Request has been sent')).toBeVisible();
  expect(await document.annotations()).toEqual(before);
  // The annotation must be missing from the log as well as from the viewer, so the attempt wasn't
  // sent and then rejected.
  expect((await control.log()).filter(({ name }) => name === 'annotationChanged')).toEqual([]);
});

test('users who can comment can change only their own annotations', async ({ page }) => {
  const document = await openAs(page, daniel);
  const herFrame = await whereIs(document, 'seed-frame');
  // Selects the frame by its edge first, so that the drag would move it if the role allowed this.
  await page.mouse.click(...onHerFrame);
  await document.drag(onHerFrame, [70, 270]);
  await expect(document.frame.getByRole('menuitem', { name: 'Delete' })).toHaveCount(0);

  await drawSquare(document);
  await document.expectAnnotationCount(4);
  // The names of the sample annotations start with "seed", so the remaining one is the new square.
  const own = Object.keys(await document.annotations()).find((name) => !name.startsWith('seed')) ?? '';
  // Leaves the drawing tools. Otherwise the mouse would draw another rectangle instead of
  // selecting the square.
  await document.chooseToolbar('View');
  const ownSquare = await whereIs(document, own);
  await page.mouse.click(80, 450);
  await document.drag([80, 450], [110, 480]);
  // The user's own square does move, so the other frame stays in place because of the role and not
  // because dragging fails.
  await expect.poll(() => whereIs(document, own)).not.toEqual(ownSquare);
  expect(await whereIs(document, 'seed-frame')).toEqual(herFrame);
});

// Repeats the gesture from the test above for two roles that are allowed to move the frame.
for (const [role, email] of [
  ['a sharer', tomas],
  ['the owner', maya],
]) {
  test(`${role} can change the annotations of other users`, async ({ page }) => {
    const document = await openAs(page, email);
    const herFrame = await whereIs(document, 'seed-frame');
    await page.mouse.click(...onHerFrame);
    await document.drag(onHerFrame, [60, 270]);
    await expect.poll(() => whereIs(document, 'seed-frame')).not.toEqual(herFrame);
  });
}

test('a false announcement of an access change has no effect', async ({ page, service, control }) => {
  const document = await openAs(page, maya);
  const owner = await signInAt(service, maya);
  const sharer = await signInAt(service, tomas);
  const socket = await sharer.connect();
  const [before] = (await control.log()).slice(-1);
  // A different user claims that the owner's access has changed, although the service has changed
  // nothing.
  socket.emit('sharePermission', { type: 'UPDATE', documentId: sharedId, id: owner.id });
  // Waits until the page has responded by asking the service for the document. Without this, the
  // checks below could run before the announcement arrives.
  await expect.poll(async () => (await control.log(before.n)).map(({ name }) => name)).toContain('document');
  await sharer.close();
  // Drawing still works, so the viewer was neither locked nor replaced.
  await drawSquare(document);
  await document.expectAnnotationCount(4);
  await expect(page.getByText('Access has been updated')).toBeHidden();
});

test("a new role applies after a reload, and a removed user can't reload the document", { tag: '@plain' }, async ({
  page,
  control,
}) => {
  const document = await openAs(page, daniel);
  await document.chooseToolbar('Annotate');
  await document.chooseTool('Text');
  await page.mouse.click(100, 450);
  await page.keyboard.type('Who pays for it?');
  // The text is still being typed at this moment, as nothing has ended the input yet.
  await control.post('access', { email: daniel, documentId: sharedId, role: 'SPECTATOR' });
  await expect(page.getByText('Access has been updated')).toBeVisible();
  await page.getByRole('button', { name: 'Reload' }).click();
  await document.expectOpen();
  // `page.getByText` doesn't search inside frames, so the unfinished text has to be offered
  // outside the viewer.
  await expect(page.getByText('Who pays for it?')).toBeVisible();
  await page.getByRole('button', { name: 'Copy text' }).click();
  await drawSquare(document);
  await expect(page.getByText('Permission required')).toBeVisible();

  // Without a role, this removes the user's access, so the next reload is refused.
  await control.post('access', { email: daniel, documentId: sharedId });
  await page.getByRole('button', { name: 'Reload' }).click();
  await expect(page.getByText('You need permission to access this document')).toBeVisible();
});

test('a document opened after an access change starts with a new viewer', async ({ page, control }) => {
  const document = await startAtShared(page, tomas);
  // While it slides out, the old viewer overlaps with the next one.
  await page.goto('/?transitions=on');
  await openTab(page, 'Shared with me');
  await document.open(shared);
  // Uses a call that is logged once per opening to count how often the document was opened.
  const openings = async () => (await control.log()).filter(({ name }) => name === 'getMentionList').length;
  for (const [index, role] of ['EDITOR', 'SHARER'].entries()) {
    await control.post('access', { email: tomas, documentId: sharedId, role });
    await page.getByRole('button', { name: 'Reload' }).click();
    // The first opening counts as 1, so the reload at index 0 brings the number to 2 and the one
    // at index 1 to 3.
    await expect.poll(openings).toBe(index + 2);
    // The old viewer has to be gone, or the following steps could find two frames.
    await expect(page.locator('iframe[title="Document"]')).toHaveCount(1);
    await document.expectOpen();
  }
  // Leaves a toolbar other than the initial one open. If the next document reused this viewer, it
  // would start with "Redact" instead of "View".
  await document.chooseToolbar('Redact');
  await control.post('access', { email: tomas, documentId: sharedId });
  await page.getByRole('button', { name: 'Reload' }).click();
  await expect(page.getByText('You need permission to access this document')).toBeVisible();
  await page.goBack();
  await document.open('Exhibition Catalogue – Proofs');
  await expect(document.frame.locator('.toolbar-switcher')).toHaveText('View');
});

/** Marks the word "Summary". Returns the area. */
async function markForRedaction(document: DocumentSteps) {
  await document.chooseToolbar('Redact');
  await document.chooseTool('Redact text');
  await document.drag([42, 365], [92, 365]);
  // The locator is evaluated at each use, so the tests can keep using it after the viewer has been
  // reloaded.
  return document.frame.locator('.redaction-areas > div');
}

test('redaction areas are kept when the document reloads', async ({ page, control }) => {
  const document = await startAtShared(page, tomas);
  await document.open(shared);
  const area = await markForRedaction(document);
  const bounds = await area.boundingBox();
  for (const role of ['EDITOR', 'SHARER']) {
    await control.post('access', { email: tomas, documentId: sharedId, role });
    await page.getByRole('button', { name: 'Reload' }).click();
    // Makes sure that the reload has started. Otherwise `expectOpen` could pass for the old
    // viewer.
    await expect(page.getByRole('button', { name: 'Reload' })).toBeHidden();
    await document.expectOpen();
    // Polls because the areas are restored after the document opens. They have to return to
    // exactly the same position.
    await expect.poll(() => area.boundingBox()).toEqual(bounds);
  }
  // An enabled button shows that the restored areas can be applied and aren't just drawn.
  await expect(document.button('Apply')).toBeEnabled();
});

test('tells the user if the viewer was killed during a redaction, and keeps the marked areas', async ({ page }) => {
  const document = await startAtShared(page, tomas);
  await document.open(shared);
  const area = await markForRedaction(document);
  await expect(area).toBeVisible();
  // The first Apply is in the viewer and the second one confirms it in the surrounding page.
  // Waiting for the loading indicator ensures that the redaction is running when the function
  // returns.
  const apply = async () => {
    await document.button('Apply').click();
    await page.getByRole('button', { name: 'Apply', exact: true }).click();
    await expect(page.getByRole('progressbar', { name: 'Loading' })).toBeVisible();
  };
  const viewer = document.frame.locator('body');
  // The engine never responds.
  await viewer.evaluate(() => Object.assign(Worker.prototype, { postMessage() {} }));
  await apply();
  // The timeout lets `evaluate` return before the reload destroys the frame in which it runs. The
  // reload also discards the changed `Worker`, so the second attempt gets an engine that responds.
  await viewer.evaluate(() => void setTimeout(() => location.reload()));
  await expect(page.getByText('Can not apply redaction this time!')).toBeVisible();
  await page.getByRole('button', { name: /^ok$/i }).click();
  await document.expectOpen();
  await expect(area).toBeVisible();

  await apply();
  await expect(area).toBeHidden({ timeout: 20_000 });
  await document.expectOpen();
  const [{ texts }] = await readWithPdfjs(await document.download());
  // Reads the text of the file, so the word must really be removed and not only covered.
  expect(texts.join()).not.toContain('Summary');
});

test('users who are removed while offline can copy the text that they have written', { tag: '@plain' }, async ({
  page,
  control,
}) => {
  const document = await openAs(page, daniel);
  await document.chooseToolbar('Annotate');
  await document.chooseTool('Text');
  // Cuts the connection for up to a minute before anything is written, so the text can't reach the
  // service.
  await control.post('drop', { email: daniel, forMs: 60_000 });
  await page.mouse.click(100, 450);
  await page.keyboard.type('Who pays for it?');
  await page.keyboard.press('Escape');
  // The removal happens while the user is offline. Only then is the connection restored, so the
  // page learns of it with the text still unsaved.
  await control.post('access', { email: daniel, documentId: sharedId });
  await control.post('drop', { email: daniel, forMs: 0 });
  await page.getByRole('button', { name: 'Reload' }).click();
  await expect(page.getByText('You need permission to access this document')).toBeVisible();
  await page.getByRole('button', { name: 'Copy text' }).click();
});
