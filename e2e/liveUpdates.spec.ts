import type { Page } from '@playwright/test';
import { anotherPerson, type Control, expect, test } from './fixtures';
import { expectHome, signOut, startAs } from './signIn';

const clara = 'clara.jensen@harborpine.example';
const tomas = 'tomas.herrera@harborpine.example';

type Connection = { email: string; subscriptions: string[] };

const subscriptionsOf = async (control: Control, email: string) => {
  const connections = await control.get<Connection[]>('connections');
  return connections.find((connection) => connection.email === email)?.subscriptions.sort() ?? [];
};

async function switchTo(page: Page, from: string, to: string) {
  await page.getByText(from, { exact: true }).first().click();
  await page.getByRole('button', { name: new RegExp(`^${to}`) }).click();
  await expectHome(page, to);
}

const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();

const choose = async (page: Page, document: string, action: string) => {
  await page.getByLabel(`More actions for ${document}`).click();
  await page.getByText(action, { exact: true }).click();
};

test('live updates follow the workspace: none is left behind, and none outlives the session', async ({
  page,
  control,
}) => {
  await startAs(page, clara, 'Harbor & Pine');
  await expect.poll(() => subscriptionsOf(control, clara)).toContain('removeOrgMember');
  await switchTo(page, 'Harbor & Pine', 'Castell Legal');
  const afterFirst = await subscriptionsOf(control, clara);
  for (let round = 0; round < 2; round++) {
    await switchTo(page, 'Castell Legal', 'Harbor & Pine');
    await switchTo(page, 'Harbor & Pine', 'Castell Legal');
  }
  await expect.poll(() => subscriptionsOf(control, clara)).toEqual(afterFirst);
  await signOut(page);
  await expect.poll(() => subscriptionsOf(control, clara)).toEqual([]);
});

test('what a colleague does shows at once, until membership ends', async ({ page, browser, baseURL, control }) => {
  const colleague = await anotherPerson(browser, String(baseURL));
  await Promise.all([startAs(page, clara, 'Harbor & Pine'), startAs(colleague, tomas, 'Harbor & Pine')]);
  await Promise.all([openTab(page, 'Harbor & Pine'), openTab(colleague, 'Harbor & Pine')]);

  await choose(colleague, 'Meeting Minutes 12 May', 'Rename');
  await colleague.getByRole('textbox').fill('Minutes of May');
  await colleague.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Minutes of May')).toBeVisible();

  // A lost connection is made up for by itself.
  await control.post('drop', { email: clara });
  await expect.poll(() => subscriptionsOf(control, clara)).toContain('deleteOriginalDocument');
  await choose(colleague, 'Minutes of May', 'Delete');
  await colleague.getByRole('button', { name: 'Remove', exact: true }).click();
  await expect(page.getByText('Minutes of May')).toBeHidden();

  await control.post('member', { email: tomas, orgUrl: 'harbor-pine' });
  await expect(colleague.getByText('You were removed from Harbor & Pine Zurava.')).toBeVisible();
  await colleague.getByRole('button', { name: 'Ok' }).click();
  await expectHome(colleague, 'Tomás Herrera');
});

test('the service can end a session', async ({ page, control }) => {
  await startAs(page, clara, 'Harbor & Pine');
  const people = await control.get<{ _id: string; email: string }[]>('people');
  const idOf = (email: string) => people.find((person) => person.email === email)?._id;
  await expect.poll(async () => (await control.log()).map(({ name }) => name)).toContain('userLogin');
  await control.post('emit', { email: clara, event: 'forceLogout', payload: idOf(tomas) });
  await control.post('emit', { email: clara, event: 'forceLogout', payload: idOf(clara) });
  await expect(page.getByText('Session Expired!')).toBeVisible();
  await page.getByRole('button', { name: 'Ok' }).click();
  await expect(page.getByText('Session Expired!')).toBeHidden();
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
});
