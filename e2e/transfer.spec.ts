/*
 * Moves and copies documents between personal lists, a Zurava and a team folder, and checks in
 * several browsers what the people involved then see. The tests sign in with `startAs`, act
 * through the helpers of `homeSteps`, and use `control` to set up roles and failures or to read
 * the service's log. The order matters: a membership, an access or a prepared failure is posted
 * before the step that depends on it.
 */
import type { Page } from '@playwright/test';
import { DocumentSteps } from './documentSteps';
import { expect, test } from './fixtures';
import { button, chooseFor, copyLink, openLink, openTab } from './homeSteps';
import { clara, maya, sofia, walter } from './people';
import { expectHome, startAs } from './signIn';

/**
 * Matches only the start of the button's name, which may continue with other details. The name
 * becomes part of a regular expression, so pass it without special characters. Since `first`
 * yields at most one element, a count of 0 still means that no entry matches.
 */
const entry = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) }).first();

test('documents that are moved to a Zurava appear for its other members at once', async ({
  page,
  openBrowser,
  control,
}) => {
  // Has to precede the sign-in, so that the home screen already loads with this membership.
  await control.post('member', { email: maya, orgUrl: 'harbor-pine', role: 'member' });
  const other = await openBrowser();
  await Promise.all([startAs(page, maya, 'Maya Lindqvist'), startAs(other, clara, 'Harbor & Pine')]);
  // This browser stays on the list without a reload, so the check on `other` below passes only if
  // the moved documents arrive by themselves.
  await other.getByRole('tab', { name: 'Harbor & Pine' }).click();

  // Holding the button for a second starts a selection. The plain click on the next entry then
  // adds it instead of opening it.
  await entry(page, 'Lisbon Itinerary').click({ delay: 1000 });
  await entry(page, 'Home Insurance Policy').click();
  await expect(page.getByText('2 Selected')).toBeVisible();
  await button(page, 'Move').click();
  await button(page, 'Personal').click();
  // The documents come from this list, so it can't be their destination.
  await expect(button(page, 'My Documents')).toBeDisabled();
  await button(page, 'Back').last().click();
  await button(page, 'Harbor & Pine').click();
  await button(page, 'ZURAVA').click();
  await button(page, 'Harbor & Pine').click();

  // A locator is evaluated at each use, so this one serves both the cancelled and the confirmed
  // dialog.
  const question = page.getByRole('dialog', { name: 'Confirmation' });
  await button(page, 'Move').click();
  await expect(question).toContainText('Members of Harbor & Pine and people who have already been invited keep');
  // Cancelling has to keep the selection and the destination, because the next click on Move asks
  // the same question again.
  await question.getByRole('button', { name: 'Cancel' }).click();
  await button(page, 'Move').click();
  await question.getByRole('button', { name: 'Move' }).click();
  await expect(page.getByText('2 documents have been moved to Harbor & Pine zurava')).toBeVisible();
  const sent = (await control.log()).filter(({ name }) => name === 'moveDocuments');
  // A single entry proves that the cancelled question sent nothing, and that both documents travel
  // in one call.
  expect(sent.map(({ input }) => input)).toEqual([
    { input: expect.objectContaining({ documentIds: [expect.any(String), expect.any(String)] }) },
  ]);
  await expect(entry(other, 'Lisbon Itinerary')).toBeVisible();
  await expect(entry(page, 'Lisbon Itinerary')).toHaveCount(0);
  await page.reload();
  await expectHome(page, 'Maya Lindqvist');
  // Shows that the list has loaded. Otherwise the count of 0 below could be met by a list that is
  // still empty.
  await expect(entry(page, 'Evening Class Registration')).toBeVisible();
  await expect(entry(page, 'Home Insurance Policy')).toHaveCount(0);
});

test("when a Zurava's document becomes a personal one, only invited users keep their access", async ({
  page,
  openBrowser,
  control,
}) => {
  const [invited, guest] = [await openBrowser(), await openBrowser()];
  await Promise.all([
    startAs(page, clara, 'Harbor & Pine'),
    startAs(invited, sofia, 'Castell Legal'),
    startAs(guest, walter, 'Walter Brandt'),
  ]);
  await openTab(page, 'Harbor & Pine');
  const name = 'Meeting Minutes 12 May';
  const link = await copyLink(page, name);
  // The last segment of the link is the document's ID. This gives one reader a role of their own,
  // while the guest gets in only through the link setting below. The move has to treat the two
  // differently.
  await control.post('access', { email: sofia, documentId: link.split('/').at(-1), role: 'EDITOR' });
  await chooseFor(page, name, 'Share');
  await button(page, 'Share by link').click();
  await button(page, /^Who can open/).click();
  await page.getByRole('menuitem', { name: 'Anyone with the link' }).click();
  // Without this wait, the guest could open the link before the new permission applies.
  await expect(page.getByText('Permission updated')).toBeVisible();
  await page.goBack();
  await button(page, 'Done').click();
  // Both readers need the document open before the move, because the test checks how their open
  // screens react.
  for (const reader of [invited, guest]) {
    await openLink(reader, link);
    await new DocumentSteps(reader).expectOpen();
  }

  await chooseFor(page, name, 'Move');
  await button(page, 'Personal').click();
  await button(page, 'My Documents').click();
  await button(page, 'Move').click();
  const question = page.getByRole('dialog', { name: 'Confirmation' });
  await expect(question).toContainText('People who have already been invited keep their access.');
  await question.getByRole('button', { name: 'Move' }).click();
  await button(guest, 'Reload').click();
  await expect(guest.getByText('You need permission to access this document')).toBeVisible();
  // `toBeHidden` also passes if the button doesn't exist yet. It therefore comes after the guest's
  // screen has reacted to the move.
  await expect(button(invited, 'Reload')).toBeHidden();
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

  // Affects only the next call, so the first attempt to copy fails and the second one succeeds.
  await control.post('next', { name: 'duplicateDocumentToFolder', code: 'too_many_requests', statusCode: 429 });
  await button(page, 'Copy').click();
  await expect(page.getByText('Your requests reached the daily limit. Please try again tomorrow.')).toBeVisible();
  // The failure clears the chosen folder, so it has to be selected again before copying.
  await expect(button(page, 'Copy')).toBeDisabled();
  await button(page, 'References').click();
  await button(page, 'Copy').click();
  await expect(page.getByText('Document has been copied to References folder')).toBeVisible();

  await page.getByRole('tab', { name: 'Teams' }).click();
  await button(page, 'References').click();
  await expect(entry(page, 'Copy of Boathouse Café')).toBeVisible();
});
