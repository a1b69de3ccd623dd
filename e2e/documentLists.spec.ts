import type { Page } from '@playwright/test';
import { type Control, expect, test } from './fixtures';
import { startAs } from './signIn';

const maya = 'maya.lindqvist@fernhill.example';
const clara = 'clara.jensen@harborpine.example';

const tab = (page: Page, name: string) => page.getByText(name, { exact: true }).first();
const slowly = (control: Control, name: string) => control.post('next', { name, delayMs: 3000 });

test('a slow list is there when one comes back to its tab', async ({ page, control }) => {
  await slowly(control, 'getDocuments');
  await startAs(page, maya, 'Maya Lindqvist');
  await tab(page, 'Starred').click();
  await expect(page.getByText('Tax Return 2025 – Draft')).toBeVisible();
  await expect(page.getByText('Lisbon Itinerary')).toBeHidden();
  await tab(page, 'My Documents').click();
  await expect(page.getByText('Lisbon Itinerary')).toBeVisible();
});

test('a late list of the workspace that one has left never shows in the next one', async ({ page, control }) => {
  await slowly(control, 'getOrganizationDocuments');
  const harborDocuments = page.waitForRequest((request) => !!request.postData()?.includes('getOrganizationDocuments'));
  await startAs(page, clara, 'Harbor & Pine');
  await tab(page, 'Harbor & Pine').click();
  await page.getByText('Castell Legal').last().click();
  await expect(page.getByText('No files here!')).toBeVisible();
  await (await (await harborDocuments).response())?.finished();
  await tab(page, 'Shared with me').click();
  await tab(page, 'My Documents').click();
  await expect(page.getByText('No files here!')).toBeVisible();
});

test('folders come in the order that was chosen', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  const folders = page.getByText(/^(Travel|Home|Studies)$/);
  await expect(folders).toHaveText(['Travel', 'Home', 'Studies']);
  await page.getByRole('button', { name: 'Sort folders' }).click();
  await page.getByRole('radio', { name: 'Name' }).click();
  await page.getByRole('button', { name: 'Apply' }).click();
  await expect(folders).toHaveText(['Home', 'Studies', 'Travel']);
});
