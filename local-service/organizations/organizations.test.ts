import { type TestApp, TestService } from '../testing/TestApp';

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
const member = { email: 'new@somewhere.example', role: 'MEMBER' };

test.each([
  ['nobody by name', priya, { members: [] }, false],
  ['somebody without an address', priya, { members: [member, { ...member, email: 'new@' }] }, false],
  ['strangers of a public mail domain', leo, { settings: { domainVisibility: 'VISIBLE_NEED_APPROVE' } }, false],
  ['those chosen', leo, { settings: { domainVisibility: 'INVITE_ONLY' }, members: [member] }, true],
  ['colleagues', priya, { settings: { domainVisibility: 'VISIBLE_AUTO_APPROVE' } }, true],
])('a new Zurava that lets in %s', async (_who, email, given, isMade) => {
  const { errors } = await apps[email].request(creation, { organization: { name: 'Boats', ...given } });
  expect(errors === undefined).toBe(isMade);
});

test.each([
  ['may', undefined],
  ['maya.lindqvist@fernhill.example', 'Maya Lindqvist'],
])('whoever makes a Zurava finds people by their whole address only: %s', async (searchKey, name) => {
  const search = 'query ($input: FindUserInput) { findUser(input: $input) { name } }';
  const input = { searchKey, excludeUserIds: [], targetType: 'ORGANIZATION_CREATION' };
  const { data, errors } = await apps[leo].request<{ findUser: { name: string }[] }>(search, { input });
  expect(errors ? undefined : data.findUser[0].name).toBe(name);
});

test('a hand-over is answered once, without a session beside it, and opens the cloud drive', async () => {
  const redeem = (app: TestApp, id: string) =>
    app.request<{ getCredentialsFromOpenGoogle: { googleAccessToken: string } }>(
      'query ($id: String!) { getCredentialsFromOpenGoogle(credentialId: $id) { googleAccessToken } }',
      { id },
    );
  const maya = running.service.database.personByEmail('maya.lindqvist@fernhill.example');
  const id = running.service.sessions.issueLoginTicket(maya as NonNullable<typeof maya>);
  expect((await redeem(apps[leo], id)).errors).toBeDefined();
  const { googleAccessToken } = (await redeem(running.visitor(), id)).data.getCredentialsFromOpenGoogle;
  const headers = { authorization: `Bearer ${googleAccessToken}` };
  // 404 instead of 401 shows that the token was accepted.
  expect((await fetch(`${running.address}/google/drive/v3/files/none`, { headers })).status).toBe(404);
  expect((await redeem(running.visitor(), id)).errors).toBeDefined();
});
