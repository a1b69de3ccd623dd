/*
 * Tests how a session starts, is renewed, expires and ends, in one tab or in two that share their
 * storage. Most tests plan faults through the control of the service, trigger requests by a reload
 * or a return to the tab, and then judge by the screen and by the log of requests. A fault waits
 * for the next request of its name, so it has to be planned after earlier requests of that name
 * are done. Likewise, the number of the last log entry is taken just before the step in question,
 * so that only later requests count.
 */
import type { Page } from '@playwright/test';
import { DocumentSteps } from './documentSteps';
import { pdfFile } from './files';
import { type Control, expect, test } from './fixtures';
import { button, setHidden, share } from './homeSteps';
import { clara, maya, sofia } from './people';
import { expectHome, signIn, signOut, start, startAndSignIn, startAs, startLiveAs } from './signIn';

/**
 * Lists the names of the requests logged after the entry with the given number, repeated ones
 * included. With 0, it covers the whole log.
 */
const namesSince = async (control: Control, after: number) => (await control.log(after)).map(({ name }) => name);
/**
 * Gives 0 for an empty log, which namesSince understands as the beginning.
 */
const lastEntry = async (control: Control) => (await control.log()).at(-1)?.n ?? 0;

const refuseToken = (control: Control, name: string) => control.post('next', { name, code: 'token_expired' });

/** Collects the `x-mb` headers of all further requests. */
function collectXmb(page: Page) {
  // A set, so equal values collapse. A size of 1 means that all requests which had the header sent
  // the same value, before and after a reload.
  const values = new Set<string>();
  page.on('request', (request) => {
    const value = request.headers()['x-mb'];
    if (value) values.add(value);
  });
  return values;
}

/**
 * Hides the page and shows it again, in this order, as if the user had switched to another app for
 * a moment.
 */
async function leaveAndReturn(page: Page) {
  for (const isHidden of [true, false]) await setHidden(page, isHidden);
}

test('a reload checks the session once and keeps it', async ({ page, control }) => {
  const values = collectXmb(page);
  await startAndSignIn(page, clara, 'Harbor & Pine');
  const last = await lastEntry(control);
  await page.reload();
  await expectHome(page, 'Harbor & Pine');
  // The lists have to be requested before the checks are counted. Counting right after the reload
  // could miss a second check that comes later.
  await expect.poll(() => namesSince(control, last)).toContain('getOrganizationDocuments');
  expect((await namesSince(control, last)).filter((name) => name === 'verifyToken')).toHaveLength(1);
  expect([...values]).toHaveLength(1);
});

test('a rejected access token is renewed once, and the lists still load', async ({ page, control }) => {
  await startAndSignIn(page, clara, 'Harbor & Pine');
  // Wait for the check after signing in. The planned fault is meant for the one after the reload.
  await expect.poll(() => namesSince(control, 0)).toContain('verifyToken');
  const last = await lastEntry(control);
  await refuseToken(control, 'verifyToken');
  await page.reload();
  await expectHome(page, 'Harbor & Pine');
  await expect.poll(() => namesSince(control, last)).toContain('getOrganizationDocuments');
  // One renewal is enough for the whole start. More would mean that requests which need a new
  // token don't share it.
  expect((await namesSince(control, last)).filter((name) => name === '/auth/get-refresh-token')).toHaveLength(1);
});

test('a list that is always rejected can be loaded again, and starts no endless session checks', async ({
  page,
  control,
}) => {
  // Two rejections in a row are enough to bring up the error with its button. The list that loads
  // after the click is the third attempt at the earliest.
  await control.post('next', { name: 'getDocuments', code: 'unauthorized', times: 2 });
  await startAs(page, maya, 'Maya Lindqvist');
  await button(page, 'Try again').click();
  await expect(page.getByText('Home Insurance Policy', { exact: true })).toBeVisible();
  // Counts from the beginning of the log, so the check at the start is included. If each rejection
  // started another check and each check another attempt, there would be no fixed number.
  expect((await namesSince(control, 0)).filter((name) => name === 'verifyToken')).toHaveLength(2);
});

