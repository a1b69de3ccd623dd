/*
 * Drives the sharing screens end to end, often with an owner in `page` and a second person in a
 * browser from `openBrowser`, so that a change made on one side can be observed on the other.
 * `control` stands behind the app: it makes chosen calls fail or wait, changes people and access
 * directly, and returns a log of calls that the tests count or compare. The tests share no
 * variables. Within a test, though, each step relies on the screen that the one before has left
 * open, so steps can't be reordered freely.
 */
import type { Page } from '@playwright/test';
import { DocumentSteps, shared } from './documentSteps';
import { type Control, expect, test } from './fixtures';
import { button, chooseFor, copyLink, openLink, openTab, readClipboard } from './homeSteps';
import { clara, daniel, maya, sofia, tomas, walter } from './people';
import { startAs } from './signIn';

/**
 * Waits for "Done" because callers go on to use buttons and tabs of the share screen straight
 * away. The document must be listed on the screen that `page` currently shows.
 */
async function share(page: Page, name: string) {
  await chooseFor(page, name, 'Share');
  await expect(button(page, 'Done')).toBeVisible();
}

/**
 * The exact match keeps "Remove" from also matching "Remove yourself". It makes the case count
 * too: some menus here are addressed with "Can Edit" and others with "Can edit", so copy the label
 * from the menu in question.
 */
const choose = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true }).click();

/**
 * The logged input wraps the actual arguments in another `input`, hence the two levels before
 * `searchKey`.
 */
type Search = { input: { searchKey: string } };

/**
 * Gives the inputs of the logged calls with this name in the order of the log, so `.at(-1)` is the
 * latest one. A name that hasn't been called gives an empty array, which lets callers poll until
 * something arrives.
 */
const asked = async (control: Control, name: string) =>
  (await control.log()).filter((entry) => entry.name === name).map(({ input }) => input);

test('invited users can open the document at once, until they are removed', { tag: '@plain' }, async ({
  page,
  openBrowser,
  control,
}) => {
  const other = await openBrowser();
  await Promise.all([startAs(page, maya, 'Maya Lindqvist'), startAs(other, tomas, 'Harbor & Pine')]);
  await other.getByRole('tab', { name: 'Shared with me' }).click();

  await share(page, 'Book Club Notes');
  await button(page, 'Enter email address').click();
  const field = page.getByPlaceholder('Enter email address');
  await expect(field).toBeFocused();
  await field.pressSequentially('tom');
  // Searches with an empty key are dropped. The exact list `['tom']` then proves that three
  // keystrokes led to one search: separate searches for "t" and "to" would make the comparison
  // fail.
  const searched = async () =>
    (await asked(control, 'findUser')).map((search) => (search as Search).input.searchKey).filter(Boolean);
  await expect.poll(searched).toEqual(['tom']);
  await button(page, /^Tomás Herrera/).click();
  await field.fill('new.friend@mailbox.example');
  await expect(button(page, /^Pending user/)).toBeVisible();
  // Select the user by keyboard. The first Tab moves to the button that clears the field.
  for (const key of ['Tab', 'Tab', 'Enter']) await page.keyboard.press(key);
  await button(page, /^Permission/).click();
  await choose(page, 'Can Edit');
  await page.getByPlaceholder('Your message here').fill('For Thursday');

  // The refusal is used up by the first "Save". After "Got It", the second "Save" has to succeed
  // with the recipients, role and message still in the form, since nothing is entered again in
  // between.
  await control.post('next', { name: 'shareDocument', code: 'no_permission', statusCode: 403 });
  await button(page, 'Save').click();
  await button(page, 'Got It').click();
  await button(page, 'Save').click();
  await expect(page.getByText('Shared with 2 recipients')).toBeVisible();
  // The last logged call belongs to the second "Save". The order of the emails matters to
  // `toEqual`: first the user picked from the search, then the address without an account. The
  // menu's "Can Edit" travels as `EDITOR`.
  expect((await asked(control, 'shareDocument')).at(-1)).toEqual({
    input: {
      documentId: expect.any(String),
      emails: [tomas, 'new.friend@mailbox.example'],
      message: 'For Thursday',
      role: 'EDITOR',
    },
  });

  // From here on, the recipient has the document open while the owner changes the access. The
  // notice must therefore reach the other browser without any action there.
  const document = new DocumentSteps(other);
  await document.open('Book Club Notes');
  await button(page, 'Can Edit, Tomás Herrera').click();
  await choose(page, 'Can View');
  await expect(button(page, 'Can View, Tomás Herrera')).toBeVisible();
  await expect(other.getByText('Access has been updated')).toBeVisible();

  await button(page, 'Can View, Tomás Herrera').click();
  await choose(page, 'Remove');
  // The owner's confirmation comes before the reload in the other browser. Reloading earlier could
  // still find the old permission and open the document.
  await expect(page.getByText('Update successfully')).toBeVisible();
  await button(other, 'Reload').click();
  await expect(other.getByText('You need permission to access this document')).toBeVisible();
});

