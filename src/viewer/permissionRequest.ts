/*
 * Decides whether the user may comment on or change annotations, and offers a way forward if not.
 * A signed-out user gets the sign-in dialog, one without the permission gets a request for access,
 * and both routes to a request end in offerPermissionRequest, which checks the role first.
 */
import { checkCanRequestUpdatePermission } from '@/documents/documentRoles';
import { DocumentHelperService } from '@/services/dialogs/documentHelperService';
import { isSignedIn } from '@/services/storeAccess';
import { DocumentLinkPermission } from '@/state/document/documentEnums';
import type { OpenViewer } from './session/OpenViewer';
import { canChangeAnnotationOf, hasPermission } from './session/permissions';
import type { CreateViewerFeature } from './session/viewerFeature';

/** Lets the user request a permission, unless their role doesn't allow that. */
export function offerPermissionRequest({ document }: OpenViewer, permission: DocumentLinkPermission) {
  const { _id: documentId = '', roleOfDocument } = document;
  // If the role rules a request out, nothing happens and the caller isn't told.
  if (checkCanRequestUpdatePermission(roleOfDocument, permission)) {
    DocumentHelperService.requestAccessPermission({ documentId, permission });
  }
}

export const permissionRequest: CreateViewerFeature = ({ signIn, viewer }) => ({
  eventHandlers: {
    onShowModalRequestPermissionEdit: () => offerPermissionRequest(viewer, DocumentLinkPermission.Edit),
    onShowModalRequestPermissionComment: () => offerPermissionRequest(viewer, DocumentLinkPermission.Comment),
  },
  contextValues: {
    checkCanComment() {
      // Signed-out users can only comment in local files, where their comments are kept.
      if (!isSignedIn() && !viewer.document.service?.startsWith('device')) {
        // A document without a service counts as not local, so it leads here too.
        signIn.open();
        return false;
      }
      if (!hasPermission(viewer.document, 'annotate')) offerPermissionRequest(viewer, DocumentLinkPermission.Comment);
      // The request above isn't awaited. True is returned only if the permission exists at this
      // moment.
      return hasPermission(viewer.document, 'annotate');
    },
    canChangeAnnotationOf: (author) => canChangeAnnotationOf(viewer.document, author),
  },
});
