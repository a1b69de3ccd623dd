import { hasViewerPermission, type ViewerPermission } from './viewerPermissions';

const all: ViewerPermission[] = ['read', 'mark', 'changeMarksOfOthers', 'fillForms', 'changePages', 'redact'];

it.each([
  ['SPECTATOR', undefined, 'read'],
  ['viewer', undefined, 'read mark'],
  ['EDITOR', undefined, all.join(' ')],
  ['TEAM_ADMIN', undefined, all.join(' ')],
  ['GUEST', 'VIEWER', 'read mark'],
  ['GUEST', 'EDITOR', 'read mark fillForms changePages'],
  ['GUEST', undefined, 'read'],
  ['toString', undefined, 'read'],
  [undefined, undefined, 'read'],
])('%s by a link for %s may %s', (role, linkPermission, rights) => {
  expect(all.filter((right) => hasViewerPermission(role, right, linkPermission)).join(' ')).toBe(rights);
});