test('a rejected change of a role or the link restores the previous setting', async ({ page, control }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await share(page, 'Exhibition Catalogue – Proofs');
  // Both role changes below get this error, but only after `release`. The number of times has to
  // match the number of rounds in the loop.
  await control.post('next', { name: 'updateDocumentPermission', code: 'no_permission', isHeld: true, times: 2 });
  // Each round looks for the role that the previous one has put on the button: Can Comment becomes
  // Can View, then Can View becomes Can Edit. This works only because the screen shows a new role
  // before the server has answered.
  for (const [from, to] of [
    ['Can Comment', 'Can View'],
    ['Can View', 'Can Edit'],
  ]) {
    await button(page, `${from}, Daniel Okafor`).click();
    await choose(page, to);
  }
  await expect(button(page, 'Can Edit, Daniel Okafor')).toBeVisible();
  await control.post('release');
  // Once both calls have failed, the role must be the one from before the first change. Undoing
  // only the latest change would leave "Can View", which was never accepted either.
  await expect(button(page, 'Can Comment, Daniel Okafor')).toBeVisible();
  await button(page, 'Ok').click();

  await button(page, 'Share by link').click();
  await control.post('next', { name: 'updateShareSetting', code: 'no_permission', isHeld: true });
  await button(page, 'Who can open: Restricted').click();
  await choose(page, 'Anyone with the link');
  // The new setting is checked while its call is still held. Without this step, the later check
  // for "Restricted" could pass without the setting ever having changed on screen.
  await expect(button(page, 'Who can open: Anyone with the link')).toBeVisible();
  await control.post('release');
  await expect(button(page, 'Who can open: Restricted')).toBeVisible();
  await expect(page.getByText('Updating')).toHaveCount(0);
});

test('a public link opens the document for any user until it is restricted', { tag: '@plain' }, async ({
  page,
  openBrowser,
  control,
}) => {
  const guest = await openBrowser();
  await Promise.all([startAs(page, maya, 'Maya Lindqvist'), startAs(guest, walter, 'Walter Brandt')]);
  const own = new DocumentSteps(page);
  await own.open('Book Club Notes');
  await own.button('Share').click();
  await button(page, 'Share by link').click();
  await button(page, /^Who can open/).click();
  await choose(page, 'Anyone with the link');
  await button(page, /^Permission/).click();
  await choose(page, 'Can Edit');
  await expect(page.getByText('Anyone on the Internet can edit with the link.')).toBeVisible();
  await button(page, 'Copy link').click();
  await expect(page.getByText('Link copied!')).toBeVisible();
  // The clipboard is read after "Link copied!" has appeared, as reading sooner could return
  // earlier contents.
  const link = await readClipboard(page);

  await guest.goto(`${link}?transitions=off`);
  await new DocumentSteps(guest).expectOpen();
  await button(page, /^Who can open/).click();
  await choose(page, 'Restricted');
  await expect(guest.getByText('Access has been updated')).toBeVisible();
  // The notice is for others, not for the person who made the change. An absence check passes at
  // once, so it comes after the guest's notice has arrived, when a mistaken one would have had
  // time to show up.
  await expect(page.getByText('Access has been updated')).toHaveCount(0);
  // Three settings were changed: opened to anyone, role set to edit, and restricted again. Each
  // must cause exactly one call.
  expect((await asked(control, 'updateShareSetting')).length).toBe(3);
});

