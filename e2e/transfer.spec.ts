import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { clara, maya } from './people';
import { expectHome, startAs } from './signIn';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const entry = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) }).first();

test('documents that are moved to a Zurava appear for its other members at once', async ({
  page,
  openBrowser,
  control,
}) => {
  await control.post('member', { email: maya, orgUrl: 'harbor-pine', role: 'member' });
  const other = await openBrowser();
  await Promise.all([startAs(page, maya, 'Maya Lindqvist'), startAs(other, clara, 'Harbor & Pine')]);
  await other.getByRole('tab', { name: 'Harbor & Pine' }).click();

  await entry(page, 'Lisbon Itinerary').click({ delay: 1000 });
  await entry(page, 'Home Insurance Policy').click();
  await expect(page.getByText('2 Selected')).toBeVisible();
  await button(page, 'Move').click();
  await button(page, 'Personal').click();
  await expect(button(page, 'My Documents')).toBeDisabled();
  await button(page, 'Back').last().click();
  await button(page, 'Harbor & Pine').click();
  await button(page, 'ZURAVA').click();
  await button(page, 'Harbor & Pine').click();

  const question = page.getByRole('dialog', { name: 'Confirmation' });
  await button(page, 'Move').click();
  await question.getByRole('button', { name: 'Cancel' }).click();
  await button(page, 'Move').click();
  await question.getByRole('button', { name: 'Move' }).click();
  await expect(page.getByText('2 documents have been moved to Harbor & Pine zurava')).toBeVisible();
  const sent = (await control.log()).filter(({ name }) => name === 'moveDocuments');
  expect(sent.map(({ input }) => input)).toEqual([
    { input: expect.objectContaining({ documentIds: [expect.any(String), expect.any(String)] }) },
  ]);
  await expect(entry(other, 'Lisbon Itinerary')).toBeVisible();
  await expect(entry(page, 'Lisbon Itinerary')).toHaveCount(0);
  await page.reload();
  await expectHome(page, 'Maya Lindqvist');
  await expect(entry(page, 'Evening Class Registration')).toBeVisible();
  await expect(entry(page, 'Home Insurance Policy')).toHaveCount(0);
});

test('a document is copied to a team folder, unless the daily limit is reached', async ({ page, control }) => {
  await startAs(page, clara, 'Harbor & Pine');
  await page.getByRole('tab', { name: 'Harbor & Pine' }).click();
  await button(page, 'More actions for Boathouse Café – Concept').click();
  await button(page, 'Make a Copy').click();
  // Wait for this screen, because the home screen has a button with the same name.
  await expect(page.getByText('Copy Document to:')).toBeVisible();
  await button(page, 'Harbor & Pine').click();
  await button(page, 'TEAMS').click();
  await button(page, 'Design Studio').click();
  await button(page, 'References').click();

  await control.post('next', { name: 'duplicateDocumentToFolder', code: 'too_many_requests', statusCode: 429 });
  await button(page, 'Copy').click();
  await expect(page.getByText('Your requests reached the daily limit. Please try again tomorrow.')).toBeVisible();
  await expect(button(page, 'Copy')).toBeDisabled();
  await button(page, 'References').click();
  await button(page, 'Copy').click();
  await expect(page.getByText('Document has been copied to References folder')).toBeVisible();

  await page.getByRole('tab', { name: 'Teams' }).click();
  await button(page, 'References').click();
  await expect(entry(page, 'Copy of Boathouse Café')).toBeVisible();
});
