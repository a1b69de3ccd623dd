/*
 * Checks where links lead, from the raw URL to the navigation that remains, and how the link
 * itself is read from a link service record. The link tests run the real handlers against a
 * feature store, with the current screen faked through a spy on NavigationService. Results depend
 * on that screen and on the session, so each of these tests calls start before it handles a link.
 */
import { readInvitation } from '@/session/pendingInvitation';
import { signOut } from '@/state/authentication/authenticationSlice';
import { setDocumentDetail } from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { startFeature } from '../../jest/featureStore';
import { checkDeepLinkResult } from './checkDeepLinkResult';
import { DEEPLINK_FLOW } from './deepLinks';
import { findDeliveredLink } from './findDeliveredLink';

jest.mock('@/platform/settings/appVersion', () => ({
  getPackageVersion: () => '3.15.1',
  getAppVersion: () => '3.15.1',
}));

/**
 * Has the three dot-separated parts of a token, with the JSON in the middle. The expiry of 1 is
 * long past, which shows that the device doesn't reject old tokens, and the extra parameter checks
 * that the token ends at the ampersand.
 */
const invitation = `https://t.example/?token=a.${btoa(JSON.stringify({ exp: 1, email: 'ann@new.example' }))}.c&utm=x`;

/**
 * Pretends that the given screen is showing: checkMatchScreen is true for that name and false for
 * others.
 */
const start = async (screen = 'document') => {
  jest.spyOn(NavigationService, 'checkMatchScreen').mockImplementation((name) => name === screen);
  return startFeature();
};

afterEach(() => jest.restoreAllMocks());

const zurava = 'https://t.example/zurava/harbor-pine/documents';

// Rows without a name expect no action. An empty credentials-id counts as absent, so that link
// opens as an ordinary document. For the team row, the matched path splits into zurava,
// harbor-pine, documents, team and t1, which gives the orgId at index 1 and the teamId at index 4;
// the shorter paths have no index 4, hence undefined.
it.each([
  ['https://t.example/viewer/abc/def?x=1', 'document_loading', { documentId: 'abc', fromDeeplink: true }],
  ['https://t.example/viewer/abc?credentials-id=', 'document_loading', { documentId: 'abc', fromDeeplink: true }],
  [`${zurava}/personal`, 'document', { selectedTabValue: 'MY_DOCUMENT', orgId: 'harbor-pine', teamId: undefined }],
  [`${zurava}/zurava`, 'document', { selectedTabValue: 'ORGANIZATION', orgId: 'harbor-pine', teamId: undefined }],
  [`${zurava}/team/t1`, 'document', { selectedTabValue: 'TEAM', orgId: 'harbor-pine', teamId: 't1' }],
  [`${zurava}/zurava?x=1`, undefined, undefined],
  ['https://t.example/notifications/invites', 'notification', { selectedTabValue: 'INVITES' }],
  ['https://t.example/notifications/general', 'notification', { selectedTabValue: 'GENERAL' }],
  ['https://t.example/sign-in/now', undefined, undefined],
  ['https://t.example/?token=unreadable', undefined, undefined],
  ['https://t.example/viewer/guest/abc', undefined, undefined],
  ['https://t.example/blog/news', undefined, undefined],
])('leads a signed-in user from %s to %s', async (link, name, params) => {
  await start();
  expect((await checkDeepLinkResult(link))?.action).toEqual(name && { name, params });
});

it('asks an invited guest to sign in with the invited email', async () => {
  const store = await start('sign_in');
  store.dispatch(signOut());
  const { action } = (await checkDeepLinkResult(invitation)) ?? {};
  // Cuts at the first equals sign, the one after the parameter name, so padding that btoa adds
  // stays part of the token.
  const invitationToken = invitation.slice(invitation.indexOf('=') + 1, invitation.indexOf('&'));
  expect(action?.name).toBe('sign_in');
  expect(readInvitation()).toEqual({ invitationEmail: 'ann@new.example', invitationToken });
});

// Being signed in isn't enough here: the handler also wants fetchTokenSuccess, which is not set in
// this store.
it('requires an account for a link to an access request', async () => {
  await start();
  expect(await checkDeepLinkResult('https://t.example/viewer/abc?action=request_access')).toMatchObject({
    needsAccount: true,
  });
});

it('ignores a link to the document that is already open', async () => {
  const store = await start('viewer');
  store.dispatch(setDocumentDetail({ _id: 'abc' }));
  // Both links are handled on the viewer with abc in the store, so the different id alone makes
  // the second one navigate.
  expect((await checkDeepLinkResult('https://t.example/viewer/abc'))?.action).toBeUndefined();
  expect((await checkDeepLinkResult('https://t.example/viewer/def'))?.action).toBeDefined();
});

it('marks a link from the link provider as coming from an email', async () => {
  await start();
  const result = await checkDeepLinkResult('viewer/abc', DEEPLINK_FLOW.BRANCH);
  expect(result?.action?.params).toEqual({ documentId: 'abc', fromEmail: true });
});

const clicked = { '+clicked_branch_link': true };
/**
 * The path "other" is a decoy: it would show up in the result if the link were read from it
 * instead of from the original URL.
 */
const mail = { ...clicked, '~feature': 'Email MailGun', $deeplink_path: 'other' };

// The second row ends in an incomplete escape sequence, which decodeURIComponent rejects, so the
// text comes back undecoded. A journeys record counts only with a creation source.
it.each([
  [{ ...clicked, $deeplink_path: 'viewer%2Fabc' }, 'viewer/abc'],
  [{ ...clicked, $deeplink_path: 'viewer/%E0%A4' }, 'viewer/%E0%A4'],
  [{ $deeplink_path: 'viewer/abc' }, ''],
  [{ ...clicked, '+non_branch_link': 'x', $deeplink_path: 'viewer/abc' }, ''],
  [{ ...clicked, '~feature': 'journeys', $deeplink_path: 'viewer/abc' }, ''],
  [{ ...clicked, '~feature': 'journeys', '~creation_source': 1, $deeplink_path: 'viewer/abc' }, 'viewer/abc'],
  [{ ...mail, $original_url: 'https://m.example/?$deeplink_path=viewer%2Fabc' }, 'viewer/abc'],
  [{ ...mail, $original_url: 'https://m.example/?x=1' }, ''],
])('reads the link from %j as "%s"', (record, link) => {
  expect(findDeliveredLink(record)).toBe(link);
});