test('users get the requested role when the owner accepts all access requests together', async ({
  page,
  openBrowser,
  control,
}) => {
  // The request is sent before the owner signs in, so the owner's request list already holds it
  // when it is first loaded.
  const other = await openBrowser();
  await startAs(other, daniel, 'Harbor & Pine');
  await other.getByRole('tab', { name: 'Shared with me' }).click();
  await chooseFor(other, shared, 'Share');
  await button(other, 'Request share access').click();
  await button(other, 'Send').click();
  await expect(other.getByText('Request has been sent')).toBeVisible();

  await startAs(page, maya, 'Maya Lindqvist');
  await share(page, shared);
  await page.getByRole('tab', { name: 'Request list' }).click();
  await page.getByText('Select All').click();
  await page.getByRole('toolbar').getByText('Accept').click();
  await expect(page.getByText('Request has been accepted')).toBeVisible();
  // Accepting the whole selection must take a single call, not one for each request.
  expect(await asked(control, 'acceptRequestAccessDocument')).toHaveLength(1);
  await expect(page.getByText('Your request list is empty')).toBeVisible();

  // The same action led to "Request share access" before. The email field appears now because the
  // accepted role lets this user invite others.
  await chooseFor(other, shared, 'Share');
  await expect(button(other, 'Enter email address')).toBeVisible();

  // There is no live event when a user leaves a document. The list is updated the next time it is opened.
  const own = /^Can \w+, Daniel Okafor/;
  await button(other, own).click();
  await choose(other, 'Remove yourself');
  await expect(button(other, `More actions for ${shared}`)).toBeHidden();
  await page.getByRole('tab', { name: 'People invited list' }).click();
  // Another person's row is awaited first. `toBeHidden` also passes when nothing has loaded, so on
  // its own it would prove nothing about the removed user.
  await expect(button(page, /^Can \w+, Tomás Herrera/)).toBeVisible();
  await expect(button(page, own)).toBeHidden();
});

test('administrators of a large Zurava can change the role of every member', async ({ page, openBrowser, control }) => {
  const emailOf = (index: number) => `member${index}@harborpine.example`;
  // The people have to exist before `startAs` can use member 60 below. With 60 of them, the list
  // needs more than its first page, and the test works on the last one.
  for (let index = 1; index <= 60; index++) {
    const person = { email: emailOf(index), name: `Member ${index}`, createdAt: '2021-05-01' };
    await control.post('people', { ...person, password: 'tavix', organization: { name: 'Harbor & Pine' } });
  }
  const other = await openBrowser();
  await Promise.all([startAs(page, clara, 'Harbor & Pine'), startAs(other, emailOf(60), 'Harbor & Pine')]);
  await Promise.all([openTab(page, 'Harbor & Pine'), openTab(other, 'Harbor & Pine')]);
  const reader = new DocumentSteps(other);
  await reader.open('Quay Street 14 – Floor Plans');

  await share(page, 'Quay Street 14 – Floor Plans');
  // A function rather than a fixed locator, because the role is part of the button's name and
  // changes during the test.
  const last = (role: string) => button(page, `${role}, Member 60`);
  // Scrolls to the end, where the following pages load.
  await last('Can Edit').click();
  await choose(page, 'Can view');
  await expect(page.getByText('Permission updated')).toBeVisible();
  // The list reloads and still shows everybody.
  await expect(last('Can View')).toBeVisible();
  await button(other, 'Reload').click();
  await reader.expectOpen();

  await button(page, 'More').click();
  await page.getByText('Bulk update permissions').click();
  await page.getByText('Member list').last().click();
  await button(page, /^Permission/).click();
  await choose(page, 'Can Comment');
  await button(page, 'Update').click();
  await expect(page.getByText('Permissions updated')).toBeVisible();
  await expect(other.getByText('Access has been updated')).toBeVisible();
});

test('users who have left a Zurava can get access to their former documents', async ({
  page,
  openBrowser,
  control,
}) => {
  const other = await openBrowser();
  await Promise.all([startAs(page, clara, 'Harbor & Pine'), startAs(other, daniel, 'Harbor & Pine')]);
  await openTab(page, 'Harbor & Pine');
  // The link is copied while the user is still a member. Afterwards it is the way back to the
  // document.
  const link = await copyLink(page, 'Fire Safety Report');
  await control.post('member', { email: daniel, orgUrl: 'harbor-pine' });
  await button(other, 'Ok').click();
  await openLink(other, link);
  await button(other, 'Request access').click();
  await expect(other.getByText('Request sent!')).toBeVisible();

  await share(page, 'Fire Safety Report');
  await page.getByRole('tab', { name: 'Request list' }).click();
  await button(page, 'Accept').click();
  // Nothing is clicked in the other browser after the request: the waiting page has to open the
  // document by itself once the owner accepts.
  await new DocumentSteps(other).expectOpen();
  await page.getByRole('tab', { name: 'People invited list' }).click();
  await button(page, /^Can \w+, Daniel Okafor/).click();
  await choose(page, 'Can edit');
  await expect(other.getByText('Access has been updated')).toBeVisible();
});