test('a file shared after the session has expired opens once the user signs in again', async ({ page, control }) => {
  await startAndSignIn(page, clara, 'Harbor & Pine');
  // Both the check and the renewal that follows it are refused, so the app has no way left to keep
  // the session and must ask the user.
  await refuseToken(control, 'verifyToken');
  // Some servers only say it with the status.
  await control.post('next', { name: '/auth/get-refresh-token', httpStatus: 401 });
  await page.reload();
  await share(page, await pdfFile('Handed over.pdf'));
  await expect(page.getByText('Still with us?')).toBeVisible();
  // Holds back the upload until the release below. The document therefore has to open from the
  // shared file itself, before the service has stored it.
  await control.post('next', { name: 'uploadDocumentToPersonal', isHeld: true });
  // The user is still signed in to the identity provider, which redirects back immediately.
  await page.getByRole('button', { name: 'Continue' }).click();
  const document = new DocumentSteps(page);
  await document.expectOpen();
  await expect(page.getByText('Still with us?')).toBeHidden();

  // Drawing must go on without interruption when the upload has finished.
  await document.chooseToolbar('Draw');
  await document.chooseTool('Ellipse');
  await control.post('release');
  await expect(page.getByText(/Document has been saved to/)).toBeVisible({ timeout: 30_000 });
  await document.expectOpen();
  // The tool is still selected, so the document wasn't loaded again when the upload gave it its
  // place on the service.
  await expect(document.button('Ellipse')).toHaveAttribute('aria-pressed', 'true');
  await document.leave();
  await expectHome(page, 'Harbor & Pine');
  await expect(page.getByText('Handed over', { exact: true })).toBeVisible();
});

test('simultaneous token renewals in one or two tabs keep the session', async ({ page, context, control }) => {
  test.slow();
  await startAndSignIn(page, clara, 'Harbor & Pine');
  const other = await context.newPage();
  await start(other);
  await expectHome(other, 'Harbor & Pine');
  const renewals = async (after: number) =>
    (await namesSince(control, after)).filter((name) => name === '/auth/get-refresh-token').length;
  for (let round = 0; round < 2; round += 1) {
    const last = await lastEntry(control);
    // Three refusals for the three returns below, two in the first tab and one in the other. They
    // make several parts of the app want a new token at the same time.
    await control.post('next', { name: 'verifyToken', code: 'token_expired', times: 3 });
    // The delay keeps the first renewal open for 300 ms, long enough for the others to run into
    // it.
    await control.post('next', { name: '/auth/get-refresh-token', delayMs: 300 });
    await Promise.all([leaveAndReturn(page), leaveAndReturn(page), leaveAndReturn(other)]);
    // At least one renewal must have been requested. Otherwise, the round would pass without
    // having tested anything.
    await expect.poll(() => renewals(last)).toBeGreaterThan(0);
  }
  // A reload makes each tab start from the stored session. If one tab had overwritten it with a
  // token that is no longer valid, the prompt would appear now.
  for (const tab of [page, other]) {
    await tab.reload();
    await expectHome(tab, 'Harbor & Pine');
    await expect(tab.getByText('Still with us?')).toBeHidden();
  }
});

test('a user who signs in after another sees none of their data', async ({ page, control }) => {
  // These accounts are created just for this test, with names and documents distinctive enough to
  // be searched for in the whole page.
  const ana = { email: 'ana.reyes@tidewater.example', name: 'Ana Reyes', documents: ['Harvest budget.pdf'] };
  const ben = { email: 'ben.osei@lowfield.example', name: 'Ben Osei', documents: ['Rowing plan.pdf'] };
  for (const person of [ana, ben]) {
    await control.post('people', { ...person, password: 'secret one', createdAt: '2021-05-01' });
  }
  const secrets = new Set<string>();
  const reports: string[] = [];
  page.on('request', (request) => {
    const { authorization = '', refreshtoken = '', 'x-mb': xmb = '' } = request.headers();
    // Without its prefix, the token can also be found where it is stored or reported on its own.
    for (const value of [authorization, refreshtoken, xmb]) if (value) secrets.add(value.replace('Bearer ', ''));
    if (request.url().endsWith('/telemetry')) reports.push(request.postData() ?? '');
  });

  await start(page);
  await signIn(page, ana.email, 'secret one');
  await expectHome(page, ana.name);
  await expect(page.getByText('Harvest budget', { exact: false })).toBeVisible();
  // Taken while the first user is signed in, because signing out may clear the storage. Spreading
  // turns each storage into a plain object, so that all its keys and values end up in the text.
  const stored = await page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }, location.href]));
  await signOut(page);
  const connections = async () => (await control.get<{ email: string }[]>('connections')).map(({ email }) => email);
  // The service itself must have lost the connection of the first user. Otherwise, that user's
  // live updates could still reach the page of the second.
  await expect.poll(connections).not.toContain(ana.email);

  await signIn(page, ben.email, 'secret one');
  await expectHome(page, ben.name);
  await expect(page.getByText('Rowing plan', { exact: false })).toBeVisible();
  await expect(page.getByText(/Ana Reyes|Harvest budget/)).toHaveCount(0);
  await page.reload();
  await expectHome(page, ben.name);

  // Guards the loop below, which would pass with an empty set. A single request contributes three
  // values at most, so more than three can't come from one request alone.
  expect(secrets.size).toBeGreaterThan(3);
  for (const secret of secrets) {
    expect(stored).not.toContain(secret);
    expect(reports.join()).not.toContain(secret);
  }
});

