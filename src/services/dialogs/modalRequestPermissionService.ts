import type { DocumentLinkPermission } from '@/state/document/documentEnums';
import { createDialogService } from './createDialogService';

interface RequestPermissionHandle {
  show(documentId: string, permission: DocumentLinkPermission): void;
}

/** Dialog to request a role from a document's owner. */
export const [ModalRequestPermissionRef, ModalRequestPermissionService] =
  createDialogService<RequestPermissionHandle>('show');
