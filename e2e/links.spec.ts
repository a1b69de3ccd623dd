/*
 * Follows links of several kinds (copied, list, invitation, cloud drive and email links) and
 * checks which screen each one ends on, also when a sign-in, another account or an unsaved file
 * comes in between. Links arrive in two ways: page.goto loads the app anew, while follow and
 * openLink post a message to the app that is already running. The control fixture sets up the
 * state on the service, such as an expired session, and its request log shows what the app asked
 * for. Steps within a test build on each other, because the account, the open document and the
 * stored session carry over.
 */
import type { Page } from '@playwright/test';
import { DocumentSteps, shared, sharedId } from './documentSteps';
import { pdfFile } from './files';
import { expect, test } from './fixtures';
import { button, copyLink, killAndRestart, openLink, share } from './homeSteps';
import { clara, daniel, ingrid, leo, maya, priya, walter } from './people';
import { expectHome, revokeSession, signIn, signOut, start, startAs, startLiveAs } from './signIn';

/**
 * Hands the link to the running app without loading a page, so an open document or dialog is still
 * there when it arrives. The path must come without a leading slash, because the base already ends
 * with one. Callers turn a pathname such as "/a/42" into "a/42" with slice(1).
 */
const follow = (page: Page, path: string) => openLink(page, `https://app.tavix.example/${path}`);

test('a copied link opens its document once, also after a sign-in or the onboarding', async ({
  page,
  openBrowser,
  control,
}) => {
  test.slow();
  await startAs(page, maya, 'Maya Lindqvist');
  const link = await copyLink(page, shared);
  const other = await copyLink(page, 'Lisbon Itinerary');
  await control.post('access', { email: priya, documentId: link.split('/').at(-1), role: 'VIEWER' });
  const colleague = await openBrowser();
  const document = new DocumentSteps(colleague);

  await colleague.goto(`${link}?transitions=off`);
  await signIn(colleague, ingrid);
  await document.expectOpen();
  await document.leave();
  await expectHome(colleague, 'Harbor & Pine');
  // A reload would follow the link again if the address or the storage still held it. Landing on
  // Home a second time shows that the link has been used up.
  await colleague.reload();
  await expectHome(colleague, 'Harbor & Pine');
  expect(await colleague.evaluate(() => location.pathname)).toBe('/');
  await signOut(colleague);

  await colleague.goto(link);
  await signIn(colleague, priya);
  // Three onboarding screens lie between the sign-in and the document. The link isn't opened again
  // after them, so the app has to remember it all the way.
  await button(colleague, 'Join').click();
  await button(colleague, 'Get Started').click();
  await button(colleague, 'Maybe later').click();
  await document.expectOpen();

  const mine = new DocumentSteps(page);
  await mine.open(shared);
  // The first link points to the document that is already open, the second to another one. A click
  // fails if several buttons match, so a second dialog with its own Cancel button would be noticed
  // here.
  await follow(page, new URL(link).pathname.slice(1));
  await follow(page, new URL(other).pathname.slice(1));
  await button(page, 'Cancel').click();
  await expect(page.getByText('Confirm navigation')).toBeHidden();
  await mine.expectOpen();
  await follow(page, new URL(other).pathname.slice(1));
  // This link leads to the open document, so it must not cancel the previous link.
  await follow(page, new URL(link).pathname.slice(1));
  await button(page, 'Confirm').click();
  // The previous document stays visible until this request has been sent.
  await expect
    .poll(async () => (await control.log()).findLast(({ name, user }) => name === 'document' && user === maya)?.input)
    .toEqual({ documentId: other.split('/').at(-1) });
  await mine.expectOpen();

  // The saved session has expired.
  await control.post('expire', { email: maya, revoked: true });
  await page.goto(link);
  await button(page, 'Continue').click();
  await mine.expectOpen();
});

