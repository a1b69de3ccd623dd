/*
 * Checks the permission and role rules with tables of cases, and the organization lookup with a
 * small hand-made list. The regular combinations come from documentRuleCases, while the table in
 * this file covers missing roles, ownership by ID and unusual types.
 */
import type { DocumentData } from '@/state/records';
import { type PermissionContext, permissionsOfDocument } from './documentPermissions';
import { checkCanRequestUpdatePermission, getOrgOfDoc } from './documentRoles';
import { documentRuleCases } from './testing/documentRuleCases';

/**
 * Reduces the result to the three rights that differ between roles. The filter keeps the order
 * RENAME, MOVE, REMOVE, and toEqual compares order, so expected lists must follow it.
 */
const rights = (document: Partial<DocumentData>, context: PermissionContext) => {
  const permissions = permissionsOfDocument(document, context);
  return (['RENAME', 'MOVE', 'REMOVE'] as const).filter((right) => permissions.includes(right));
};

test.each(documentRuleCases)(
  'returns the permissions for $ownerType $role $zuravaRole $teamRole, shared: $isShared',
  (given) => {
    const { ownerType, isShared, role, zuravaRole, teamRole, may } = given;
    const document = { documentType: ownerType, isShared, roleOfDocument: role };
    expect(rights(document, { roleInOrganization: zuravaRole, roleInTeam: teamRole })).toEqual(may);
  },
);

// The creator cases differ only in the role. With none, the matching ownerId grants everything; as
// GUEST, the match is ignored and the missing organization role falls back to member, which has
// none of the three rights. The folder case shows that an unknown type gives nothing, even to an
// OWNER.
test.each<[string, Partial<DocumentData>, PermissionContext, string[]]>([
  ['personal, no role', { documentType: 'PERSONAL' }, {}, ['REMOVE']],
  [
    'personal, owned by id but shared as editor',
    { documentType: 'PERSONAL', ownerId: 'me', roleOfDocument: 'EDITOR' },
    { userId: 'me' },
    ['REMOVE'],
  ],
  [
    'Zurava, owned by id',
    { documentType: 'ORGANIZATION', ownerId: 'me' },
    { userId: 'me' },
    ['RENAME', 'MOVE', 'REMOVE'],
  ],
  [
    'Zurava that its creator has left, opened by link',
    { documentType: 'ORGANIZATION', ownerId: 'me', roleOfDocument: 'GUEST' },
    { userId: 'me' },
    [],
  ],
  ['Zurava, none selected', { documentType: 'ORGANIZATION' }, {}, []],
  ['roles in capitals', { documentType: 'ORGANIZATION_TEAM' }, { roleInTeam: 'ADMIN' }, ['RENAME', 'MOVE', 'REMOVE']],
  ['folder', { documentType: 'FOLDER', roleOfDocument: 'OWNER' }, {}, []],
])('returns the permissions for incomplete or unusual records: %s', (_, document, context, expected) => {
  expect(rights(document, context)).toEqual(expected);
});

// The role is matched in any case but the permission is not, so "viewer" may request "EDITOR" but
// not "editor".
test.each([
  ['viewer', 'EDITOR', true],
  ['viewer', 'editor', false],
  ['EDITOR', 'SHARER', true],
  ['SHARER', 'SHARER', false],
  [undefined, 'VIEWER', false],
])('decides whether the role %s may request the role %s: %s', (role, permission, may) => {
  expect(checkCanRequestUpdatePermission(role, permission)).toBe(may);
});

test('returns the Zurava of the team for a team document', () => {
  const organizations = [{ organization: { _id: 'z1', name: 'One' } }, { organization: { _id: 'z2', name: 'Two' } }];
  // The location's own _id is the team's, so the lookup has to use ownedOrgId, z2, to reach "Two".
  const inTeam = { belongsTo: { type: 'ORGANIZATION_TEAM', location: { _id: 'team', ownedOrgId: 'z2' } } };
  expect(getOrgOfDoc({ organizations, currentDocument: inTeam })?.name).toBe('Two');
  expect(getOrgOfDoc({ organizations: [], currentDocument: inTeam })).toBeUndefined();
});
