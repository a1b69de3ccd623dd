/*
 * Answers whether the current user may do something with a document, from the user's id and the
 * roles in the selected organization and team.
 */
import { getCurrentUserId, getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import type { DocumentData } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { type DocumentPermission, permissionsOfDocument } from './documentPermissions';

export function useDocumentPermissions({ document }: { document: DocumentData }) {
  const userId = useAppSelector(getCurrentUserId);
  // With no organization or team selected, the role is undefined and is passed on as such.
  const roleInOrganization = useAppSelector(getOrgSelect)?.role;
  const roleInTeam = useAppSelector(getTeamSelected)?.roleOfUser;
  const permissions = permissionsOfDocument(document, { userId, roleInOrganization, roleInTeam });
  return { hasPermission: (permission: DocumentPermission) => permissions.includes(permission) };
}
