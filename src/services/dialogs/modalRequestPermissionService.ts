import { createRef } from 'react';
import type { DocumentLinkPermission } from '@/state/document/documentEnums';

interface RequestPermissionHandle {
  show(documentId: string, permission: DocumentLinkPermission): void;
}

/** Asks a document's owner for a role. */
export const ModalRequestPermissionRef = createRef<RequestPermissionHandle>();
