import { checkCanRequestUpdatePermission } from '@/documents/documentRoles';
import { DocumentHelperService } from '@/services/dialogs/documentHelperService';
import { DocumentLinkPermission, RoleOfDocument } from '@/state/document/documentEnums';
import { type DocumentRight, mayWithDocument } from '@/xfdf/documentRights';
import { openedDocument, signedInUser } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';

/** Where the user's role may ask for more. */
function offerToAskFor(permission: DocumentLinkPermission) {
  const { _id: documentId = '', roleOfDocument } = openedDocument();
  if (checkCanRequestUpdatePermission(roleOfDocument, permission)) {
    DocumentHelperService.requestAccessPermission({ documentId, permission });
  }
}

const may = (right: DocumentRight) => {
  const { roleOfDocument, shareSetting } = openedDocument();
  // Without a role the document is the user's own.
  return mayWithDocument(roleOfDocument || RoleOfDocument.OWNER, right, shareSetting?.permission);
};

export const permissionRequest: CreateViewerFeature = () => ({
  answers: {
    onShowModalRequestPermissionEdit: () => offerToAskFor(DocumentLinkPermission.Edit),
    onShowModalRequestPermissionComment: () => offerToAskFor(DocumentLinkPermission.Comment),
  },
  lends: {
    checkMayComment() {
      if (!may('mark')) offerToAskFor(DocumentLinkPermission.Comment);
      return may('mark');
    },
    mayChangeMarkOf: (author) => may(author === signedInUser().email ? 'mark' : 'changeMarksOfOthers'),
  },
});
