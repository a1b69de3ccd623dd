/*
 * Chooses by the user's role between a permission request and one of two share screens, for
 * personal and for other documents.
 */
import { DocumentHelperService } from '@/services/dialogs/documentHelperService';
import { DocumentLinkPermission } from '@/state/document/documentEnums';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentData } from '@/state/records';
import { checkCanRequestUpdatePermission } from './documentRoles';

/** Opens the share screen, or offers to request permission. Needs an up-to-date `roleOfDocument`. */
export function openShareScreen(
  { _id: documentId, roleOfDocument, isPersonal }: Pick<DocumentData, '_id' | 'roleOfDocument' | 'isPersonal'>,
  onClose?: () => void,
) {
  // The same permission is checked and then requested, so the two can't drift apart.
  const permission = DocumentLinkPermission.Share;
  if (checkCanRequestUpdatePermission(roleOfDocument, permission)) {
    DocumentHelperService.requestAccessPermission({ documentId, permission, onClose });
  } else {
    // `onClose` isn't called on this path; it is passed on only with a permission request.
    NavigationService.navigate(isPersonal ? RouteName.SHARE_DOCUMENT : RouteName.SHARE_DOCUMENT_ORG, { documentId });
  }
}
