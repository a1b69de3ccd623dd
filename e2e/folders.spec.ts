/*
 * Tests folders from creation to deletion, alone and with a second user who watches the same
 * workspace. In the shared tests, one browser acts and the other must follow without a reload. The
 * remaining tests cover starring, a failed load, the folder information and a folder with a
 * hundred documents. Where a test reads the service's log, it does so to wait for a request or to
 * count requests.
 */
import type { Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { expect, test } from './fixtures';
import { button, chooseFor, openTab } from './homeSteps';
import { clara, henrik, maya, tomas } from './people';
import { startAs } from './signIn';

/**
 * Matches the start of the label only, because more text may follow the name.
 */
const entry = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) });

/**
 * Waits for a known folder, so that both users have the list on screen before either changes it.
 */
async function openZurava(page: Page, email: string) {
  await startAs(page, email, 'Harbor & Pine');
  await page.getByRole('tab', { name: 'Harbor & Pine', exact: true }).click();
  await expect(button(page, 'Drawings')).toBeVisible();
}

test.describe('with another user', () => {
  let colleague: Page;

  test.beforeEach(async ({ page, openBrowser }) => {
    colleague = await openBrowser();
    await Promise.all([openZurava(page, clara), openZurava(colleague, tomas)]);
  });

  test('both users see at once when a folder is created, changed or deleted', { tag: '@plain' }, async ({ page }) => {
    await button(page, 'New Folder').click();
    // First closes the dialog with Escape, to check that it can be left and opened again.
    await page.getByLabel('Folder name').press('Escape');
    await expect(page.getByLabel('Folder name')).toBeHidden();
    await button(page, 'New Folder').click();
    await page.getByLabel('Folder name').fill('Competitions');
    await page.getByRole('radio', { name: 'Teal', exact: true }).click();
    await button(page, 'Create').click();
    await expect(button(page, 'Competitions')).toBeVisible();
    await expect(button(colleague, 'Competitions')).toBeVisible();

    await button(page, 'View all').click();
    await chooseFor(page, 'folder Competitions', 'Edit');
    await page.getByLabel('Folder name').fill('Competitions 2027');
    await button(page, 'Edit').click();
    await expect(button(colleague, 'Competitions 2027')).toBeVisible();

    await chooseFor(page, 'folder Competitions 2027', 'Delete');
    await button(page, 'Delete').click();
    await expect(button(colleague, 'Competitions 2027')).toBeHidden();
    // After the reload, the list can't come from the memory of the page, so the folder must be
    // gone from the service as well.
    await page.reload();
    await page.getByRole('tab', { name: 'Harbor & Pine', exact: true }).click();
    // Comes before the check for the deleted folder, which would pass at once on a list that is
    // still empty.
    await expect(button(page, 'Drawings')).toBeVisible();
    await expect(button(page, 'Competitions 2027')).toBeHidden();
  });

  test('returning to a deleted folder shows a message and closes the folder', async ({ page }) => {
    await button(colleague, 'Drawings').click();
    await expect(entry(colleague, 'Site Survey North Plot')).toBeVisible();
    // Covers the open folder with the search, so that it is deleted while the colleague isn't
    // looking at it.
    await button(colleague, 'Search').last().click();
    await expect(colleague.getByText('Search by document name')).toBeVisible();
    await chooseFor(page, 'folder Drawings', 'Delete');
    await button(page, 'Delete').click();
    // The deletion must be complete before the colleague goes back, or the folder could still be
    // found.
    await expect(page.getByText('Folder has been deleted')).toBeVisible();
    await button(colleague, 'Back').last().click();
    await expect(colleague.getByText('Drawings folder was deleted.')).toBeVisible();
    await button(colleague, 'Ok').click();
    await expect(button(colleague, 'Contracts')).toBeVisible();
    await expect(button(colleague, 'Drawings')).toBeHidden();
  });
});

test('a folder of the personal workspace stays starred after a reload', async ({ page, control }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await chooseFor(page, 'folder Travel', 'Star');
  // Waits until the request has reached the service, because an immediate reload could cancel it.
  await expect.poll(async () => (await control.log()).map(({ name }) => name)).toContain('starFolder');
  await page.reload();
  await openTab(page, 'Starred');
  await expect(button(page, 'Travel, starred')).toBeVisible();
});

test('a folder that fails to load never shows the documents of another', async ({ page, control }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await button(page, 'Travel').click();
  await expect(entry(page, 'Ferry Tickets')).toBeVisible();
  await button(page, 'Back').click();
  await expect(button(page, 'Travel')).toBeFocused();

  // Planned only after Travel has loaded, so that the request for Studies takes it. The documents
  // of Travel were the last on screen and are the ones that could wrongly remain.
  await control.post('next', { name: 'getDocumentsInFolder', statusCode: 500, message: 'Not now' });
  await button(page, 'Studies').click();
  await button(page, 'Ok').click();
  await expect(page.getByText('Something went wrong. Please try again!')).toBeVisible();
  await expect(entry(page, 'Ferry Tickets')).toBeHidden();
  await button(page, 'Try again').click();
  await expect(entry(page, 'Portfolio Selection')).toBeVisible();
});

test('the folder information shows the number of documents', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await chooseFor(page, 'folder Studies', 'Folder Info');
  await expect(page.getByText('Documents number')).toBeVisible();
  await expect(page.getByText('2', { exact: true })).toBeVisible();
});

/** Moves the newest hundred documents into a new folder and returns the name of the last one. */
async function fillFolder(service: string, email: string, name: string) {
  const app = await signInAt(service, email);
  // The folder comes first because the move needs its id. Both steps go straight to the service,
  // before the app is opened.
  const { createFolder } = await app.get<{ createFolder: { _id: string } }>(
    `mutation ($name: String!) { createFolder(input: { name: $name, color: "#2f80ed" }) { _id } }`,
    { name },
  );
  const documents = await app.ownDocuments(100);
  await app.get(
    `mutation ($ids: [ID!]!, $folderId: ID!) {
      moveDocumentsToFolder(input: { documentIds: $ids, folderId: $folderId }) { statusCode }
    }`,
    { ids: documents.map(({ _id }) => _id), folderId: createFolder._id },
  );
  // The last document of the returned list, without its extension as the app shows it. With no
  // documents at all, this would be the text "undefined".
  return String(documents.at(-1)?.name.replace(/\.pdf$/, ''));
}

test('scrolling through a large folder loads all its documents', async ({ page, control, service }) => {
  const last = await fillFolder(service, henrik, 'Archive');
  await startAs(page, henrik, 'Henrik Aalto');
  await button(page, 'Archive').click();
  // The lookahead skips the menus of folders: "More actions for folder Archive" doesn't match,
  // while the menu of a document does.
  await expect(page.getByRole('button', { name: /^More actions for (?!folder)/ }).last()).toBeVisible();
  // Keep the mouse over the list, because scrolling doesn't work above the upload button.
  await page.mouse.move(150, 400);
  // Scrolls again until the last document is in view. The short timeout keeps a failed attempt
  // from delaying the next turn of the wheel.
  await expect(async () => {
    await page.mouse.wheel(0, 4000);
    await expect(entry(page, last)).toBeInViewport({ timeout: 300 });
  }).toPass();
  const requests = (await control.log()).filter(({ name }) => name === 'getDocumentsInFolder');
  // An exact number, so a batch that is requested twice fails the test. It depends on the batch
  // size and has to change with it.
  expect(requests).toHaveLength(7);
});