test('annotations and undo are kept while the share screen is open', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open(shared);
  // Waits until a stored annotation is drawn, so that the counts below start from a loaded
  // document: three annotations, and four with the rectangle.
  await expect(document.annotation('seed-frame')).toBeVisible();
  await document.chooseToolbar('Draw');
  await document.draw('Rectangle', [80, 420], [180, 500]);
  await document.expectAnnotationCount(4);
  await document.button('Share').click();
  await button(page, 'Invite others to collaborate').click();
  await expect(button(page, 'Can Comment, Daniel Okafor')).toBeVisible();
  await button(page, 'Done').click();
  await document.expectAnnotationCount(4);
  // Undo has to remove the rectangle drawn before the share screen was opened. If the viewer had
  // been rebuilt meanwhile, the annotation might survive but its undo step would not.
  await document.button('Undo').click();
  await document.expectAnnotationCount(3);
});

test('screens about a document close when it is no longer shared with the user', async ({ page, control }) => {
  // Triples the time limit, as the app is started four times.
  test.slow();
  await startAs(page, clara, 'Harbor & Pine');
  await openTab(page, 'Harbor & Pine');
  const document = 'Boathouse Café – Concept';
  const documentId = (await copyLink(page, document)).split('/').at(-1);
  for (const action of ['Share', 'File Info', 'Rename']) {
    // Access is granted anew in each round because the round before ended by taking it away: the
    // same call without a role removes it.
    await control.post('access', { email: sofia, documentId, role: 'SHARER' });
    await startAs(page, sofia, 'Castell Legal');
    await openTab(page, 'Shared with me');
    await chooseFor(page, document, action);
    // The tab being hidden shows that the screen now covers the list. Without this check, the last
    // line could pass before the screen had even opened.
    await expect(page.getByRole('tab', { name: 'Shared with me' })).toBeHidden();
    await control.post('access', { email: sofia, documentId });
    await expect(page.getByRole('tab', { name: 'Shared with me' })).toBeVisible();
  }
});

test("before a Zurava's document is shared with an outsider, the app asks and names that Zurava", async ({ page }) => {
  await startAs(page, clara, 'Harbor & Pine');
  // Stops at the warning without confirming it, so nothing is shared and the same invitation can
  // be tried twice.
  const invite = async () => {
    await button(page, 'Enter email address').click();
    await page.getByPlaceholder('Enter email address').fill(walter);
    await button(page, /^Walter Brandt/).click();
    await button(page, 'Save').click();
    await expect(page.getByText(`${walter} isn't a member of Harbor & Pine zurava`)).toBeVisible();
  };
  // The warning doesn't depend on the team that the user has seen last.
  await openTab(page, 'Teams');
  await expect(page.getByText('Facade Studies')).toBeVisible();
  await openTab(page, 'Harbor & Pine');
  await share(page, 'Boathouse Café – Concept');
  await invite();
  await button(page, 'Cancel').last().click();
  // Two steps back: the first leaves the invitation, the second the share screen. The check
  // between them keeps the second from starting too early.
  await page.goBack();
  await expect(button(page, 'Save')).toBeHidden();
  await page.goBack();

  const link = await copyLink(page, 'Boathouse Café – Concept');
  // Shows another Zurava just before the document is opened by its link. The warning must still
  // name the document's own Zurava, not this one.
  await openLink(page, 'https://app.tavix.example/zurava/castell-legal/documents/zurava');
  await expect(page.getByText('Engagement Letter')).toBeVisible();
  await openLink(page, link);
  const document = new DocumentSteps(page);
  await document.expectOpen();
  await document.button('Share').click();
  await button(page, 'Invite others to collaborate').click();
  await invite();
});
