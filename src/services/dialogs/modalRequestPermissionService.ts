import type { DocumentLinkPermission } from '@/state/document/documentEnums';
import { createDialogService } from './createDialogService';

interface RequestPermissionHandle {
  show(documentId: string, permission: DocumentLinkPermission): void;
}

/** Asks a document's owner for a role. */
export const [ModalRequestPermissionRef, ModalRequestPermissionService] =
  createDialogService<RequestPermissionHandle>('show');
