/**
 * Permissions for an open document. The viewer, the app and the server all use this table. Sharing has its own rules.
 */
export type ViewerPermission =
  | 'read'
  /** Comment, resolve threads, and create or change the user's own annotations. */
  | 'annotate'
  | 'changeAnnotationsOfOthers'
  | 'fillForms'
  | 'changePages'
  | 'redact';

const reading: ViewerPermission[] = ['read'];
const commenting: ViewerPermission[] = [...reading, 'annotate'];
const editing: ViewerPermission[] = [...commenting, 'changeAnnotationsOfOthers', 'fillForms', 'changePages', 'redact'];

const permissionsByRole: Record<string, ViewerPermission[]> = {
  SPECTATOR: reading,
  VIEWER: commenting,
  EDITOR: editing,
  SHARER: editing,
  OWNER: editing,
  // Roles for documents of a Zurava or team. Its managers count as sharers, its members as editors.
  BILLING_MODERATOR: editing,
  ORGANIZATION_ADMIN: editing,
  TEAM_ADMIN: editing,
  ADMIN: editing,
  MEMBER: editing,
};

const notForGuests: ViewerPermission[] = ['changeAnnotationsOfOthers', 'redact'];

/**
 * Roles are case-insensitive. Guests opened the document by its link and have the link's permission, but can't redact
 * or change annotations of others. Unknown roles can only read.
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

/** Bookmarks are stored in the document with the user's email address. Guests who can only read can't add any. */
export const canBookmark = (role: string, linkPermission?: string) =>
  role !== 'GUEST' || hasViewerPermission(role, 'annotate', linkPermission);
