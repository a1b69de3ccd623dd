import { checkCanRequestUpdatePermission } from '@/documents/documentRoles';
import { DocumentHelperService } from '@/services/dialogs/documentHelperService';
import type { DocumentLinkPermission } from '@/state/document/documentEnums';
import { openedDocument } from './ViewerSession';

/** Where the user's role may ask for more. */
export function offerToAskFor(permission: DocumentLinkPermission) {
  const { _id: documentId = '', roleOfDocument } = openedDocument();
  if (checkCanRequestUpdatePermission(roleOfDocument, permission)) {
    DocumentHelperService.requestAccessPermission({ documentId, permission });
  }
}
