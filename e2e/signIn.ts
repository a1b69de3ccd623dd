import { expect, type Page } from '@playwright/test';
import type { Control } from './localService';
import { saveSession } from './savedSession';

export const start = (page: Page) => page.goto('/?transitions=off');

/** Taps "Sign in" and fills the provider's page. */
export async function signIn(page: Page, email: string, password = 'tavix') {
  const opened = page.waitForEvent('popup');
  // A visitor's document has such a button of its own, below the dialog that asks.
  await page.getByRole('button', { name: 'Sign in', exact: true }).last().click();
  const popup = await opened;
  await popup.getByLabel('Email').fill(email);
  await popup.getByLabel('Password').fill(password);
  await popup.getByRole('button', { name: 'Sign in', exact: true }).click();
}

/** Home, in the workspace of this name: the Zurava's, or the person's own in the personal one. */
export async function expectHome(page: Page, workspace: string) {
  await expect(page.getByText(workspace, { exact: true }).first()).toBeVisible({ timeout: 25_000 });
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toHaveCount(0);
}

/** Starts the app where the person is signed in already. */
export async function startAs(page: Page, email: string, workspace: string) {
  const saving = await saveSession(page, email);
  await start(page);
  // The app keeps its session itself from here on.
  await saving.dispose();
  await expectHome(page, workspace);
}

/** For journeys about signing in. */
export async function startAndSignIn(page: Page, email: string, workspace: string) {
  await start(page);
  await signIn(page, email);
  await expectHome(page, workspace);
}

/** Also waits for the live connection. */
export async function startLiveAs(page: Page, control: Control, email: string, workspace: string) {
  await startAs(page, email, workspace);
  await expect.poll(async () => (await control.log()).map(({ name }) => name)).toContain('userLogin');
}

/** The service no longer knows the person, who is live. */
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
