import { canShareByLink, type ShareView } from './sharingRules';

it.each<[string, Partial<ShareView>, boolean]>([
  ['the owner', { documentRole: 'owner' }, true],
  ['an administrator of the Zurava', { documentRole: 'editor', orgRole: 'organization_admin' }, true],
  ['a team administrator who is a sharer', { documentRole: 'sharer', orgRole: 'member', teamRole: 'admin' }, true],
  ['a team administrator who is an editor', { documentRole: 'editor', orgRole: 'member', teamRole: 'admin' }, false],
])('decides whether %s sees the link settings of a Zurava document', (_who, view, isLed) => {
  expect(canShareByLink({ isOrg: true, isMyOrg: true, ...view } as ShareView)).toBe(isLed);
});
