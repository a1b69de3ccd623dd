import { expect, type Page } from '@playwright/test';
import type { Control } from './localService';
import { saveSession } from './savedSession';

export const start = (page: Page) => page.goto('/?transitions=off');

/** Taps "Sign in", or another button that leads there, and fills in the identity provider's form. */
export async function signIn(page: Page, email: string, password = 'tavix', button = 'Sign in') {
  const opened = page.waitForEvent('popup');
  // Guests see two of these buttons: one in the document, and the one in the dialog above it.
  await page.getByRole('button', { name: button, exact: true }).last().click();
  const popup = await opened;
  await popup.getByLabel('Email').fill(email);
  await popup.getByLabel('Password').fill(password);
  await popup.getByRole('button', { name: 'Sign in', exact: true }).click();
}

/** Waits for the home screen of a workspace. The personal workspace has the user's name. */
export async function expectHome(page: Page, workspace: string) {
  await expect(page.getByText(workspace, { exact: true }).first()).toBeVisible({ timeout: 25_000 });
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toHaveCount(0);
}

/** Starts the app with a saved session, which is faster than signing in. */
export async function startAs(page: Page, email: string, workspace: string) {
  const saving = await saveSession(page, email);
  await start(page);
  // From now on, the app stores the session itself.
  await saving.dispose();
  await expectHome(page, workspace);
}

/** For tests of signing in. All others should use `startAs`. */
export async function startAndSignIn(page: Page, email: string, workspace: string) {
  await start(page);
  await signIn(page, email);
  await expectHome(page, workspace);
}

/** Like `startAs`, but also waits for the socket connection. */
export async function startLiveAs(page: Page, control: Control, email: string, workspace: string) {
  await startAs(page, email, workspace);
  await expect.poll(async () => (await control.log()).map(({ name }) => name)).toContain('userLogin');
}

/** Ends the session of a connected user from the server's side. */
export async function revokeSession(page: Page, control: Control, email: string) {
  const people = await control.get<{ _id: string; email: string }[]>('people');
  const payload = people.find((person) => person.email === email)?._id;
  await control.post('emit', { email, event: 'forceLogout', payload });
  await page.getByRole('button', { name: 'Ok', exact: true }).click();
}

export async function signOut(page: Page) {
  await page.getByRole('tab', { name: 'Settings' }).click();
  await page.getByText('Sign Out', { exact: true }).click();
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
}
