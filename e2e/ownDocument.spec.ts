/*
 * Checks that work on one document stays with it when a push message opens the request list of
 * another on top. The tests upload a second document through the API, start an action in one,
 * switch by push message and finish the action. They then compare the document ids in the
 * service's log, since the screen alone wouldn't show a change sent to the wrong document.
 */
import type { Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { DocumentSteps, shared, sharedId, startAtShared } from './documentSteps';
import { pdfFile } from './files';
import { expect, test } from './fixtures';
import { button, chooseFor, copyLink, openTab } from './homeSteps';
import { clara, ingrid, maya } from './people';
import { startAs } from './signIn';

/** Test browsers can't grant the permission for push messages. */
const allowPush = (page: Page) =>
  page.addInitScript(() => Object.defineProperty(window, 'Notification', { value: { permission: 'granted' } }));

/** Opens the message that somebody requests access to a document. */
async function openRequest(page: Page, documentId = sharedId) {
  // The function runs in the browser and can't see variables of the test, so the id is passed as
  // an argument.
  await page.evaluate((id) => window.postMessage({ push: { actionType: '4', documentId: id } }), documentId);
  await expect(page.getByRole('tab', { name: 'Request list', selected: true })).toBeVisible({ timeout: 15_000 });
}

test("comments and redactions reach their own document while another one's requests are open", async ({
  page,
  openBrowser,
  control,
  service,
}) => {
  test.slow();
  // The unusual page count lets the status "Page 1 of 400" identify this document at the end.
  const { buffer } = await pdfFile('', { pageCount: 400 });
  const diaryId = await (await signInAt(service, maya)).upload(new Blob([new Uint8Array(buffer)]), 'Diary.pdf');
  // Reads the log anew on each call, so it can be polled until a request arrives.
  const sent = async (name: string) =>
    (await control.log()).filter((entry) => entry.name === name).map(({ input }) => input);

  await allowPush(page);
  const colleague = await openBrowser();
  const theirs = await startAtShared(colleague, ingrid);
  // The colleague keeps the shared document open, so a change sent there by mistake would show up
  // on their screen.
  await theirs.open(shared);
  await startAs(page, maya, 'Maya Lindqvist');
  const diary = new DocumentSteps(page);
  await diary.open('Diary');
  await diary.chooseToolbar('Annotate');
  await diary.chooseTool('Comment');
  await page.mouse.click(180, 560);
  const editor = page.locator('iframe[title^="Comment or add others"]').contentFrame();
  await expect(editor.getByRole('textbox')).toBeFocused();
  await page.keyboard.type('Dear diary');
  // The comment is typed but not yet sent when the other document's requests open.
  await openRequest(page);
  await button(page, 'Done').click();
  await button(page, 'Comment').click();
  // `toMatchObject` also compares the length of a list, so exactly one change may have been sent,
  // and to the diary's room.
  await expect.poll(() => sent('annotationChanged')).toMatchObject([{ roomId: diaryId }]);

  await diary.chooseToolbar('Redact');
  await diary.chooseTool('Redact text');
  await diary.drag([60, 400], [300, 400]);
  await diary.button('Apply').click();
  await button(page, 'Apply').click();
  // Opens right after "Apply", without waiting for the redaction to be saved. The upload must
  // still carry the diary's id.
  await openRequest(page);
  await expect
    .poll(() => sent('/document/v2/sync-file-s3'), { timeout: 30_000 })
    .toMatchObject([{ documentId: diaryId }]);
  await button(page, 'Done').click();
  await expect(diary.frame.getByRole('status', { name: 'Page 1 of 400' })).toBeVisible();
  // The shared document must keep its 3 annotations and ask nobody to reload.
  await theirs.expectAnnotationCount(3);
  await expect(button(colleague, 'Reload')).toBeHidden();
});

test('invitations are for the document whose share screen they were sent from', async ({ page, control, service }) => {
  const { buffer } = await pdfFile('');
  const diaryId = await (await signInAt(service, clara)).upload(new Blob([new Uint8Array(buffer)]), 'Diary.pdf');
  const invite = async () => {
    await page.getByRole('textbox', { name: 'Enter email address' }).click();
    await button(page, /^Daniel Okafor/).click();
    await button(page, 'Save').click();
  };
  // Must come before `startAs`, because an init script affects only later navigations.
  await allowPush(page);
  await startAs(page, clara, 'Harbor & Pine');
  await openTab(page, 'Harbor & Pine');
  // The last path segment of the link is the document id, so a link ending in `/a/b` gives `b`.
  const documentId = (await copyLink(page, 'Boathouse Café – Concept')).split('/').at(-1);
  await chooseFor(page, 'Boathouse Café – Concept', 'Share');
  await button(page, 'Enter email address').click();

  // The diary's request list opens on top of the other document's share screen, so two share
  // screens now exist for different documents.
  await openRequest(page, diaryId);
  await button(page, 'Enter email address').click();
  await invite();
  await expect(page.getByText('Shared with 1 recipient')).toBeVisible();
  // The first invitation must be finished before going back, so that it is logged ahead of the
  // second.
  await expect(page.getByRole('progressbar')).toHaveCount(0);
  await page.goBack();
  await chooseFor(page, 'Boathouse Café – Concept', 'Share');
  await button(page, 'Enter email address').click();
  await invite();
  await button(page, 'Share').click();
  await expect(page.getByRole('tab', { name: 'Member list' })).toBeVisible();
  const invitations = (await control.log()).filter(({ name }) => name === 'shareDocument');
  // Expects one invitation for each document in the order sent, the diary first. The log stores
  // the request's variables, which contain an `input` of their own, hence the nesting.
  expect(invitations).toMatchObject([diaryId, documentId].map((id) => ({ input: { input: { documentId: id } } })));
});
