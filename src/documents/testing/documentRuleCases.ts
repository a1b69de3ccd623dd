/*
 * A table of expected permissions, written as data so that a rule can be checked row by row. Each
 * row describes a document's owner, the user's relation to it and the actions allowed as a result.
 * It contains no logic: a changed rule means changed rows.
 */
import type { DocumentPermission } from '../documentPermissions';

/**
 * Optional fields left out of a row mean that the case doesn't set them, not that a default
 * applies.
 */
export interface DocumentRuleCase {
  /**
   * Says who owns the document, independently of the user's own role.
   */
  ownerType: 'PERSONAL' | 'ORGANIZATION' | 'ORGANIZATION_TEAM';
  /** The user has access by invitation, not as a member. */
  isShared?: boolean;
  /**
   * The role on the document itself. It can outweigh membership: a Zurava member without it may do
   * nothing to an organization document, but with OWNER may do everything.
   */
  role?: 'OWNER' | 'SHARER' | 'EDITOR' | 'VIEWER' | 'SPECTATOR';
  /** The user's roles in the selected Zurava and team. Shared documents don't belong to these. */
  zuravaRole?: 'organization_admin' | 'billing_moderator' | 'team_admin' | 'member';
  /**
   * Counts for team documents only: a team admin who is a plain Zurava member gets nothing on an
   * ORGANIZATION document.
   */
  teamRole?: 'admin' | 'member';
  /**
   * The complete list, so an empty array means that none of the actions is allowed.
   */
  may: DocumentPermission[];
}

/**
 * Spread into a row to mark access by invitation.
 */
const shared = { isShared: true } as const;
/**
 * One array shared by several rows, so it must not be modified.
 */
const everything: DocumentPermission[] = ['RENAME', 'MOVE', 'REMOVE'];

/** Expected permissions in a document's action sheet. The server must allow exactly the same. */
export const documentRuleCases: DocumentRuleCase[] = [
  { ownerType: 'PERSONAL', role: 'OWNER', may: everything },
  { ownerType: 'PERSONAL', ...shared, role: 'SHARER', may: ['RENAME', 'REMOVE'] },
  { ownerType: 'PERSONAL', ...shared, role: 'EDITOR', may: ['REMOVE'] },
  { ownerType: 'PERSONAL', ...shared, role: 'VIEWER', may: ['REMOVE'] },
  { ownerType: 'PERSONAL', ...shared, role: 'SPECTATOR', zuravaRole: 'organization_admin', may: ['REMOVE'] },

  { ownerType: 'ORGANIZATION', zuravaRole: 'organization_admin', may: everything },
  { ownerType: 'ORGANIZATION', zuravaRole: 'billing_moderator', may: everything },
  { ownerType: 'ORGANIZATION', zuravaRole: 'team_admin', may: everything },
  { ownerType: 'ORGANIZATION', zuravaRole: 'member', may: [] },
  { ownerType: 'ORGANIZATION', zuravaRole: 'member', teamRole: 'admin', may: [] },
  { ownerType: 'ORGANIZATION', role: 'OWNER', zuravaRole: 'member', may: everything },
  { ownerType: 'ORGANIZATION', ...shared, role: 'SHARER', may: ['RENAME', 'REMOVE'] },
  { ownerType: 'ORGANIZATION', ...shared, role: 'EDITOR', zuravaRole: 'organization_admin', may: ['REMOVE'] },

  { ownerType: 'ORGANIZATION_TEAM', zuravaRole: 'member', teamRole: 'admin', may: everything },
  { ownerType: 'ORGANIZATION_TEAM', zuravaRole: 'member', teamRole: 'member', may: [] },
  { ownerType: 'ORGANIZATION_TEAM', zuravaRole: 'organization_admin', teamRole: 'member', may: [] },
  { ownerType: 'ORGANIZATION_TEAM', role: 'OWNER', zuravaRole: 'member', teamRole: 'member', may: everything },
  { ownerType: 'ORGANIZATION_TEAM', ...shared, role: 'VIEWER', teamRole: 'admin', may: ['REMOVE'] },
];