test('the session prompt over an open document can be answered', { tag: '@plain' }, async ({
  page,
  control,
  isPlain,
}) => {
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open('Home Insurance Policy');
  const last = await lastEntry(control);
  // The session ends before the connection is dropped, so the app meets the expired session when
  // it tries to connect again, with the document still open.
  await control.post('expire', { email: maya, revoked: true });
  await control.post('drop', { email: maya });
  await expect(page.getByText('Still with us?')).toBeVisible({ timeout: 20_000 });
  // With such backends, this request is rejected after the sign-out, which must not count as lost access.
  if (isPlain) await expect.poll(() => namesSince(control, last)).toContain('document');
  await button(page, 'Continue').click();
  await expect(page.getByText('Still with us?')).toBeHidden();
  // The document must not be treated as one whose permissions have changed. It stays open behind
  // the prompt and can be used again after signing in.
  await expect(page.getByText('Access has been updated')).toBeHidden();
  await document.expectOpen();
});

test('two tabs sign out and in together', async ({ page, context }) => {
  await startAndSignIn(page, clara, 'Harbor & Pine');
  const other = await context.newPage();
  await start(other);
  await expectHome(other, 'Harbor & Pine');
  // An open menu lies above the page, so it could remain visible after the page below has changed
  // to the sign-in. It has to close too.
  await other.getByRole('button', { name: 'More actions' }).first().click();
  const menu = other.getByText('Rename', { exact: true });
  await expect(menu).toBeVisible();
  await signOut(page);
  await expect(other.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
  await expect(menu).toBeHidden();
  await other.reload();
  await signIn(other, sofia);
  // The first tab was not touched since it signed out. It has to follow the sign-in of the other
  // tab, even though this is a different user.
  for (const tab of [other, page]) await expectHome(tab, 'Castell Legal');
});

test('a suspended tab switches to the user who has signed in meanwhile', async ({ page, context }) => {
  await startAndSignIn(page, maya, 'Maya Lindqvist');
  await new DocumentSteps(page).open('Book Club Notes');
  const other = await context.newPage();
  await start(other);
  await expectHome(other, 'Maya Lindqvist');
  const sleeper = await context.newCDPSession(page);
  // A frozen page runs no code, so it misses both the sign-out and the sign-in of the other tab.
  // It has to compare its user with the stored session when it wakes up.
  await sleeper.send('Page.setWebLifecycleState', { state: 'frozen' });
  await signOut(other);
  await signIn(other, sofia);
  await expectHome(other, 'Castell Legal');
  await sleeper.send('Page.setWebLifecycleState', { state: 'active' });
  await expectHome(page, 'Castell Legal');
  // Shows that the tab which woke up hasn't written its old session back over the new one.
  await other.reload();
  await expectHome(other, 'Castell Legal');
});

test('the session prompt closes if the user signs in again in another tab', async ({ page, context, control }) => {
  await startLiveAs(page, control, clara, 'Harbor & Pine');
  const last = await lastEntry(control);
  const other = await context.newPage();
  await start(other);
  // Waits until the start of the second tab shows up in the log. An event sent earlier might reach
  // only the first tab.
  await expect.poll(() => namesSince(control, last)).toContain('userLogin');
  await control.post('emit', { email: clara, event: 'userLogout' });
  const question = 'Still with us?';
  for (const tab of [page, other]) await expect(tab.getByText(question)).toBeVisible();
  await other.getByRole('button', { name: 'Sign out' }).click();
  await signIn(other, clara);
  await expect(page.getByText(question)).toBeHidden();
  await expectHome(page, 'Harbor & Pine');
});

test('a loading document closes when another tab signs out', async ({ page, context, control }) => {
  await startAndSignIn(page, clara, 'Harbor & Pine');
  const other = await context.newPage();
  await start(other);
  await expectHome(other, 'Harbor & Pine');
  // The document can't finish loading as long as its request is held, so the sign-out is certain
  // to happen during loading.
  await control.post('next', { name: 'document', isHeld: true });
  await page.getByText('Salary Review', { exact: true }).click();
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toBeVisible();
  await signOut(other);
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
});

test('users can try again after closing the sign-in page', async ({ page }) => {
  await start(page);
  const opened = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await (await opened).close();
  await signIn(page, clara);
  await expectHome(page, 'Harbor & Pine');
});

test('two quick taps leave only one sign-in page open', async ({ page, context }) => {
  await start(page);
  const opened: Page[] = [];
  context.on('page', (popup) => opened.push(popup));
  // Within this test, this hides the imported helper of the same name.
  const button = page.getByRole('button', { name: 'Sign in', exact: true });
  await button.click();
  await button.click();
  await expect.poll(() => opened.length).toBe(2);
  // The first sign-in page must have been closed and the second kept. Signing in there shows that
  // the app listens to the page that is left.
  await expect.poll(() => context.pages()).toEqual([page, opened[1]]);
  await opened[1].getByLabel('Email').fill(maya);
  await opened[1].getByLabel('Password').fill('tavix');
  await opened[1].getByRole('button', { name: 'Sign in', exact: true }).click();
  await expectHome(page, 'Maya Lindqvist');
});

test('a rejected sign-in can be repeated at once', async ({ page, control }) => {
  await start(page);
  await control.post('next', { name: 'signinWithTavix', code: 'internal_error', statusCode: 500 });
  await signIn(page, clara);
  await page.getByRole('button', { name: 'Ok' }).click();
  // While the app is still busy, another click might have no effect.
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toHaveCount(0);
  // No credentials are entered this time. The identity provider still knows the user from the
  // first attempt.
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await expectHome(page, 'Harbor & Pine');
});

// Creates one test for requests that get no answer and one for requests that get an error, since
// an app may handle these in different places.
for (const [what, fate] of [
  ['lost', { drop: true }],
  ['rejected', { code: 'internal_error', statusCode: 500 }],
] as const) {
  test(`the documents load even if the first requests are ${what}`, async ({ page, control }) => {
    const spoilStart = async () => {
      for (const name of ['verifyToken', 'getOrganizationByUrl']) await control.post('next', { name, ...fate });
    };
    const expectDocuments = () => expect(page.getByText('Salary Review')).toBeVisible({ timeout: 20_000 });
    await start(page);
    // Planned only after the start page has loaded, so that the faults hit the requests that
    // follow the sign-in. They are used up by then and have to be planned again for the reload.
    await spoilStart();
    await signIn(page, clara);
    await expectDocuments();
    await spoilStart();
    await page.reload();
    await expectDocuments();
    await expect(page.getByText('Internal Server Error')).toBeHidden();
  });
}

test('users can sign in, see their documents and sign out with slow responses', async ({ page, control }) => {
  await control.post('slow', { maxMs: 2000 });
  await startAndSignIn(page, clara, 'Harbor & Pine');
  await expect(page.getByText('Salary Review')).toBeVisible();
  await signOut(page);
  // No late response may leave the loading indicator behind after the sign-out.
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toHaveCount(0);
  await control.post('slow', { maxMs: 0 });
});

test('a failed sign-out shows an error message and keeps the user signed in', async ({ page, control }) => {
  await startAndSignIn(page, clara, 'Harbor & Pine');
  await control.post('next', { name: '/identity/end-session', statusCode: 500, times: 3 });
  await page.getByRole('tab', { name: 'Settings' }).click();
  await page.getByText('Sign Out', { exact: true }).click();
  await expect(page.getByText('You could not be signed out. Please try again!')).toBeVisible();
  await page.getByRole('button', { name: 'Ok' }).click();
  // Signing out again is only possible from the settings of a user who is still signed in, so this
  // also proves that the failed attempt kept the session.
  await signOut(page);
});
