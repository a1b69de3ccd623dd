import type { DocumentData } from '@/state/records';
import { type PermissionContext, permissionsOfDocument } from './documentPermissions';
import { checkCanRequestUpdatePermission, getOrgOfDoc } from './documentRoles';

const rights = (document: Partial<DocumentData>, context: PermissionContext) => {
  const permissions = permissionsOfDocument(document, context);
  return (['REMOVE', 'RENAME', 'MOVE'] as const).filter((right) => permissions.includes(right)).join(' ');
};

test.each<[string, Partial<DocumentData>, PermissionContext, string]>([
  ['personal, no role', { documentType: 'PERSONAL' }, {}, 'REMOVE'],
  [
    'personal, owned by id but shared as editor',
    { documentType: 'PERSONAL', ownerId: 'me', roleOfDocument: 'EDITOR' },
    { userId: 'me' },
    'REMOVE',
  ],
  ['personal, owner', { documentType: 'PERSONAL', roleOfDocument: 'owner' }, {}, 'REMOVE RENAME MOVE'],
  [
    'Zurava, shared with an admin',
    { documentType: 'ORGANIZATION', isShared: true, roleOfDocument: 'EDITOR' },
    { roleInOrganization: 'organization_admin' },
    'REMOVE',
  ],
  [
    'Zurava, own',
    { documentType: 'ORGANIZATION', ownerId: 'me' },
    { userId: 'me', roleInOrganization: 'member' },
    'REMOVE RENAME MOVE',
  ],
  ['Zurava, member', { documentType: 'ORGANIZATION' }, { userId: 'me', roleInOrganization: 'member' }, ''],
  ['Zurava, none selected', { documentType: 'ORGANIZATION' }, {}, ''],
  ['team, admin', { documentType: 'ORGANIZATION_TEAM' }, { roleInTeam: 'ADMIN' }, 'REMOVE RENAME MOVE'],
  ['folder', { documentType: 'FOLDER', roleOfDocument: 'OWNER' }, {}, ''],
])('what may be done with a document: %s', (_, document, context, expected) => {
  expect(rights(document, context)).toBe(expected);
});

test.each([
  ['viewer', 'EDITOR', true],
  ['viewer', 'editor', false],
  ['EDITOR', 'SHARER', true],
  ['SHARER', 'SHARER', false],
  [undefined, 'VIEWER', false],
])('a %s may ask for %s: %s', (role, permission, may) => {
  expect(checkCanRequestUpdatePermission(role, permission)).toBe(may);
});

test('a team document belongs to the Zurava that owns the team', () => {
  const organizations = [{ organization: { _id: 'z1', name: 'One' } }, { organization: { _id: 'z2', name: 'Two' } }];
  const inTeam = { belongsTo: { type: 'ORGANIZATION_TEAM', location: { _id: 'team', ownedOrgId: 'z2' } } };
  expect(getOrgOfDoc({ organizations, currentDocument: inTeam })?.name).toBe('Two');
  expect(getOrgOfDoc({ organizations: [], currentDocument: inTeam })).toBeUndefined();
});
