import { checkCanRequestUpdatePermission } from '@/documents/documentRoles';
import { DocumentHelperService } from '@/services/dialogs/documentHelperService';
import { isSignedIn } from '@/services/storeAccess';
import { DocumentLinkPermission, RoleOfDocument } from '@/state/document/documentEnums';
import { hasViewerPermission, type ViewerPermission } from '@/xfdf/viewerPermissions';
import { openedDocument, signedInUser } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';

/** Where the user's role may ask for more. */
export function offerToAskFor(permission: DocumentLinkPermission) {
  const { _id: documentId = '', roleOfDocument } = openedDocument();
  if (checkCanRequestUpdatePermission(roleOfDocument, permission)) {
    DocumentHelperService.requestAccessPermission({ documentId, permission });
  }
}

const may = (right: ViewerPermission) => {
  const { roleOfDocument, shareSetting } = openedDocument();
  // Without a role the document is the user's own.
  return hasViewerPermission(roleOfDocument || RoleOfDocument.OWNER, right, shareSetting?.permission);
};

export const permissionRequest: CreateViewerFeature = ({ params, signInSheet }) => ({
  answers: {
    onShowModalRequestPermissionEdit: () => offerToAskFor(DocumentLinkPermission.Edit),
    onShowModalRequestPermissionComment: () => offerToAskFor(DocumentLinkPermission.Comment),
  },
  lends: {
    checkMayComment() {
      // What somebody signed out writes is kept for a file of the device alone.
      if (!isSignedIn() && !openedDocument().service?.startsWith('device')) {
        signInSheet.current?.open(params.fromShareExtension);
        return false;
      }
      if (!may('mark')) offerToAskFor(DocumentLinkPermission.Comment);
      return may('mark');
    },
    mayChangeMarkOf: (author) => may(author === signedInUser().email ? 'mark' : 'changeMarksOfOthers'),
  },
});
