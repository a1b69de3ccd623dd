/*
 * Passes a document's id and a permission to the mounted dialog; without one, the request is
 * dropped, not queued.
 */
import type { DocumentLinkPermission } from '@/state/document/documentEnums';
import { createDialogService } from './createDialogService';

interface RequestPermissionHandle {
  show(documentId: string, permission: DocumentLinkPermission): void;
}

export const [ModalRequestPermissionRef, ModalRequestPermissionService] =
  createDialogService<RequestPermissionHandle>('show');
