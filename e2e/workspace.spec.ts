/*
 * Checks which workspace the app shows after signing in, when an account is blocked, and after a
 * membership has ended.
 */
import { expect, test } from './fixtures';
import { clara, daniel, maya, nora, sofia, walter } from './people';
import { expectHome, signIn, start, startAndSignIn } from './signIn';

for (const [email, workspace] of [
  [maya, 'Maya Lindqvist'],
  [clara, 'Harbor & Pine'],
  [daniel, 'Harbor & Pine'],
  [sofia, 'Castell Legal'],
  [walter, 'Walter Brandt'],
] as const) {
  test(`${email} starts in ${workspace}`, async ({ page }) => {
    await startAndSignIn(page, email, workspace);
  });
}

test('users with a blocked email domain can only switch the account', async ({ page }) => {
  await start(page);
  await signIn(page, nora);
  await expect(page.getByText('Temporary Access Restriction')).toBeVisible();
  await page.getByRole('button', { name: 'Switch account' }).click();
  await expect(page.getByText('Temporary Access Restriction')).toBeHidden();
  await signIn(page, clara);
  await expectHome(page, 'Harbor & Pine');
});

test('users who were removed from a Zurava start in their personal workspace', async ({ page, control }) => {
  await startAndSignIn(page, clara, 'Harbor & Pine');
  // Leaving the app unloads it before the membership changes, so it can't react while running. The
  // next start has no sign-in step, so it has to use the existing session and find the personal
  // workspace.
  await page.goto('about:blank');
  await control.post('member', { email: clara, orgUrl: 'harbor-pine' });
  await start(page);
  await expectHome(page, 'Clara Jensen');
});