test("a link to a list opens that list, or shows why it can't", async ({ page, control }) => {
  test.slow();
  // The selected tab alone could show before its content has loaded. The name of a document from
  // that list proves that the right entries have arrived, too.
  const expectList = async (workspace: string, tab: string, document: string) => {
    await expectHome(page, workspace);
    await expect(page.getByRole('tab', { name: tab, selected: true })).toBeVisible();
    await expect(page.getByText(document, { exact: true })).toBeVisible();
  };
  await control.post('people', {
    email: 'ada.quinn@fernhill.example',
    name: 'Ada Quinn',
    password: 'tavix',
    paymentType: 'PREMIUM',
    organization: { name: 'Harbor & Pine' },
  });
  await startAs(page, 'ada.quinn@fernhill.example', 'Ada Quinn');
  // This setting stays in force until it is set back to 0 further down, so the list links in
  // between are followed while the service is slow.
  await control.post('slow', { maxMs: 800 });
  await follow(page, 'zurava/harbor-pine/documents/zurava');
  await expectList('Harbor & Pine', 'Harbor & Pine', 'Client Brief Ferreira');
  await signOut(page);

  await signIn(page, clara);
  await expectHome(page, 'Harbor & Pine');
  await page.getByRole('tab', { name: 'Settings' }).click();
  await follow(page, 'zurava/harbor-pine/documents/personal');
  // Sent right after the previous link, without waiting for it. The later link has to win, even if
  // the slow answers for the first one are still on their way.
  await follow(page, 'zurava/castell-legal/documents/zurava');
  await expectList('Castell Legal', 'Castell Legal', 'Engagement Letter');
  await control.post('slow', { maxMs: 0 });
  await follow(page, 'zurava/no-such/documents/zurava');
  await expect(page.getByText('Page not found')).toBeVisible();
  await button(page, 'Go to Document list').click();
  await signOut(page);

  await signIn(page, walter);
  await expectHome(page, 'Walter Brandt');
  // Walter is offered another account instead of the list. The link isn't followed again after
  // Ingrid has signed in, so it must outlast the change of accounts.
  await follow(page, 'zurava/harbor-pine/documents/zurava');
  await button(page, 'Use another account').click();
  await signIn(page, ingrid);
  await expectList('Harbor & Pine', 'Harbor & Pine', 'Client Brief Ferreira');
});

test('an invitation link adds only the invited user to the Zurava', async ({ page, control }) => {
  test.slow();
  const { link } = await control.post<{ link: string }>('invite', { email: walter, orgUrl: 'harbor-pine' });
  // The invitation link already has a query string, so the option is added with "&". A copied
  // document link has none and takes "?" instead.
  await page.goto(`${link}&transitions=off`);
  await signIn(page, maya);
  await expect(page.getByText(`This invitation was sent to ${walter}`)).toBeVisible();
  await button(page, 'Ok').click();
  // The identity provider must ask for credentials again instead of reusing the previous sign-in.
  await signIn(page, walter);
  await expectHome(page, 'Harbor & Pine');
  // The reload shows that the membership is stored and not just displayed. The token must have
  // left the address by then, or it would be read again on a reload and passed on with a copied
  // address.
  await page.reload();
  await expectHome(page, 'Harbor & Pine');
  expect(await page.evaluate(() => location.href)).not.toContain('token');
});

test('a new user who signs in to keep an open file accepts the invitation, too', async ({ page, control }) => {
  test.slow();
  const { link } = await control.post<{ link: string }>('invite', { email: leo, orgUrl: 'harbor-pine' });
  await start(page);
  await expect(button(page, 'Sign in')).toBeVisible();
  await share(page, await pdfFile('Boat licence.pdf'));
  let document = new DocumentSteps(page);
  await document.expectOpen();
  await openLink(page, link);
  // The file is open without an account and would be lost by leaving it, so confirming the
  // invitation leads to a warning first. The app is killed while that warning is showing, which
  // means that both the file and the invitation have to come back from storage.
  await button(page, 'Confirm').click();
  await expect(page.getByText('Changes not saved')).toBeVisible();
  // The phone ends the app while the user reads their mail.
  page = await killAndRestart(page);
  // The steps are tied to the page they were created with. After the restart that page is closed,
  // so they have to be created again for the new one.
  document = new DocumentSteps(page);
  await document.expectOpen();
  await document.leave();
  await button(page, 'Sign in').last().click();
  await signIn(page, leo);
  await button(page, 'Confirm').click();
  await expectHome(page, 'Harbor & Pine');
  await expect(page.getByText('Boat licence', { exact: true })).toBeVisible({ timeout: 20_000 });
  // The invitation has to bring the new user into the existing organization. A request to create
  // one would mean that the app had treated the sign-in as an ordinary registration.
  expect((await control.log()).filter(({ name }) => name === 'createOrganization')).toEqual([]);
});

