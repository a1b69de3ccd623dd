/*
 * Decides which actions a user may take on a document. Four cumulative permission lists are
 * assigned to roles in two tables, one for roles in the document and one for roles in the
 * organization or team. permissionsOfDocument picks the table from the document's type, sharing
 * state and owner. It returns the shared lists themselves, so callers must not modify them.
 */
import { DocumentTypes, RoleOfDocument, RoleOrgFilter } from '@/state/document/documentEnums';
import type { DocumentData } from '@/state/records';

export const DocumentPermission = {
  INFO: 'INFO',
  MAKE_A_COPY: 'MAKE_A_COPY',
  DOWNLOAD: 'DOWNLOAD',
  RENAME: 'RENAME',
  SHARED: 'SHARED',
  STAR: 'STAR',
  MOVE: 'MOVE',
  SYNC: 'SYNC',
  REMOVE: 'REMOVE',
} as const;
export type DocumentPermission = (typeof DocumentPermission)[keyof typeof DocumentPermission];

type Permissions = readonly DocumentPermission[];

const { INFO, MAKE_A_COPY, STAR, SHARED, DOWNLOAD, SYNC, REMOVE, RENAME, MOVE } = DocumentPermission;
/**
 * Each list below extends the one before it, from six permissions here to nine in everything, so
 * an addition here reaches every role in both tables.
 */
const always: Permissions = [INFO, MAKE_A_COPY, STAR, SHARED, DOWNLOAD, SYNC];
const andRemove: Permissions = [...always, REMOVE];
const andRename: Permissions = [...andRemove, RENAME];
const everything: Permissions = [...andRename, MOVE];

export const RulesWithRoleOfDocument: Partial<Record<string, Permissions>> = {
  [RoleOfDocument.OWNER]: everything,
  [RoleOfDocument.SHARER]: andRename,
  [RoleOfDocument.EDITOR]: andRemove,
  [RoleOfDocument.VIEWER]: andRemove,
  [RoleOfDocument.SPECTATOR]: andRemove,
  [RoleOfDocument.GUEST]: andRemove,
};

/** Permissions by role in the selected Zurava or team, even if the document belongs to another one. */
export const RulesRoleOfUser: Partial<Record<string, Permissions>> = {
  [RoleOrgFilter.MEMBER]: always,
  [RoleOrgFilter.BILLING_MODERATOR]: everything,
  [RoleOrgFilter.ORGANIZATION_ADMIN]: everything,
  [RoleOrgFilter.ADMIN]: everything,
  [RoleOrgFilter.TEAM_ADMIN]: everything,
};

export interface PermissionContext {
  userId?: string;
  roleInOrganization?: string;
  roleInTeam?: string;
}

/** The role in a shared document takes precedence over ownership, and ownership over the role in the Zurava or team. */
export function permissionsOfDocument(
  document: Pick<DocumentData, 'documentType' | 'ownerId' | 'roleOfDocument' | 'isShared'>,
  { userId, roleInOrganization, roleInTeam }: PermissionContext,
): Permissions {
  // A missing role counts as SPECTATOR, which still includes REMOVE, but an unknown role finds no
  // entry and gets no permissions.
  const role = document.roleOfDocument?.toUpperCase() || RoleOfDocument.SPECTATOR;
  const byDocument = RulesWithRoleOfDocument[role] ?? [];
  const ownerType = document.documentType?.toUpperCase();
  // Ownership by ID isn't considered for personal documents: an owner whose role is EDITOR gets
  // REMOVE but not RENAME.
  if (ownerType === DocumentTypes.Personal) return byDocument;
  if (ownerType !== DocumentTypes.Organization && ownerType !== DocumentTypes.OrganizationTeam) return [];
  if (document.isShared) return byDocument;
  // Creators who have left the Zurava or team may still have the link.
  const isCreator = document.ownerId && document.ownerId === userId && role !== RoleOfDocument.GUEST;
  if (role === RoleOfDocument.OWNER || isCreator) return everything;
  const membership = ownerType === DocumentTypes.Organization ? roleInOrganization : roleInTeam;
  // Roles are matched in lower case here but in upper case for documents, so "ADMIN" is found as
  // "admin". A missing role counts as a member; an unknown one gets nothing.
  return RulesRoleOfUser[membership?.toLowerCase() || RoleOrgFilter.MEMBER] ?? [];
}
