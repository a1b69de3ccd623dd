import { checkCanRequestUpdatePermission } from '@/documents/documentRoles';
import { DocumentHelperService } from '@/services/dialogs/documentHelperService';
import { DocumentLinkPermission } from '@/state/document/documentEnums';
import { openedDocument } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';

/** Where the user's role may ask for more. */
export function offerToAskFor(permission: DocumentLinkPermission) {
  const { _id: documentId = '', roleOfDocument } = openedDocument();
  if (checkCanRequestUpdatePermission(roleOfDocument, permission)) {
    DocumentHelperService.requestAccessPermission({ documentId, permission });
  }
}

export const permissionRequest: CreateViewerFeature = () => ({
  answers: {
    onShowModalRequestPermissionEdit: () => offerToAskFor(DocumentLinkPermission.Edit),
    onShowModalRequestPermissionComment: () => offerToAskFor(DocumentLinkPermission.Comment),
  },
});