test('a link that arrives over a file without an account asks to sign in, then opens its document', async ({
  page,
  openBrowser,
}) => {
  test.slow();
  const owner = await openBrowser();
  await startAs(owner, maya, 'Maya Lindqvist');
  const link = await copyLink(owner, shared);
  await start(page);
  await expect(button(page, 'Sign in')).toBeVisible();
  await share(page, await pdfFile('Boat licence.pdf'));
  const document = new DocumentSteps(page);
  await document.expectOpen();
  await openLink(page, link);
  await expect(page.getByRole('dialog', { name: 'Sign in' })).toBeVisible();
  await signIn(page, ingrid);
  await button(page, 'Confirm').click();
  // A check for an open document would already pass with the file that was there before. This
  // annotation belongs to the linked document and tells the two apart.
  await expect(document.annotation('seed-frame')).toBeVisible({ timeout: 20_000 });
  await document.leave();
  await expect(page.getByText('Boat licence', { exact: true })).toBeVisible({ timeout: 20_000 });
});

test('a sign-in link from a cloud drive works once, even if another user is signed in', async ({ page, control }) => {
  test.slow();
  await startAs(page, maya, 'Maya Lindqvist');
  const documentId = (await copyLink(page, shared)).split('/').at(-1);
  await signOut(page);
  await signIn(page, walter);
  await expectHome(page, 'Walter Brandt');
  const { link } = await control.post<{ link: string }>('hand-over', { email: maya, documentId });
  await page.goto(link);
  await expect(page.getByText('Wrong account')).toBeVisible();
  await button(page, 'Switch account').click();
  await new DocumentSteps(page).expectOpen();
  // The same link a second time no longer opens the document, but leads to the Home of the user
  // who is signed in by now.
  await page.goto(link);
  await expectHome(page, 'Maya Lindqvist');

  await control.post('expire', { email: maya, revoked: true });
  await page.reload();
  await expect(page.getByText('Still with us?')).toBeVisible();
  const other = await control.post<{ link: string }>('hand-over', { email: daniel, documentId });
  await follow(page, other.link.slice(other.link.indexOf('viewer/')));
  await new DocumentSteps(page).expectOpen();
  await expect(page.getByText('Still with us?')).toBeHidden();
});

test('a sign-in link from a cloud drive takes no file to its account unless the user agrees', async ({
  page,
  control,
}) => {
  test.slow();
  // Requests a new link on each call, because such a link works only once. It reads the variable
  // page when it is called, so it also works with the page that replaces the first one after the
  // restart.
  const followDriveLink = async () => {
    const { link } = await control.post<{ link: string }>('hand-over', { email: daniel, documentId: sharedId });
    await follow(page, link.slice(link.indexOf('viewer/')));
  };
  const uploads = async () => (await control.log()).filter(({ name }) => name === 'uploadDocumentToPersonal').length;
  // Bound to the first page. After the restart this locator still refers to the closed page, which
  // is why the later check builds its own.
  const prompt = page.getByText(`Sign in as ${daniel}?`);
  const document = new DocumentSteps(page);
  await start(page);
  await expect(button(page, 'Sign in')).toBeVisible();
  await share(page, await pdfFile('Private.pdf'));
  await document.expectOpen();
  await followDriveLink();
  await button(page, 'Cancel').click();
  await expect(prompt).toBeHidden();

  // Opened a second time, the file isn't in the list of waiting files any more.
  page = await killAndRestart(page);
  await new DocumentSteps(page).expectOpen();
  await followDriveLink();
  await expect(page.getByText(`Sign in as ${daniel}?`)).toBeVisible();
  // While the question is open, the service must not have received a single request in Daniel's
  // name. The upload may start only after the button below has been pressed.
  expect((await control.log()).filter(({ user }) => user === daniel)).toEqual([]);
  await page.getByRole('button', { name: 'Sign in', exact: true }).last().click();
  await expect.poll(uploads).toBe(1);
});

