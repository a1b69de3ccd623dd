/*
 * Checks who may change the link settings of a Zurava document, and that the user's role is looked
 * up by the document's owner rather than by the current selection.
 */
import { createAppStore } from '@/state/createAppStore';
import { setOrganizations } from '@/state/organization/organizationSlice';
import { readShareView } from './shareView';
import { canShareByLink, type ShareView } from './sharingRules';

// The last two cases differ only in `documentRole`, which shows that a team administrator's right
// depends on being a sharer.
it.each<[string, Partial<ShareView>, boolean]>([
  ['the owner', { documentRole: 'owner' }, true],
  ['an administrator of the Zurava', { documentRole: 'editor', orgRole: 'organization_admin' }, true],
  ['a team administrator who is a sharer', { documentRole: 'sharer', orgRole: 'member', teamRole: 'admin' }, true],
  ['a team administrator who is an editor', { documentRole: 'editor', orgRole: 'member', teamRole: 'admin' }, false],
])('decides whether %s sees the link settings of a Zurava document', (_who, view, isLed) => {
  expect(canShareByLink({ isOrg: true, isMyOrg: true, ...view } as ShareView)).toBe(isLed);
});

it.each([
  ['Zurava', 'castell', { isMyOrg: true, isMyTeam: false, orgRole: 'organization_admin' }],
  ['team', 'legal', { isMyOrg: false, isMyTeam: true, teamRole: 'admin' }],
])("finds the user's role in the %s of a document even if another one is selected", (_kind, clientId, view) => {
  const { store } = createAppStore(function* idle() {});
  // Roles are stored in upper case but expected in lower case, so the test also covers that
  // conversion.
  const organization = { _id: 'castell', teams: [{ _id: 'legal', roleOfUser: 'ADMIN' }] };
  store.dispatch(setOrganizations([{ organization, role: 'ORGANIZATION_ADMIN' }]));
  expect(readShareView(store.getState(), { clientId })).toMatchObject(view);
});
