/*
 * Filters the full list of rights through each role and compares the joined result, so a surplus
 * right fails as well as a missing one.
 */
import { hasViewerPermission, type ViewerPermission } from './viewerPermissions';

const all: ViewerPermission[] = ['read', 'annotate', 'changeAnnotationsOfOthers', 'fillForms', 'changePages', 'redact'];

// Guests lose two rights even with an editor's link. 'toString' is looked up as 'TOSTRING', which
// isn't in the table, so it can just read.
it.each([
  ['SPECTATOR', undefined, 'read'],
  ['viewer', undefined, 'read annotate'],
  ['EDITOR', undefined, all.join(' ')],
  ['TEAM_ADMIN', undefined, all.join(' ')],
  ['GUEST', 'VIEWER', 'read annotate'],
  ['GUEST', 'EDITOR', 'read annotate fillForms changePages'],
  ['GUEST', undefined, 'read'],
  ['toString', undefined, 'read'],
  [undefined, undefined, 'read'],
])('returns the permissions of %s with a link for %s: %s', (role, linkPermission, rights) => {
  expect(all.filter((right) => hasViewerPermission(role, right, linkPermission)).join(' ')).toBe(rights);
});
