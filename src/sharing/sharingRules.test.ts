import { canShareByLink, type ShareView } from './sharingRules';

it.each<[string, Partial<ShareView>, boolean]>([
  ['its owner', { documentRole: 'owner' }, true],
  ['who runs the Zurava', { documentRole: 'editor', orgRole: 'organization_admin' }, true],
  ['who runs a team and may share it', { documentRole: 'sharer', orgRole: 'member', teamRole: 'admin' }, true],
  ['who only runs a team', { documentRole: 'editor', orgRole: 'member', teamRole: 'admin' }, false],
])("the viewer leads %s to the link's setting of a Zurava's document, or not", (_who, view, isLed) => {
  expect(canShareByLink({ isOrg: true, isMyOrg: true, ...view } as ShareView)).toBe(isLed);
});
