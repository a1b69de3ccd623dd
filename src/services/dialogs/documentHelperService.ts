import { type DocumentLinkPermission, ROLE_DOCUMENT_PERMISSION } from '@/state/document/documentEnums';
import { ImageAssets } from '@/ui/images/imageAssets';
import { ConfirmModalService } from './confirmModalService';
import { ModalRequestPermissionService } from './modalRequestPermissionService';

interface AccessRequest {
  documentId: string;
  /** A role that the user can request, according to `checkCanRequestUpdatePermission`. */
  permission: DocumentLinkPermission;
  onClose?: () => void;
}

export const DocumentHelperService = {
  /** Shows which role a feature requires and lets the user request it. */
  requestAccessPermission({ documentId, permission, onClose }: AccessRequest) {
    const label = ROLE_DOCUMENT_PERMISSION[permission] ?? '';
    void ConfirmModalService.show({
      image: ImageAssets.IC_REQUEST_PERMISSION,
      title: 'Permission required',
      content: `Only user with ${label} permission can use this feature`,
      labelButtonYes: `Request ${label.toLowerCase()} access`,
      onPressYes: () => ModalRequestPermissionService.show(documentId, permission),
      enableBackDrop: true,
      onClose,
    });
  },
};
