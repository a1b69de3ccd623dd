/*
 * Tests the account screen and the feedback form from the user's side, mostly by letting the
 * server reject an action once and then repeating it. A failure is queued through `control` just
 * before the action that should meet it, and the repeat is expected to succeed without the input
 * being typed again. Further browsers show whether a change reaches other people or other devices
 * of the same user. The file samples at the top are shared by the picture and feedback tests.
 */
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { DocumentSteps, shared } from './documentSteps';
import { expect, test } from './fixtures';
import { openLink, openTab } from './homeSteps';
import { daniel, maya } from './people';
import { expectHome, startAndSignIn } from './signIn';

const picture = 'src/assets/images/image/good.png';
const gif = { name: 'me.gif', mimeType: 'image/gif', buffer: Buffer.from('GIF89a') };
/**
 * GIF bytes under a PNG name and type. The picture test expects a rejection, so neither the name
 * nor the declared type may be enough to accept a file.
 */
const gifCalledPng = { ...gif, name: 'me.png', mimeType: 'image/png' };
/**
 * The opposite case: real PNG bytes without an extension or type, which the picture test expects
 * to be accepted.
 */
const nameless = { name: 'me', mimeType: '', buffer: readFileSync(picture) };

/**
 * The name is the label of the button that leads to the account, so it has to be the one the user
 * has at that moment.
 */
async function openAccount(page: Page, name: string) {
  await page.getByRole('tab', { name: 'Settings' }).click();
  await page.getByRole('button', { name }).click();
  await expect(page.getByRole('heading', { name: 'Account' })).toBeVisible();
}

async function choose(page: Page, press: () => Promise<void>, file: Parameters<Page['setInputFiles']>[1]) {
  // Starts to listen before the press, since the event could otherwise pass unseen. It isn't
  // awaited here, because the chooser appears only after the press.
  const asked = page.waitForEvent('filechooser');
  await press();
  await (await asked).setFiles(file);
}

test('users change their name and picture, and a rejected change has no effect', async ({
  page,
  openBrowser,
  control,
}) => {
  test.slow();
  await startAndSignIn(page, maya, 'Maya Lindqvist');
  await openAccount(page, 'Maya Lindqvist');
  // Collects the addresses in a set, so the same picture shown several times, or in another order,
  // makes no difference to the comparison.
  const avatars = async (from: Page) =>
    new Set(
      await from.locator('img[src*=getAvatar]').evaluateAll((all) => all.map((each) => (each as HTMLImageElement).src)),
    );
  const earlier = await avatars(page);
  const choosePicture = async (file: Parameters<Page['setInputFiles']>[1]) => {
    await page.getByRole('button', { name: 'Change picture' }).click();
    await choose(page, () => page.getByRole('button', { name: 'Upload another photo' }).click(), file);
  };
  await choosePicture(gifCalledPng);
  await expect(page.getByText('Invalid image format selected!')).toBeVisible();
  await page.getByRole('button', { name: 'Ok', exact: true }).click();
  // Applies to one request: the upload right after it fails, while the nameless picture further
  // down goes through.
  await control.post('next', { name: '/user/upload-avatar-mobile', code: 'internal_error', statusCode: 400 });
  await choosePicture(picture);
  await page.getByRole('button', { name: 'Ok', exact: true }).click();
  expect(await avatars(page)).toEqual(earlier);
  await choosePicture(nameless);
  await expect(page.getByText('Update successfully')).toBeVisible();
  // Polls, because the images on the page may change a little later than the message appears.
  await expect.poll(() => avatars(page)).not.toEqual(earlier);

  const rename = async (name: string) => {
    await page.getByRole('button', { name: /^Name/ }).click();
    await page.getByLabel('Name', { exact: true }).fill(name);
  };
  // One character more than the limit of 32.
  await rename('x'.repeat(33));
  await expect(page.getByText('This field must have no more than 32 characters')).toBeVisible();
  // Outer and repeated spaces are typed on purpose; the later checks look for the name with single
  // spaces.
  await page.getByLabel('Name', { exact: true }).fill('  Maya   Berg ');
  await control.post('next', { name: '/user/change-name-mobile', code: 'internal_error', statusCode: 400 });
  const save = page.getByRole('button', { name: 'Save' });
  await save.click();
  await page.getByRole('button', { name: 'Ok', exact: true }).click();
  // Saves again without filling in the field, so the name must have survived the rejected attempt.
  await save.click();
  await expect(page.getByText('Change name successfully')).toBeVisible();
  // After a reload the name can't come from what the page held in memory.
  await page.reload();
  await expectHome(page, 'Maya Berg');

  const colleague = await openBrowser();
  await startAndSignIn(colleague, daniel, 'Harbor & Pine');
  await colleague.getByRole('tab', { name: 'Shared with me' }).click();
  await expect(colleague.getByText(/Maya Berg/).first()).toBeVisible();
});

