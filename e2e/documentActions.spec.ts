/*
 * Checks what users do with documents from the home list: star, rename, copy a link, select,
 * delete, search and reload. Each test signs in, acts through the list or its menus, and looks at
 * the list again, in some tests after a page reload so that the result comes from the server.
 * Where a rejection or a slow answer matters, it is queued through control before the step that
 * sends the request.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { button, chooseFor, copyLink } from './homeSteps';
import { maya, tomas } from './people';
import { startAs } from './signIn';

/**
 * The pattern is bound to the start of the label, so 'More actions for …' doesn't match, but text
 * after the name is allowed. The name is inserted unescaped and must therefore contain no special
 * characters of regular expressions.
 */
const entry = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^(Starred )?${name}`) });

test('a document keeps its star and its new name after a reload', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await chooseFor(page, 'Lisbon Itinerary', 'Star');
  await chooseFor(page, 'Lisbon Itinerary', 'Rename');
  // The file has two extensions and surplus spaces. The list must drop '.pdf' but keep '.docx',
  // which belongs to the name.
  await page.getByLabel('Document name').fill('  Porto   Itinerary.docx.pdf ');
  await button(page, 'Save').click();
  await expect(page.getByText('Document name has been changed')).toBeVisible();
  await page.reload();
  await page.getByRole('tab', { name: 'Starred' }).click();
  await expect(page.getByText('Porto Itinerary.docx', { exact: true })).toBeVisible();
});

test('a rejected star or name is undone, with an error message', async ({ page, control }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  const closeMenu = async () => {
    // Escape goes to the focused element, so the menu must have the focus before the key is
    // pressed.
    await expect(page.locator('[role=dialog]:focus')).toBeVisible();
    await page.keyboard.press('Escape');
  };
  // The rejection is held to make the state before it visible: the menu already offers Unstar, and
  // after the release it must offer Star again.
  await control.post('next', { name: 'starDocument', statusCode: 400, message: 'Not now', isHeld: true });
  await chooseFor(page, 'Lisbon Itinerary', 'Star');
  await button(page, 'More actions for Lisbon Itinerary').click();
  await expect(button(page, 'Unstar')).toBeVisible();
  await control.post('release');
  await button(page, 'Ok').click();
  await closeMenu();
  await button(page, 'More actions for Lisbon Itinerary').click();
  await expect(button(page, 'Star')).toBeVisible();
  await closeMenu();

  await control.post('next', { name: 'renameDocument', statusCode: 400, message: 'Not now' });
  await chooseFor(page, 'Lisbon Itinerary', 'Rename');
  await page.getByLabel('Document name').fill('Porto');
  await button(page, 'Save').click();
  await button(page, 'Ok').click();
  // After a rejected name, the form stays open with the user's input, while the list behind it
  // keeps the old name.
  await expect(page.getByLabel('Document name')).toHaveValue('Porto');
  await button(page, 'Back').click();
  await expect(entry(page, 'Lisbon Itinerary')).toBeVisible();
});

test('users copy the link of a document and see its file information', async ({ page, service }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  expect(await copyLink(page, 'Lisbon Itinerary')).toMatch(new RegExp(`^${service}/viewer/\\w+$`));
  await chooseFor(page, 'Lisbon Itinerary', 'File Info');
  await expect(page.getByText('Modification Date')).toBeVisible();
  await expect(page.getByText('PDF', { exact: true })).toBeVisible();
});

test('users select several documents with a long press and delete them together', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await entry(page, 'Lisbon Itinerary').hover();
  // The button stays down until the selection appears, so the long press must be recognized before
  // the release. A plain click then adds the second document.
  await page.mouse.down();
  await expect(page.getByText('1 Selected')).toBeVisible();
  await page.mouse.up();
  await entry(page, 'Home Insurance Policy').click();
  await expect(page.getByText('2 Selected')).toBeVisible();
  await button(page, 'Delete').click();
  await button(page, 'Remove').click();
  await expect(page.getByText('Documents have been removed')).toBeVisible();
  await page.reload();
  // Wait for a remaining document first. The checks for hidden entries would also pass while the
  // list is still empty.
  await expect(entry(page, 'Apartment Lease')).toBeVisible();
  await expect(entry(page, 'Lisbon Itinerary')).toBeHidden();
  await expect(entry(page, 'Home Insurance Policy')).toBeHidden();
});

test('a long press is recognized even while the page is busy', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await entry(page, 'Lisbon Itinerary').hover();
  // Not awaited, because the loop blocks the page's scripts for 1.5 seconds and the mouse has to
  // be pressed during that time.
  const busy = page.evaluate(() => {
    for (const end = performance.now() + 1500; performance.now() < end; );
  });
  const down = page.mouse.down();
  // This timer runs in the test process, so the button is released after 600 ms while the page is
  // still blocked. The page has to recognize the long press although it handles the events late.
  await new Promise((released) => setTimeout(released, 600));
  await Promise.all([busy, down, page.mouse.up()]);
  await expect(page.getByText('1 Selected')).toBeVisible();
});

test('a shared document that a user removes stays with its owner', async ({ page, openBrowser }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await page.getByRole('tab', { name: 'Shared with me' }).click();
  await chooseFor(page, 'Sailing Trip Budget', 'Remove');
  await expect(page.getByText('You can no longer access this document.', { exact: false })).toBeVisible();
  await button(page, 'Remove').click();
  await expect(entry(page, 'Sailing Trip Budget')).toBeHidden();

  // The owner needs a separate browser, since the first one is signed in as the user who removed
  // the document.
  const owner = await openBrowser();
  await startAs(owner, tomas, 'Harbor & Pine');
  await button(owner, 'Harbor & Pine').click();
  await owner.getByText('Tomás Herrera').last().click();
  await expect(entry(owner, 'Sailing Trip Budget')).toBeVisible();
  await owner.context().close();
});

test('a search finds documents and folders by a part of their name', async ({ page, control }) => {
  // The delayed list lets the search begin before the documents have arrived.
  await control.post('next', { name: 'getDocuments', delayMs: 3000 });
  await startAs(page, maya, 'Maya Lindqvist');
  await button(page, 'Search').click();
  // An unclosed parenthesis would be an error in a regular expression, so the input has to be
  // treated as plain text.
  await page.getByLabel('Search by folder or document name').fill('a(b.');
  await expect(page.getByText('No results found')).toBeVisible();
  // The leading space must be ignored and case must not matter: 'tra' is found at the start of
  // Travel and inside Marathon Training Plan.
  await page.getByLabel('Search by folder or document name').fill(' tra');
  await expect(page.getByText('3 Result(s)')).toBeVisible();
  await expect(page.locator('[aria-live]', { hasText: '3 found' })).toBeAttached();
  await expect(button(page, 'Travel')).toBeVisible();
  await expect(entry(page, 'Marathon Training Plan')).toBeVisible();
  await button(page, 'Back').click();
  await expect(entry(page, 'Lisbon Itinerary')).toBeVisible();
});

test('pulling down a list reloads it', async ({ page, control }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await expect(entry(page, 'Lisbon Itinerary')).toBeVisible();
  // Remembers the last logged request, so that the loading of the list at the start doesn't count
  // as the reload.
  const last = (await control.log()).at(-1)?.n;
  await page.mouse.move(180, 300);
  await page.mouse.down();
  // Ten steps of 40 pixels produce a series of move events, as a finger would, instead of a single
  // jump.
  await page.mouse.move(180, 700, { steps: 10 });
  await page.mouse.up();
  await expect.poll(async () => (await control.log(last)).map(({ name }) => name)).toContain('getDocuments');
  await expect(entry(page, 'Lisbon Itinerary')).toBeVisible();
});
