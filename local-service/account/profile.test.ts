/*
 * Tests file uploads, contact properties and the deactivation of an account over HTTP and sockets,
 * against a service started for this file. The tests share that service and one signed-in session
 * of Maya. Their order matters: the last test deactivates her account and closes her connection,
 * so a test that needs her has to come before it.
 */
import { type TestApp, TestService } from '../testing/TestApp';

let running: TestService;
let maya: TestApp;

beforeAll(async () => {
  running = await TestService.start();
  maya = await running.signIn('maya.lindqvist@fernhill.example');
});
afterAll(() => running.service.close());

/**
 * In latin1 each character up to `\xff` becomes one byte. As UTF-8, `\x89` would become two bytes
 * and break the PNG signature.
 */
const send = (path: string, method: string, name: string, type: string, content: string) => {
  const body = new FormData();
  body.append('files', new File([Buffer.from(content, 'latin1')], name, { type }));
  return fetch(`${running.url}${path}`, { method, headers: maya.headers, body });
};

/** The beginning of a square PNG file, up to its size. */
const png = (side: string) => `\x89PNG\r\n\x1a\n\0\0\0\rIHDR${side}${side}`;

// The sides are four bytes, highest first: `\x03\x20` is 3 × 256 + 32 = 800 pixels, which is
// accepted, and `\x2e\xe0` is 46 × 256 + 224 = 12000, which is too large. `screen.JPG` also shows
// that the case of an extension doesn't matter.
test.each([
  ['/user/upload-avatar-mobile', 'PATCH', 'me.png', 'image/png', png('\0\0\x03\x20'), 200],
  ['/user/upload-avatar-mobile', 'PATCH', 'huge.png', 'image/png', png('\0\0\x2e\xe0'), 400],
  ['/user/upload-avatar-mobile', 'PATCH', 'me.gif', 'image/gif', 'GIF89a', 400],
  ['/user/uploadMobileFeedbackFiles', 'POST', 'screen.JPG', 'image/jpeg', '\xff\xd8\xff', 200],
  ['/user/uploadMobileFeedbackFiles', 'POST', 'letter.pdf', 'application/pdf', '%PDF', 400],
])('accepts only allowed files at %s (%s %s)', async (path, method, name, type, content, status) => {
  expect((await send(path, method, name, type, content)).status).toBe(status);
});

test('stores a contact property only if it is valid and its request arrives', async () => {
  const save = async (key: string, value: string) => {
    const query = 'mutation ($input: HubspotPropertiesInput!) { saveHubspotProperties(input: $input) { statusCode } }';
    return (await maya.request(query, { input: { key, value } })).errors?.[0].extensions.code;
  };
  const rating = 'tavix_mobile_satisfaction_form___rating';
  // 5 is within the allowed 1 to 5, 6 is not, and `salary` isn't a known property.
  expect([await save(rating, '5'), await save(rating, '6'), await save('salary', '5')]).toEqual([
    undefined,
    'invalid_input',
    'invalid_input',
  ]);
  // The next such mutation is dropped, so the client sees a broken connection. The value held
  // afterwards is still 5, not 4.
  const lost = JSON.stringify({ name: 'saveHubspotProperties', drop: true });
  await fetch(`${running.url}/control/next`, { method: 'POST', body: lost });
  await expect(save(rating, '4')).rejects.toThrow('terminated');
  const held = await fetch(`${running.url}/control/contact?email=maya.lindqvist@fernhill.example`);
  expect(await held.json()).toEqual({ [rating]: '5' });
});

test('signs a deactivated account out everywhere, and rejects a new sign-in', async () => {
  const response = await fetch(`${running.url}/auth/create-temporary-access-url`, {
    method: 'POST',
    headers: maya.headers,
  });
  // This token names the session that asked for the page, which is how that session is later left
  // out of the event.
  const flow = new URL(await response.text()).searchParams.get('flow') ?? '';
  const socket = await maya.connect();
  const told = new Promise((resolve) => socket.on('deactivateAccount', resolve));
  const other = await running.signIn('maya.lindqvist@fernhill.example');
  const otherSocket = await other.connect();
  // Both listeners are in place before the account is deactivated, so neither can miss the event.
  const otherTold = new Promise((resolve) => otherSocket.on('deactivateAccount', resolve));
  await fetch(`${running.url}/profile-settings`, {
    method: 'POST',
    body: new URLSearchParams({ flow, action: 'delete', password: 'tavix' }),
  });
  // Once this has arrived, the race below is meaningful: `told` stands first in it and would win
  // if its event had come too.
  expect(await otherTold).toBe(maya.id);
  // The session that deactivated the account gets no event: its page notifies the app directly.
  await expect(Promise.race([told, otherTold.then(() => 'only the other')])).resolves.toBe('only the other');
  expect((await maya.request('{ orgsOfUser { role } }')).errors?.[0].extensions.code).toBe('unauthorized');
  await expect(running.signIn('maya.lindqvist@fernhill.example')).rejects.toThrow();
  expect(await (await other.renew()).json()).toMatchObject({ error: { code: 'user_not_found' } });
  for (const app of [maya, other]) await app.close();
});