test('email links open their document, and unknown links open Home', async ({ page, control }) => {
  test.slow();
  await startAs(page, maya, 'Maya Lindqvist');
  const path = new URL(await copyLink(page, shared)).pathname.slice(1);
  // Remembers the number of the latest log entry, or 0 for an empty log, so that the check below
  // looks only at requests caused by the email link.
  const last = (await control.log()).at(-1)?.n ?? 0;
  await page.goto(`/?$deeplink_path=${encodeURIComponent(path)}`);
  await new DocumentSteps(page).expectOpen();
  const opened = (await control.log(last)).filter(({ name }) => name.includes('appOpen'));
  // Searches the whole entry as text, wherever the value is nested. The quotes belong to the
  // pattern, so a longer word such as "emails" doesn't match.
  expect(JSON.stringify(opened)).toContain('"email"');
  await page.reload();
  await expectHome(page, 'Maya Lindqvist');

  // The saved session has expired. After signing in again, the app must follow the link.
  await control.post('expire', { email: maya, revoked: true });
  // The answer to the next request of this name gets lost. The Requests tab must open
  // nevertheless.
  await control.post('next', { name: 'getShareInviteByEmailList', losesAnswer: true });
  await page.goto(`/${path}?action=request_access`);
  await button(page, 'Continue').click();
  await expect(page.getByRole('tab', { name: /Requests/, selected: true })).toBeVisible();
  await follow(page, 'viewer/guest/abc');
  await expect(page.getByText('Enable Google sign-in')).toBeVisible();
  // The first address ends in the middle of a three-byte UTF-8 character, for which
  // decodeURIComponent throws an error. The others hold an unusable token and an unknown path.
  for (const nowhere of ['/%E0%A4', '/?token=broken', '/blog/news']) {
    await page.goto(nowhere);
    await expectHome(page, 'Maya Lindqvist');
  }
});

test('using a tool after the session has ended asks the user to sign in, and keeps the document', async ({
  page,
  control,
}) => {
  test.slow();
  await startLiveAs(page, control, clara, 'Harbor & Pine');
  // Copied now, because the menu for it is on Home and the session is still valid. The link is
  // needed only after the new sign-in.
  const link = new URL(await copyLink(page, 'Notes for Monday'));
  const document = new DocumentSteps(page);
  await document.open('Salary Review');
  await document.chooseToolbar('Draw');
  await document.chooseTool('Ellipse');
  await revokeSession(page, control, clara);

  const offer = page.getByRole('dialog', { name: 'Sign in' });
  await document.drag([100, 300], [200, 400]);
  await offer.getByRole('button', { name: 'Close' }).click();
  await document.button('Rectangle').click();
  await expect(offer.getByText('seconds')).toBeVisible();
  await signIn(page, clara);
  await document.expectOpen();
  await document.chooseToolbar('Draw');
  await document.draw('Rectangle', [100, 300], [200, 400]);
  // Only the rectangle counts. The drag with the ellipse tool after the end of the session must
  // not have left an annotation behind.
  await document.expectAnnotationCount(1);

  await follow(page, link.pathname.slice(1));
  await button(page, 'Confirm').click();
  await expect
    .poll(async () => (await control.log()).findLast(({ name, user }) => name === 'document' && user === clara)?.input)
    .toEqual({ documentId: link.pathname.split('/').at(-1) });
  await document.expectOpen();
  await document.leave();
  await expectHome(page, 'Harbor & Pine');
  // Loads the document afresh, so the rectangle has to come from what was saved after the sign-in
  // and not from memory.
  await page.reload();
  await document.open('Salary Review');
  await document.expectAnnotationCount(1);
});
