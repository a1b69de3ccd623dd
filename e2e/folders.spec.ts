import type { Page } from '@playwright/test';
import { anotherPerson, expect, test } from './fixtures';
import { startAs } from './signIn';

const maya = 'maya.lindqvist@fernhill.example';
const clara = 'clara.jensen@harborpine.example';
const tomas = 'tomas.herrera@harborpine.example';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const entry = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) });

async function act(page: Page, folder: string, action: string) {
  await button(page, `More actions for folder ${folder}`).click();
  await button(page, action).click();
}

async function openZurava(page: Page, email: string) {
  await startAs(page, email, 'Harbor & Pine');
  await page.getByRole('tab', { name: 'Harbor & Pine', exact: true }).click();
  await expect(button(page, 'Drawings')).toBeVisible();
}

test.describe('with a colleague', () => {
  let colleague: Page;

  test.beforeEach(async ({ page, browser, service }) => {
    colleague = await anotherPerson(browser, service);
    await Promise.all([openZurava(page, clara), openZurava(colleague, tomas)]);
  });
  test.afterEach(() => colleague.context().close());

  test('a folder is made, changed and deleted before the eyes of both', async ({ page }) => {
    await button(page, 'New Folder').click();
    await page.getByLabel('Folder name').fill('Competitions');
    await page.getByRole('radio', { name: 'Color 4', exact: true }).click();
    await button(page, 'Create').click();
    await expect(button(page, 'Competitions')).toBeVisible();
    await expect(button(colleague, 'Competitions')).toBeVisible();

    await button(page, 'View all').click();
    await act(page, 'Competitions', 'Edit');
    await page.getByLabel('Folder name').fill('Competitions 2027');
    await button(page, 'Edit').click();
    await expect(button(colleague, 'Competitions 2027')).toBeVisible();

    await act(page, 'Competitions 2027', 'Delete');
    await button(page, 'Delete').click();
    await expect(button(colleague, 'Competitions 2027')).toBeHidden();
    await page.reload();
    await page.getByRole('tab', { name: 'Harbor & Pine', exact: true }).click();
    await expect(button(page, 'Drawings')).toBeVisible();
    await expect(button(page, 'Competitions 2027')).toBeHidden();
  });

  test('who stands in a folder that is deleted is told, and led out of it', async ({ page }) => {
    await button(colleague, 'Drawings').click();
    await expect(entry(colleague, 'Site Survey North Plot')).toBeVisible();
    await act(page, 'Drawings', 'Delete');
    await button(page, 'Delete').click();
    await expect(colleague.getByText('Drawings folder was deleted.')).toBeVisible();
    await button(colleague, 'Ok').click();
    await expect(button(colleague, 'Contracts')).toBeVisible();
    await expect(button(colleague, 'Drawings')).toBeHidden();
  });
});

test('a folder whose documents fail to come never shows those of another', async ({ page, control }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await button(page, 'Travel').click();
  await expect(entry(page, 'Ferry Tickets')).toBeVisible();
  await button(page, 'Back').click();

  await control.post('next', { name: 'getDocumentsInFolder', statusCode: 500, message: 'Not now' });
  await button(page, 'Studies').click();
  await button(page, 'Ok').click();
  await expect(page.getByText('No files in this folder.')).toBeVisible();
  await expect(entry(page, 'Ferry Tickets')).toBeHidden();

  await button(page, 'Back').click();
  await button(page, 'Studies').click();
  await expect(entry(page, 'Portfolio Selection')).toBeVisible();
});

test('the facts of a folder', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await act(page, 'Studies', 'Folder Info');
  await expect(page.getByText('Documents number')).toBeVisible();
  await expect(page.getByText('2', { exact: true })).toBeVisible();
});
