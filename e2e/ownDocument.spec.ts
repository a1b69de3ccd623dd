import type { Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { DocumentSteps, shared, sharedId, startAtShared } from './documentSteps';
import { pdfFile } from './files';
import { expect, secondUser, test } from './fixtures';
import { button } from './homeSteps';
import { ingrid, maya } from './people';
import { startAs } from './signIn';

/** Opens the message that somebody requests access to the shared document. */
async function openRequest(page: Page) {
  await page.evaluate((documentId) => window.postMessage({ push: { actionType: '4', documentId } }), sharedId);
  await expect(button(page, 'Done')).toBeVisible({ timeout: 15_000 });
}

test('comments and redactions go to their own document while a request for another one is open', async ({
  page,
  browser,
  baseURL,
  control,
  service,
}) => {
  test.slow();
  const { buffer } = await pdfFile('', { pageCount: 400 });
  const diaryId = await (await signInAt(service, maya)).upload(new Blob([new Uint8Array(buffer)]), 'Diary.pdf');
  const sent = async (name: string) =>
    (await control.log()).filter((entry) => entry.name === name).map(({ input }) => input);

  await page.addInitScript(() => {
    // Test browsers can't grant this permission.
    Object.defineProperty(window, 'Notification', { value: { permission: 'granted' } });
  });
  const colleague = await secondUser(browser, String(baseURL));
  const theirs = await startAtShared(colleague, ingrid);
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
  await openRequest(page);
  await button(page, 'Done').click();
  await button(page, 'Comment').click();
  await expect.poll(() => sent('annotationChanged')).toMatchObject([{ roomId: diaryId }]);

  await diary.chooseToolbar('Redact');
  await diary.chooseTool('Redact text');
  await diary.drag([60, 400], [300, 400]);
  await diary.button('Apply').click();
  await button(page, 'Apply').click();
  await openRequest(page);
  await expect
    .poll(() => sent('/document/v2/sync-file-s3'), { timeout: 30_000 })
    .toMatchObject([{ documentId: diaryId }]);
  await button(page, 'Done').click();
  await expect(diary.frame.getByRole('status', { name: 'Page 1 of 400' })).toBeVisible();
  await theirs.expectMarkCount(3);
  await expect(button(colleague, 'Reload')).toBeHidden();
});
