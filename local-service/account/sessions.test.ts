/*
 * Tests how sessions live and end: renewal, expiry, signing out, deactivated accounts and the
 * limits on return URLs. The service runs in the test's own process, so the tests can reach into
 * its sessions and database to create states that a client can't, and then look at the result
 * through requests. Tests that end a session or spoil a header sign in someone else, since Maya's
 * session is shared.
 */
import type { Person } from '../database/records';
import { type TestApp, TestService } from '../testing/TestApp';

const verify = 'query { verifyToken(input: { timezoneOffset: 0 }) { token user { email } } }';
const orgs = '{ orgsOfUser { role } }';
let running: TestService;
let maya: TestApp;

beforeAll(async () => {
  running = await TestService.start();
  maya = await running.signIn('maya.lindqvist@fernhill.example');
});
afterAll(() => running.service.close());

const codeOf = async (app: TestApp, query: string) => (await app.request(query)).errors?.[0].extensions.code;

test('accepts an expired access token with a valid refresh token, except in verifyToken', async () => {
  // The refresh token stays valid, so ordinary queries go on working. `verifyToken` reports the
  // expiry, which gives the client a reason to renew.
  running.service.sessions.expireAccessTokensOf(maya.id);
  expect(await codeOf(maya, orgs)).toBeUndefined();
  expect(await codeOf(maya, verify)).toBe('token_expired');
});

test('accepts a used refresh token again only within a few seconds', async () => {
  const answer = await (await maya.renew()).json();
  expect(answer).toMatchObject({ userData: { email: 'maya.lindqvist@fernhill.example' } });
  expect((await maya.renew()).status).toBe(200);
  // Eleven seconds ahead is beyond the period in which a used token is accepted again. The time is
  // computed before `Date.now` is replaced.
  const later = Date.now() + 11_000;
  const clock = jest.spyOn(Date, 'now').mockReturnValue(later);
  expect((await maya.renew()).status).toBe(401);
  // Otherwise the tests below would run with the clock standing still.
  clock.mockRestore();
});

test('rejects a wrong x-mb header', async () => {
  const ingrid = await running.signIn('ingrid.solberg@harborpine.example');
  // Only this header changes after a regular sign-in, so the rejection must come from it.
  ingrid.headers['x-mb'] = '$2a$10$abcdefghijklmnopqrstuuJ1pZ8w1G7fJ0kQm8cF6yq0d1rj5mW3K';
  expect(await codeOf(ingrid, orgs)).toBe('unauthorized');
});

test('closes the socket of an ended session, and rejects its requests', async () => {
  const tomas = await running.signIn('tomas.herrera@harborpine.example');
  const socket = await tomas.connect();
  // Listens before the session ends, so the disconnection can't be missed.
  const closed = new Promise((resolve) => socket.on('disconnect', resolve));
  running.service.sessions.endAllOf(tomas.id);
  await closed;
  expect(await codeOf(tomas, orgs)).toBe('unauthorized');
  await tomas.close();
});

test('ends only the session that signs out, not the other sessions of the user', async () => {
  // Two sign-ins of the same person give two separate sessions.
  const [phone, tablet] = await Promise.all([1, 2].map(() => running.signIn('sofia.castell@castell.example')));
  const signOut = (token: string) =>
    fetch(`${running.url}/identity/end-session`, {
      method: 'POST',
      body: new URLSearchParams({ id_token_hint: token }),
    });
  // A token signed for another purpose must not work as a sign-out hint, even though it names the
  // right user. The phone's session has to survive the attempt.
  const uploadToken = running.service.signedTokens.sign('upload', { sub: phone.id });
  expect((await signOut(uploadToken)).status).toBe(400);
  expect(await codeOf(phone, orgs)).toBeUndefined();
  expect((await signOut(phone.idToken)).status).toBe(204);
  expect(await codeOf(phone, orgs)).toBe('unauthorized');
  expect(await codeOf(tablet, orgs)).toBeUndefined();
});

test('rejects a sign-in code if the account was deactivated since', async () => {
  const { database, sessions } = running.service;
  const walter = database.personByEmail('walter.brandt@mailbox.example') as Person;
  // The code is issued while the account is still active, so the failure below shows that the
  // account is checked again when the code is exchanged.
  const code = sessions.issueCode(walter, 'tavix://login');
  walter.deletedAt = Date.now();
  const signIn = `{ signinWithTavix(code: "${code}", timezoneOffset: 0, redirectUri: "tavix://login") { token } }`;
  expect(await codeOf(running.visitor(), signIn)).toBe('user_not_found');
});

// One URL is a website that isn't local, the other a scheme that runs code. Both fail before a
// sign-in page is shown.
test.each(['https://evil.example/login', 'javascript:alert(1)'])('sends no sign-in code to %s', async (url) => {
  const query = new URLSearchParams({ redirect_uri: url, client_id: 'tavix-mobile' });
  expect((await fetch(`${running.url}/identity/authorize?${query}`)).status).toBe(400);
});
