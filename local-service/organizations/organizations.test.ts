/*
 * Tests the rules for new Zuravas, the search for people to invite and the login tickets by
 * sending requests to a running service. All tests share this service and two signed-in apps, so
 * records made by one test are still there in the next.
 */
import { type TestApp, TestService } from '../testing/TestApp';

/**
 * This address has a public mail domain and the next one a company's, which decides whether a
 * wider visibility is accepted.
 */
const leo = 'leo.marchetti@mailbox.example';
const priya = 'priya.nair@harborpine.example';
let running: TestService;
const apps: Record<string, TestApp> = {};

beforeAll(async () => {
  running = await TestService.start();
  for (const email of [leo, priya]) apps[email] = await running.signIn(email);
});
afterAll(() => running.service.close());

const creation = `mutation ($organization: CreateOrganizationInput!) {
  createOrganization(organization: $organization) { organization { name } }
}`;
/**
 * The table below also uses a copy with a broken address next to this one, to show that a single
 * invalid email refuses the whole request.
 */
const member = { email: 'new@somewhere.example', role: 'MEMBER' };

test.each([
  ['an empty member list', priya, { members: [] }, false],
  ['a member without a valid email address', priya, { members: [member, { ...member, email: 'new@' }] }, false],
  ['access for a public mail domain', leo, { settings: { domainVisibility: 'VISIBLE_NEED_APPROVE' } }, false],
  ['an invited member', leo, { settings: { domainVisibility: 'INVITE_ONLY' }, members: [member] }, true],
  ['access for a company domain', priya, { settings: { domainVisibility: 'VISIBLE_AUTO_APPROVE' } }, true],
])('creates a Zurava only if its members and visibility are valid (%s)', async (_who, email, given, isMade) => {
  // The cases can share one name, because a taken URL key gets a number.
  const { errors } = await apps[email].request(creation, { organization: { name: 'Boats', ...given } });
  expect(errors === undefined).toBe(isMade);
});

// The first key is just the beginning of an existing user's address and has to fail.
test.each([
  ['may', undefined],
  ['maya.lindqvist@fernhill.example', 'Maya Lindqvist'],
])('finds users for a new Zurava only by their full email address (%s)', async (searchKey, name) => {
  const search = 'query ($input: FindUserInput) { findUser(input: $input) { name } }';
  const input = { searchKey, excludeUserIds: [], targetType: 'ORGANIZATION_CREATION' };
  const { data, errors } = await apps[leo].request<{ findUser: { name: string }[] }>(search, { input });
  // When an error is expected, both sides are undefined and the data isn't read.
  expect(errors ? undefined : data.findUser[0].name).toBe(name);
});

test('redeems a login ticket only once and only without a session', async () => {
  const redeem = (app: TestApp, id: string) =>
    app.request<{ getCredentialsFromOpenGoogle: { googleAccessToken: string } }>(
      'query ($id: String!) { getCredentialsFromOpenGoogle(credentialId: $id) { googleAccessToken } }',
      { id },
    );
  const maya = running.service.database.personByEmail('maya.lindqvist@fernhill.example');
  const id = running.service.sessions.issueLoginTicket(maya as NonNullable<typeof maya>);
  // This refused attempt must not use up the ticket, since the visitor redeems the same one next.
  expect((await redeem(apps[leo], id)).errors).toBeDefined();
  const { googleAccessToken } = (await redeem(running.visitor(), id)).data.getCredentialsFromOpenGoogle;
  const headers = { authorization: `Bearer ${googleAccessToken}` };
  // 404 instead of 401 shows that the token was accepted.
  expect((await fetch(`${running.url}/google/drive/v3/files/none`, { headers })).status).toBe(404);
  // Again without a session, so only the earlier use can be the reason for the refusal.
  expect((await redeem(running.visitor(), id)).errors).toBeDefined();
});
