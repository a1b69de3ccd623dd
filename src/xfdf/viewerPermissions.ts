/**
 * What a role may do with an open document: the one table that the viewer page, the app and the service go by. Sharing
 * has rules of its own.
 */
export type ViewerPermission =
  | 'read'
  /** Comment, resolve, and make and change own marks of every kind. */
  | 'mark'
  | 'changeMarksOfOthers'
  | 'fillForms'
  | 'changePages'
  | 'redact';

const reading: ViewerPermission[] = ['read'];
const commenting: ViewerPermission[] = [...reading, 'mark'];
const editing: ViewerPermission[] = [...commenting, 'changeMarksOfOthers', 'fillForms', 'changePages', 'redact'];

const permissionsByRole: Record<string, ViewerPermission[]> = {
  SPECTATOR: reading,
  VIEWER: commenting,
  EDITOR: editing,
  SHARER: editing,
  OWNER: editing,
  // On documents of a Zurava or team, those who manage it count as sharers and its members as editors.
  BILLING_MODERATOR: editing,
  ORGANIZATION_ADMIN: editing,
  TEAM_ADMIN: editing,
  ADMIN: editing,
  MEMBER: editing,
};

const notForGuests: ViewerPermission[] = ['changeMarksOfOthers', 'redact'];

/**
 * Roles in any letter case. A guest came by the document's link and has what its permission gives, without redaction
 * and without the marks of others. A role that isn't known may read.
 */
export function hasViewerPermission(
  role: string | undefined,
  permission: ViewerPermission,
  linkPermission?: string,
): boolean {
  const name = role?.toUpperCase() ?? '';
  if (name === 'GUEST')
    return !notForGuests.includes(permission) && hasViewerPermission(linkPermission ?? '', permission);
  return (permissionsByRole[name] ?? reading).includes(permission);
}

/** Bookmarks are stored with the document, under the user's address. Who only looks in by its link leaves none there. */
export const canBookmark = (role: string, linkPermission?: string) =>
  role !== 'GUEST' || hasViewerPermission(role, 'mark', linkPermission);