test('deactivating an account signs the user out on all devices', async ({ page, openBrowser, control }) => {
  test.slow();
  const other = await openBrowser();
  await Promise.all([startAndSignIn(page, daniel, 'Harbor & Pine'), startAndSignIn(other, daniel, 'Harbor & Pine')]);
  // Puts a document and then the notifications on the second device, so that the sign-out has
  // several open screens to clear there.
  await openTab(other, 'Shared with me');
  await new DocumentSteps(other).open(shared);
  await openLink(other, 'https://app.tavix.example/notifications/general');
  await expect(other.getByRole('tab', { name: /Requests/ })).toBeVisible();
  await openAccount(page, 'Daniel Okafor');
  // The locator is resolved when it is used, so it can be made before the frame exists and serves
  // both the password page and the deactivation page.
  const profile = page.locator('iframe[title="Profile settings"]').contentFrame();

  // Runs twice: the first attempt meets the queued error, the second one opens the page.
  const openPage = async () => {
    await page.getByRole('button', { name: /^Password/ }).click();
    await page.getByRole('button', { name: 'Proceed' }).click();
  };
  await control.post('next', { name: '/auth/create-temporary-access-url', code: 'internal_error' });
  await openPage();
  await expect(page.getByText('Something went wrong. Please try again!')).toBeVisible();
  await openPage();
  await profile.getByLabel('Current password').fill('wrong');
  await profile.getByLabel('New password').fill('another');
  await profile.getByRole('button', { name: 'Change password' }).click();
  await expect(profile.getByText('Current password is incorrect.')).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Account' })).toBeVisible();

  await page.getByRole('button', { name: 'Delete account' }).click();
  await page.getByRole('button', { name: 'Delete my account' }).click();
  await page.getByRole('button', { name: 'Proceed' }).click();
  await profile.getByLabel('Password', { exact: true }).fill('tavix');
  await profile.getByRole('button', { name: 'Deactivate account' }).click();
  for (const device of [page, other]) await expect(device.getByText('Account deactivated')).toBeVisible();
  await expect(other.locator('iframe[title="Document"]')).toHaveCount(0);
  // The message is confirmed on one device, while the other is reloaded with it still open. Both
  // have to end at the sign-in screen.
  await page.getByRole('button', { name: 'Ok', exact: true }).click();
  await other.reload();
  for (const device of [page, other]) {
    await expect(device.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
    // A text that isn't there counts as hidden at once, so this check means something only after
    // the sign-in button has appeared.
    await expect(device.getByText('Still with us?')).toBeHidden();
  }
});

test('feedback is sent with its pictures, and stays in the form if the server rejects it', async ({
  page,
  control,
}) => {
  await startAndSignIn(page, maya, 'Maya Lindqvist');
  await page.getByRole('tab', { name: 'Settings' }).click();
  await page.getByText('Share feedback').click();
  await page.getByRole('radio', { name: 'Good' }).click();
  await page.getByPlaceholder('Type your feedback here').fill('Lovely');
  const attach = (file: Parameters<Page['setInputFiles']>[1]) =>
    choose(page, () => page.getByText('Choose files').click(), file);
  // One byte over 5,000,000, with an extension in capitals.
  await attach({ name: 'large.JPG', mimeType: 'image/jpeg', buffer: Buffer.alloc(5_000_001) });
  await attach(gif);
  await attach(picture);
  // Removing the large file must clear its own message and leave the one about the GIF, which is
  // still in the form.
  await page.getByRole('button', { name: 'Remove large.JPG' }).click();
  await expect(page.getByText('Image size must be less than 5 MB.')).toBeHidden();
  await expect(page.getByText(/^File type must be/)).toBeVisible();

  const send = page.getByRole('button', { name: 'Send feedback' });
  await control.post('next', { name: 'saveHubspotProperties', code: 'internal_error', statusCode: 400 });
  await send.click();
  // Exact matching respects case: "Ok" closes the error here, while "OK" below closes the dialog
  // after a successful send.
  await page.getByRole('button', { name: 'Ok', exact: true }).click();
  await expect(page.getByPlaceholder('Type your feedback here')).toHaveValue('Lovely');
  await send.click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(page.getByRole('tab', { name: 'Settings' })).toBeVisible();

  const told = await control.get<Record<string, string>>(`contact?email=${maya}`);
  // The rating is stored as a string, and the text gets two bracketed parts and a line break in
  // front of what the user typed.
  expect(told).toMatchObject({
    tavix_mobile_satisfaction_form___rating: '4',
    tavix_mobile_satisfaction_form___feedback_text: expect.stringMatching(/^\[Android\]\[.+\]\nLovely$/),
  });
  // Fetches the attachment from the test process, outside the signed-in page. The type shows that
  // the PNG was stored, though the GIF was chosen before it.
  const stored = await fetch(told.tavix_mobile_satisfaction_form___attachments);
  expect([stored.status, stored.headers.get('content-type')]).toEqual([200, 'image/png']);
});
