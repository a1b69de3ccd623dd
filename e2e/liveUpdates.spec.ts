/*
 * Checks that changes made elsewhere show up in an open app without a reload, and that its
 * subscriptions follow the workspace, the session and the connection. The other side is played by
 * a second browser, by an API client from signInAt, or by the control fixture, which changes
 * members, drops connections, holds requests and emits events. Order matters throughout: a change
 * made before the app listens tests the reloading of lists, while one made afterwards tests the
 * live event.
 */
import type { Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { shared, sharedId } from './documentSteps';
import { pdfFile } from './files';
import { expect, test } from './fixtures';
import { button, chooseFor, openTab, upload } from './homeSteps';
import { clara, daniel, maya, tomas } from './people';
import { expectHome, signOut, startAs, startLiveAs } from './signIn';

/**
 * Returns only when Home shows the new workspace, so calls can follow each other directly. The
 * target is matched by the start of its button's name, which allows more text after it. It goes
 * into the pattern unescaped, so a name with special characters such as "(" or "." would need
 * escaping.
 */
async function switchTo(page: Page, from: string, to: string) {
  await page.getByText(from, { exact: true }).first().click();
  await page.getByRole('button', { name: new RegExp(`^${to}`) }).click();
  await expectHome(page, to);
}

test('live updates of a workspace end when the user switches to another or signs out', async ({ page, control }) => {
  await startAs(page, clara, 'Harbor & Pine');
  await expect.poll(() => control.subscriptionsOf(clara)).toContain('removeOrgMember');
  await switchTo(page, 'Harbor & Pine', 'Castell Legal');
  // Serves as the reference for Castell Legal. The loop below makes ten more switches and ends in
  // the same workspace, so the subscriptions must be the same again; any that a switch had left
  // open would make a difference.
  const afterFirst = await control.subscriptionsOf(clara);
  for (let round = 0; round < 5; round++) {
    await switchTo(page, 'Castell Legal', 'Harbor & Pine');
    await switchTo(page, 'Harbor & Pine', 'Castell Legal');
  }
  await expect.poll(() => control.subscriptionsOf(clara)).toEqual(afterFirst);
  await signOut(page);
  await expect.poll(() => control.subscriptionsOf(clara)).toEqual([]);
});

test("members of a Zurava see each other's changes at once, until they are removed", { tag: '@plain' }, async ({
  page,
  openBrowser,
  control,
}) => {
  const colleague = await openBrowser();
  await Promise.all([startAs(page, clara, 'Harbor & Pine'), startAs(colleague, tomas, 'Harbor & Pine')]);
  await Promise.all([openTab(page, 'Harbor & Pine'), openTab(colleague, 'Harbor & Pine')]);

  await chooseFor(colleague, 'Meeting Minutes 12 May', 'Rename');
  await colleague.getByRole('textbox').fill('Minutes of May');
  await colleague.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Minutes of May')).toBeVisible();

  // The app must reconnect by itself.
  await control.post('drop', { email: clara });
  // Clara has to be subscribed again before the colleague deletes the document. Otherwise the
  // event could be sent while nobody is listening, and the test would no longer be about the live
  // update.
  await expect.poll(() => control.subscriptionsOf(clara)).toContain('deleteOriginalDocument');
  await chooseFor(colleague, 'Minutes of May', 'Delete');
  await colleague.getByRole('button', { name: 'Remove', exact: true }).click();
  await expect(page.getByText('Minutes of May')).toBeHidden();

  await chooseFor(colleague, 'Quay Street 14 – Floor Plans', 'Share');
  await expect(colleague.getByRole('tab', { name: 'Member list' })).toBeVisible();
  // Without a team or a role, this call removes the user from the organization. It arrives while
  // the Share dialog is open, so the app has to get out of that dialog as well.
  await control.post('member', { email: tomas, orgUrl: 'harbor-pine' });
  await expect(colleague.getByText('You were removed from Harbor & Pine Zurava.')).toBeVisible();
  await colleague.getByRole('button', { name: 'Ok' }).click();
  await expectHome(colleague, 'Tomás Herrera');
});

test("a new role in a team changes what its documents' menus offer at once, and after a restart", async ({
  page,
  control,
}) => {
  await startLiveAs(page, control, daniel, 'Harbor & Pine');
  await openTab(page, 'Teams');
  const setRole = (role: string) =>
    control.post('member', { email: daniel, orgUrl: 'harbor-pine', team: 'Design Studio', role });
  // "Make a Copy" is offered in both roles, so waiting for it proves that the menu is open.
  // Without that, the check for missing actions would pass too early, since an absent button
  // counts as not visible. Going back closes the menu, so that the next call can open it again.
  const expectActions = async (areManaging: boolean) => {
    await button(page, 'More actions for Facade Studies').click();
    await expect(button(page, 'Make a Copy')).toBeVisible();
    for (const action of ['Rename', 'Move', 'Delete']) {
      await expect(button(page, action)).toBeVisible({ visible: areManaging });
    }
    await page.goBack();
  };
  await expectActions(false);
  await setRole('admin');
  await expectActions(true);
  // After the reload the role has to come from freshly loaded data, because the event that
  // announced it is over.
  await page.reload();
  await openTab(page, 'Teams');
  await expectActions(true);
  await setRole('member');
  await expectActions(false);
});

const SHARE = `mutation ($input: ShareDocumentInput!) { shareDocument(input: $input) { statusCode } }`;
const COPY = `mutation ($input: DuplicateDocumentInput!) { duplicateDocument(input: $input) { _id } }`;
const ZURAVAS = '{ orgsOfUser { organization { _id } } }';

test('documents from other users appear in the right list during an upload', { tag: '@plain' }, async ({
  page,
  control,
  service,
}) => {
  await startAs(page, clara, 'Harbor & Pine');
  const entry = (name: string) => page.getByRole('button', { name: `More actions for ${name}`, exact: true });
  // Visits all three lists once, so that they are loaded before the others make their changes. The
  // end of the test demands that no further query is sent, and a first visit later on would need
  // one.
  await openTab(page, 'Shared with me');
  await expect(page.getByText('Files shared with you will appear here.')).toBeVisible();
  await openTab(page, 'Harbor & Pine');
  await expect(entry('Fire Safety Report')).toBeVisible();
  await openTab(page, 'My Documents');
  await expect(entry('Salary Review')).toBeVisible();

  // Keeps the upload unfinished until the release below, so both documents from the colleague
  // arrive while it is running.
  await control.post('next', { name: 'uploadDocumentToPersonal', isHeld: true });
  await upload(page, [await pdfFile('Mooring fees.pdf')]);
  const uploading = page.getByRole('button', { name: 'Uploading 1 file' });
  await expect(page.getByText('Mooring fees')).toBeInViewport({ ratio: 1 });
  await uploading.click();

  const colleague = await signInAt(service, tomas);
  // Marks the place in the log from which Clara's requests are examined. Her earlier queries for
  // loading the lists don't count.
  const before = (await control.log()).at(-1)?.n;
  const [{ _id: documentId }] = await colleague.ownDocuments();
  const { orgsOfUser } = await colleague.get<{ orgsOfUser: { organization: { _id: string } }[] }>(ZURAVAS);
  await colleague.get(SHARE, { input: { documentId, emails: [clara], message: '', role: 'VIEWER' } });
  const destination = { destinationId: orgsOfUser[0].organization._id, destinationType: 'ORGANIZATION' };
  // The copy goes to the organization's list and is shown there without its extension, as
  // "Budget". The shared original keeps its name and belongs in the other list.
  await colleague.get(COPY, { input: { documentId, newDocumentData: { ...destination, documentName: 'Budget.pdf' } } });

  await openTab(page, 'Shared with me');
  await expect(entry('Sailing Trip Budget')).toBeVisible();
  await openTab(page, 'Harbor & Pine');
  await expect(entry('Budget')).toBeVisible();
  await expect(uploading).toBeVisible();
  await control.post('release');
  await openTab(page, 'My Documents');
  await expect(entry('Mooring fees')).toBeVisible();
  // The four entries include the finished upload. A shared or copied document that had slipped
  // into this list would raise the number.
  await expect(page.getByRole('button', { name: /^More actions for/ })).toHaveCount(4);
  // Only queries are forbidden, as the upload itself needs a mutation. An empty result shows that
  // the lists were updated from the events and not by loading them again.
  const asked = (await control.log(before)).filter(({ user, kind }) => user === clara && kind === 'query');
  expect(asked).toEqual([]);
});

test('documents created before the live updates connect appear as soon as they do', async ({
  page,
  control,
  service,
}) => {
  // No user is named here, and the interruption lasts ten seconds, so Maya's app starts without
  // live updates. Her list is loaded first and the form is created after that, which leaves the
  // app to catch up once it connects. The 30 seconds at the end leave room for the interruption
  // and the reconnection.
  await control.post('drop', { forMs: 10_000 });
  await startAs(page, maya, 'Maya Lindqvist');
  await expect(page.getByText('Book Club Notes', { exact: true })).toBeVisible();
  await (await signInAt(service, maya)).get('mutation { createPDFForm(input: { _id: "forms/tax" }) { documentId } }');
  await expect(page.getByText('Form', { exact: true })).toBeVisible({ timeout: 30_000 });
});

test('search results are reloaded after the connection was lost', async ({ page, control, service }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  await page.getByRole('button', { name: 'Search' }).click();
  await page.getByLabel('Search by folder or document name').fill('summer');
  const found = page.getByRole('button', { name: `More actions for ${shared}` });
  await expect(found).toBeVisible();
  // Signs in before the connection is dropped, because the interruption lasts only one second and
  // the deletion has to fall into it.
  const otherDevice = await signInAt(service, maya);
  await control.post('drop', { email: maya, forMs: 1000 });
  await otherDevice.get('mutation ($id: ID!) { deleteDocument(input: { documentId: $id }) { statusCode } }', {
    id: sharedId,
  });
  await expect(found).toBeHidden();
});

test('the server can end a session', async ({ page, control }) => {
  await startLiveAs(page, control, clara, 'Harbor & Pine');
  const people = await control.get<{ _id: string; email: string }[]>('people');
  // The event names its user by ID, so the email address has to be translated first. Both events
  // go to Clara's app, but only the second carries her own ID.
  const idOf = (email: string) => people.find((person) => person.email === email)?._id;
  await control.post('emit', { email: clara, event: 'forceLogout', payload: idOf(tomas) });
  await control.post('emit', { email: clara, event: 'forceLogout', payload: idOf(clara) });
  await expect(page.getByText('Session Expired!')).toBeVisible();
  await page.getByRole('button', { name: 'Ok' }).click();
  await expect(page.getByText('Session Expired!')).toBeHidden();
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
});
