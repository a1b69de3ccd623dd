/*
 * Lets users change their name, avatar, password and account state, and upload feedback files.
 * Name and file requests act on the person of the call. The profile page works differently: the
 * app first asks for a temporary URL, whose signed token names the person and session, and the
 * page sends that token back with each form. Deactivating an account there marks the person, tells
 * the other sessions, and then ends them all.
 */
import { checkedName } from '../database/checkedName';
import { fail } from '../database/errors';
import type { Person } from '../database/records';
import { isPreview, readFile } from '../documents/uploads';
import { html, json } from '../server/http';
import type { RestCall, Route } from '../server/routes';
import { profilePage } from './profilePage';

type PageToken = { personId: string; sessionId: string; exp: number };

/**
 * A form entry can also be plain text; that counts as a missing file, just like no entry at all.
 */
async function readPart({ readForm, note }: RestCall, name: string): Promise<File> {
  const form = await readForm();
  note(Object.fromEntries(form));
  const part = form.get(name);
  return part instanceof File ? part : fail('invalid_input', 'The file is missing.');
}

/**
 * Goes by file name and size: pictures may have up to 5 MB and videos up to 200 MB, so a video of
 * 6 MB passes but a picture of that size doesn't.
 */
const isAttachment = ({ name, size }: File) =>
  (/\.(jpe?g|png|heic)$/i.test(name) && size <= 5_000_000) || (/\.(mp4|mov|avi)$/i.test(name) && size <= 200_000_000);

/** The profile page can't access the app's tokens. Instead, its URL contains a short-lived token. */
function readPageToken({ call }: RestCall<'signedTokens'>, token: string): { person: Person; sessionId: string } {
  const content = call.service.signedTokens.read<PageToken>('profilePage', token);
  const person = call.database.people.get(content?.personId ?? '');
  // An unreadable token, an unknown person and a passed time all give the same error. `exp` is in
  // milliseconds, like `Date.now()`.
  if (!content || !person || content.exp < Date.now()) return fail('token_expired', 'This page has expired.');
  return { person, sessionId: content.sessionId };
}

async function changeOnPage(given: RestCall<'signedTokens' | 'sockets' | 'sessions'>): Promise<Response> {
  const form = await given.readForm();
  const field = (name: string) => String(form.get(name) ?? '');
  const flow = field('flow');
  const { person, sessionId } = readPageToken(given, flow);
  const { service } = given.call;
  // The answer is a full page with the forms and the same `flow`, so the user can try again.
  if (field('password') !== person.password)
    return html(profilePage(person, flow, { notice: 'Current password is incorrect.' }), 400);
  if (field('action') === 'delete') {
    person.deletedAt = Date.now();
    // Has to come before the sessions end, because that closes their sockets and the event would
    // reach nobody. The session that opened the page is left out, as its page tells the app
    // itself.
    service.sockets.emitToUser(person._id, 'deactivateAccount', person._id, sessionId);
    service.sessions.endAllOf(person._id);
    return html(
      profilePage(person, flow, {
        notice: 'Your account was deactivated.',
        messages: ['deleteAccountSuccess'],
        tells: 'deleteAccountSuccess',
      }),
    );
  }
  const wanted = field('newPassword');
  // Three characters are refused, four are enough. Nothing is changed before this check.
  if (wanted.length < 4) return html(profilePage(person, flow, { notice: 'The new password is too short.' }), 400);
  // Sessions aren't ended here; the two buttons of the answer leave it to the user to stay signed
  // in or sign out.
  person.password = wanted;
  return html(
    profilePage(person, flow, { notice: 'Your password was changed.', messages: ['stayLoggedIn', 'logoutSuccess'] }),
  );
}

export const profileRoutes: Route<'signedTokens' | 'storage' | 'sockets' | 'sessions'>[] = [
  {
    method: 'PATCH',
    path: '/user/change-name-mobile',
    kind: 'rest',
    handle: async ({ readJson, call, note }) => {
      const { newName } = await readJson<{ newName: string }>();
      note({ newName });
      call.person.name = checkedName(newName);
      return json({ message: 'Success', statusCode: 200 });
    },
  },
  {
    method: 'PATCH',
    path: '/user/upload-avatar-mobile',
    kind: 'rest',
    handle: async (given) => {
      const { person, service } = given.call;
      const file = await readPart(given, 'files');
      const picture = await readFile(file);
      // Checked before storage is touched, so a refused picture leaves the present avatar in
      // place.
      if (!isPreview(picture)) fail('invalid_file_type');
      const key = service.storage.newKey('avatars');
      service.storage.put(key, picture);
      service.storage.remove(person.avatarRemoteId);
      person.avatarRemoteId = key;
      return json({ remotePath: key });
    },
  },
  {
    method: 'PATCH',
    path: '/user/remove-avatar-mobile',
    kind: 'rest',
    handle: ({ call }) => {
      call.service.storage.remove(call.person.avatarRemoteId);
      // Without this, the person would still refer to the removed picture.
      call.person.avatarRemoteId = '';
      return json({ message: 'Success', statusCode: 200 });
    },
  },
  {
    method: 'POST',
    path: '/user/uploadMobileFeedbackFiles',
    kind: 'rest',
    handle: async (given) => {
      const { person, service } = given.call;
      const file = await readPart(given, 'files');
      if (!isAttachment(file)) fail('invalid_file_type');
      const key = service.storage.newKey(`attachments/${person._id}`);
      service.storage.put(key, await readFile(file));
      // The answer is the bare key as text, not JSON as for the avatar.
      return new Response(key);
    },
  },
  {
    method: 'POST',
    path: '/auth/create-temporary-access-url',
    kind: 'rest',
    handle: ({ call }) => {
      // The token is valid for 600,000 ms, which is ten minutes. The page passes it along
      // unchanged, so the time counts from here and not from the last use.
      const flow = call.service.signedTokens.sign('profilePage', {
        personId: call.person._id,
        sessionId: call.session?.id ?? '',
        exp: Date.now() + 600_000,
      } satisfies PageToken);
      return new Response(`${call.origin}/profile-settings?flow=${flow}&ref=mobile`);
    },
  },
  {
    method: 'GET',
    path: '/profile-settings',
    kind: 'rest',
    handle: (given) => {
      const flow = given.query.get('flow') ?? '';
      return html(profilePage(readPageToken(given, flow).person, flow));
    },
  },
  { method: 'POST', path: '/profile-settings', kind: 'rest', handle: changeOnPage },
];
