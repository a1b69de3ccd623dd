import { createRef } from 'react';

interface RequestPermissionHandle {
  show(documentId: string, permission: string): void;
}

/** Asks a document's owner for a role. */
export const ModalRequestPermissionRef = createRef<RequestPermissionHandle>();
