/*
 * Follows a request for access from the user who lacks a permission to the owner who decides on
 * it. Each test starts as sofia on the tab with the documents that others share. The owner, maya,
 * either answers in a second browser or appears just as the user of a mail in the log of the
 * service. The last group takes the access away first, then tries the ways out of the page that
 * results.
 */
import { DocumentSteps, shared } from './documentSteps';
import { expect, test } from './fixtures';
import { button, chooseFor, copyLink, openLink } from './homeSteps';
import { maya, sofia } from './people';
import { signIn, startAs } from './signIn';

test.beforeEach(async ({ page }) => {
  await startAs(page, sofia, 'Castell Legal');
  await page.getByRole('tab', { name: 'Shared with me' }).click();
});

test('users who can only view a document request the permission to share it', async ({ page, control }) => {
  await chooseFor(page, shared, 'Share');
  await page.getByRole('button', { name: 'Request share access' }).click();
  await expect(page.getByRole('dialog', { name: 'Ask owner to be a sharer' })).toBeVisible();
  await page.getByLabel('Add message').fill('For the fair');
  // Makes the first Send fail. Ok closes the error message, and the second Send must get through
  // with the text that was entered before, which the log entry confirms at the end.
  await control.post('next', { name: 'requestAccessDocument', code: 'no_permission' });
  await button(page, 'Send').click();
  await button(page, 'Ok').click();
  await button(page, 'Send').click();
  await expect(page.getByText('Request has been sent')).toBeVisible();
  await expect(page.getByRole('dialog')).toBeHidden();
  const request = (await control.log()).find((entry) => entry.kind === 'mail' && entry.user === maya);
  expect(request?.input).toMatchObject({ role: 'SHARER', message: 'For the fair' });
});

test('the page of a request follows the decision of the owner', { tag: '@plain' }, async ({ page, openBrowser }) => {
  const owner = await openBrowser();
  await startAs(owner, maya, 'Maya Lindqvist');
  await openLink(page, await copyLink(owner, 'Book Club Notes'));
  await chooseFor(owner, 'Book Club Notes', 'Share');
  await owner.getByRole('tab', { name: 'Request list' }).click();
  const decide = async (decision: string) => {
    // This runs once for each decision, so the button must be offered again after the rejection.
    await button(page, 'Request access').click();
    await expect(page.getByText('Request sent!')).toBeVisible();
    await button(owner, decision).click();
  };
  await decide('Reject');
  await expect(page.getByText('Your request was rejected')).toBeVisible();
  await decide('Accept');
  await new DocumentSteps(page).expectOpen();
});

test.describe('a document that is no longer shared', () => {
  test.beforeEach(async ({ page, control }) => {
    // The last part of the link is the ID that the service needs to take the access away.
    const documentId = (await copyLink(page, shared)).split('/').at(-1);
    // While offline, the list still contains the document.
    await control.post('drop', { email: sofia, forMs: 15_000 });
    await control.post('access', { email: sofia, documentId });
    await page.getByText(shared, { exact: true }).click();
    await expect(page.getByText('You need permission to access this document')).toBeVisible();
  });

  test('can be requested', async ({ page, control }) => {
    await page.getByRole('button', { name: 'Request access' }).click();
    await expect(page.getByText('Request sent!')).toBeVisible();
    expect((await control.log()).some((entry) => entry.kind === 'mail' && entry.user === maya)).toBe(true);
    await page.getByRole('button', { name: 'Maybe later' }).click();
    await expect(page.getByRole('tab', { name: 'Shared with me' })).toBeVisible();
  });

  test('opens after switching to an account with access', async ({ page }) => {
    // Waiting starts before the click, because the popup could otherwise open before anyone
    // listens for it.
    const opened = page.waitForEvent('popup');
    await page.getByRole('button', { name: 'Use another account' }).click();
    await opened;
    await signIn(page, maya);
    await new DocumentSteps(page).expectOpen();
  });
});
