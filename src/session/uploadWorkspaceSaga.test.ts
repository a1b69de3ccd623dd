/*
 * Checks the rules of chooseUploadWorkspace as a plain function, then dispatches
 * selectWorkspaceBeforeUpload to a store with faked service answers, to show that the chosen
 * organization ends up in the state.
 */
import { organizationSagas } from '@/organizations/organizationSaga';
import { selectWorkspaceBeforeUpload } from '@/state/authentication/authenticationSlice';
import type { OrganizationData, UserData } from '@/state/records';
import { FakeService, startFeature, user } from '../../jest/featureStore';
import { authenticationSagas } from './authenticationSaga';
import { chooseUploadWorkspace } from './uploadWorkspaceSaga';

const organizations: OrganizationData[] = [
  { _id: '1', name: 'First', url: 'first', domain: '' },
  { _id: '2', name: 'Domain', url: 'domain', domain: 'mail.fernhill.example' },
  { _id: '3', name: 'Premium', url: 'premium' },
];
const popular: Partial<UserData> = { email: 'maya@mailbox.example', isPopularDomain: true };

// Organization 3 is the premium one in each row. A default of '9' matches nothing and gives
// 'current' without trying the later rules. The domain row relies on 'mail.fernhill.example'
// containing 'fernhill.example', and shows that this rule beats the last used Zurava.
it.each<[string, Partial<UserData>, string, boolean?]>([
  [
    'the default workspace before any other',
    { setting: { defaultWorkspace: '3' }, payment: { type: 'PROFESSIONAL' } },
    '3',
  ],
  ['the current workspace if the default one is gone', { setting: { defaultWorkspace: '9' } }, 'current'],
  ['the personal workspace on the professional plan', { payment: { type: 'PROFESSIONAL' } }, 'personal'],
  ["the Zurava of the user's email domain", { email: 'maya@fernhill.example', lastAccessedOrgUrl: 'first' }, '2'],
  ['the last used Zurava', { ...popular, lastAccessedOrgUrl: 'first' }, '1', true],
  ['the premium Zurava', popular, '3', true],
])('uploads a file from another app to %s', (_name, user, expected, becomesDefault = false) => {
  const choice = chooseUploadWorkspace(organizations, ['3'], user);
  // A Zurava is compared by its ID, the other kinds by their name.
  expect(choice.kind === 'zurava' ? choice.organization._id : choice.kind).toBe(expected);
  expect(choice.kind === 'zurava' && choice.becomesDefault).toBe(becomesDefault);
});

it('keeps the current workspace for a user without a Zurava', () => {
  // The first organization of an empty list is undefined, which gives the current workspace.
  expect(chooseUploadWorkspace([], [], popular).kind).toBe('current');
});

it('selects the default workspace for a file from another app, even with a paid plan', async () => {
  const [organization] = organizations;
  new FakeService().respondWith({
    orgsOfUser: { orgsOfUser: [{ organization }] },
    verifyToken: {
      verifyToken: { user: { ...user, payment: { type: 'PREMIUM' }, setting: { defaultWorkspace: '1' } } },
    },
    getOrganizationByUrl: { getOrganizationByUrl: { orgData: organization } },
  });
  const store = await startFeature(authenticationSagas, organizationSagas);
  // callbackSuccess is also called after a caught error, so it only marks the end. The state
  // checked below proves the selection.
  await new Promise<void>((callbackSuccess) => store.dispatch(selectWorkspaceBeforeUpload({ callbackSuccess })));
  expect(store.getState().authentication.organizationSelect?.organization).toEqual(organization);
});
