/*
 * Answers two questions about a document: whether a role may ask for a higher permission, and
 * which of the user's organizations the document belongs to. The second is found by taking an ID
 * from belongsTo, according to its type, and looking it up in the user's organizations.
 */
import { DocumentLinkPermission, DocumentTypes, RoleOfDocument } from '@/state/document/documentEnums';
import type { DocumentData, OrganizationData, OrgSelect } from '@/state/records';

const { EDITOR, VIEWER, SPECTATOR, GUEST } = RoleOfDocument;

/**
 * Keyed by the wanted permission. Owners and sharers appear in no list, so they can't request
 * anything.
 */
const rolesThatCanRequest: Partial<Record<string, string[]>> = {
  [DocumentLinkPermission.Share]: [EDITOR, VIEWER, SPECTATOR, GUEST],
  [DocumentLinkPermission.Edit]: [VIEWER, SPECTATOR, GUEST],
  [DocumentLinkPermission.Comment]: [SPECTATOR, GUEST],
};

/** True if a user with this role can request the permission from the owner. */
export const checkCanRequestUpdatePermission = (role: string | undefined, permission: string) =>
  !!role && !!rolesThatCanRequest[permission]?.includes(role.toUpperCase());

export function organizationIdOf({ belongsTo }: Pick<DocumentData, 'belongsTo'>) {
  switch (belongsTo?.type) {
    case DocumentTypes.Personal:
      return belongsTo.workspaceId;
    case DocumentTypes.Organization:
      return belongsTo.location?._id;
    case DocumentTypes.OrganizationTeam:
      return belongsTo.location?.ownedOrgId;
    default:
      return undefined;
  }
}

/** Returns the document's Zurava, or undefined if the user isn't a member. */
export function getOrgOfDoc(given: {
  organizations: OrgSelect[];
  currentDocument: Pick<DocumentData, 'belongsTo'>;
}): OrganizationData | undefined {
  // The check on id matters: an undefined id would otherwise equal the missing _id of an entry
  // without an organization.
  const id = organizationIdOf(given.currentDocument);
  return id ? given.organizations.find(({ organization }) => organization?._id === id)?.organization : undefined;
}
