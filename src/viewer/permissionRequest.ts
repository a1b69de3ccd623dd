import { checkCanRequestUpdatePermission } from '@/documents/documentRoles';
import { DocumentHelperService } from '@/services/dialogs/documentHelperService';
import { isSignedIn } from '@/services/storeAccess';
import { DocumentLinkPermission, RoleOfDocument } from '@/state/document/documentEnums';
import { hasViewerPermission, type ViewerPermission } from '@/xfdf/viewerPermissions';
import { openedDocument, signedInUser } from './session/openedDocument';
import type { CreateViewerFeature } from './session/viewerFeature';

/** Lets the user request a permission, unless their role doesn't allow that. */
export function offerPermissionRequest(permission: DocumentLinkPermission) {
  const { _id: documentId = '', roleOfDocument } = openedDocument();
  if (checkCanRequestUpdatePermission(roleOfDocument, permission)) {
    DocumentHelperService.requestAccessPermission({ documentId, permission });
  }
}

const hasPermission = (permission: ViewerPermission) => {
  const { roleOfDocument, shareSetting } = openedDocument();
  // A document without a role is the user's own.
  return hasViewerPermission(roleOfDocument || RoleOfDocument.OWNER, permission, shareSetting?.permission);
};

export const permissionRequest: CreateViewerFeature = ({ signIn }) => ({
  eventHandlers: {
    onShowModalRequestPermissionEdit: () => offerPermissionRequest(DocumentLinkPermission.Edit),
    onShowModalRequestPermissionComment: () => offerPermissionRequest(DocumentLinkPermission.Comment),
  },
  contextValues: {
    checkCanComment() {
      // Signed-out users can only comment in local files, where their comments are kept.
      if (!isSignedIn() && !openedDocument().service?.startsWith('device')) {
        signIn.open();
        return false;
      }
      if (!hasPermission('mark')) offerPermissionRequest(DocumentLinkPermission.Comment);
      return hasPermission('mark');
    },
    canChangeAnnotationOf: (author) => hasPermission(author === signedInUser().email ? 'mark' : 'changeMarksOfOthers'),
  },
});
