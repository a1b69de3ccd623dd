import { organizationSagas } from '@/organizations/organizationSaga';
import * as graphqlClient from '@/services/graphql/graphqlClient';
import { client } from '@/services/graphql/graphqlClient';
import {
  openInvitation,
  setFetchTokenSuccess,
  setOrgSelect,
  signOut,
} from '@/state/authentication/authenticationSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { setSelectedOrganizationByUrl } from '@/state/organization/organizationSlice';
import { FakeService, startFeature, user, waitFor } from '../../jest/featureStore';
import { authenticationSagas } from './authenticationSaga';

let service: FakeService;

beforeEach(() => {
  service = new FakeService();
  // These requests use a separate client.
  jest.spyOn(graphqlClient, 'clientCustomHeader').mockReturnValue(client);
  jest.spyOn(NavigationService, 'getCurrentRouteName').mockReturnValue('document');
});
afterEach(() => jest.restoreAllMocks());

const harbor = { _id: 'h', url: 'harbor', name: 'Harbor', userRole: 'member' };
const metadata = { orgUrl: 'harbor', orgName: 'Harbor' };

type Store = Awaited<ReturnType<typeof startFeature>>;

const follow = (store: Store) =>
  new Promise((callBack) => store.dispatch(openInvitation({ invitationToken: 't', callBack })));

async function startVerified() {
  const store = await startFeature(authenticationSagas);
  store.dispatch(setFetchTokenSuccess(true));
  return store;
}

it.each([
  ['invitation_valid', user.email, metadata, undefined, 'harbor'],
  ['invitation_valid', user.email, null, undefined, 'own'],
  ['invitation_valid', 'else@a.example', metadata, 'unauthorized_zurava', 'own'],
  ['invitation_valid', 'else@a.example', { orgUrl: 'own', orgName: 'Own' }, undefined, 'own'],
  ['invitation_removed', user.email, metadata, 'unauthorized_zurava', 'own'],
  ['invitation_removed', 'else@a.example', metadata, undefined, 'own'],
  ['invitation_invalid', '', null, 'unauthorized_zurava', 'own'],
  ['invitation_expired', user.email, metadata, 'expired_link', 'own'],
])('handles %s for "%s" with %j by showing %s in the Zurava %s', async (status, email, about, screen, zurava) => {
  const store = await startVerified();
  store.dispatch(setOrgSelect({ org: { organization: { _id: 'o', url: 'own', name: 'Own' } } }));
  service.respondWith({
    verifyNewUserInvitationToken: { verifyNewUserInvitationToken: { email, status, metadata: about } },
    getMe: { getMe: { token: 'n', user: { ...user, hasJoinedOrg: true } } },
    getOrganizationByUrl: { getOrganizationByUrl: { orgData: harbor } },
  });
  expect(await follow(store)).toBe(screen);
  expect(store.getState().authentication.organizationSelect?.organization?.url).toBe(zurava);
  expect(store.getState().app.loading).toBe(false);
});

it('opens the invited Zurava even if responses are lost before and after joining', async () => {
  const store = await startVerified();
  const loseFirst = (response: object) => {
    const responses = [new TypeError('Failed to fetch'), response];
    return () => responses.shift();
  };
  service.respondWith({
    verifyNewUserInvitationToken: loseFirst({
      verifyNewUserInvitationToken: { email: user.email, status: 'invitation_valid', metadata },
    }),
    getMe: { getMe: { token: 'n', user: { ...user, hasJoinedOrg: true } } },
    getOrganizationByUrl: loseFirst({ getOrganizationByUrl: { orgData: harbor } }),
  });
  await follow(store);
  const { currentUser, organizationSelect } = store.getState().authentication;
  expect([currentUser.hasJoinedOrg, organizationSelect?.organization]).toEqual([true, harbor]);
});

it('asks the user to sign in if the stored session has ended', async () => {
  const store = await startFeature(authenticationSagas);
  const screen = follow(store);
  store.dispatch(signOut());
  expect(await screen).toBe('sign_in');
  expect(service.variablesOf('verifyNewUserInvitationToken')).toEqual([]);
});

it('keeps the invited Zurava if the automatic selection finishes later', async () => {
  const store = await startFeature(authenticationSagas, organizationSagas);
  let answerChoice = (_answer: object) => {};
  service.respondWith({ orgsOfUser: () => new Promise((resolve) => (answerChoice = resolve)) });
  store.dispatch(setSelectedOrganizationByUrl({ lastAccessedOrgUrl: '' }));
  store.dispatch(setOrgSelect({ org: { organization: harbor } }));
  answerChoice({ orgsOfUser: [{ organization: { _id: 'o', url: 'own', name: 'Own' } }] });
  await waitFor(() => store.getState().authentication.finishedSetZurava);
  expect(store.getState().authentication.organizationSelect?.organization).toEqual(harbor);
});
