import { createRef } from 'react';
import type { DocumentData } from '@/state/records';

export interface DocumentMenuTarget {
  selectedDoc: DocumentData;
}

export interface DocumentMenuHandle {
  open(target: DocumentMenuTarget): void;
  close(): void;
}

export const DocumentMenuRef = createRef<DocumentMenuHandle>();

/** The sheet that lists what the user may do with one document. */
export const DocumentMenuService = {
  open: (target: DocumentMenuTarget) => DocumentMenuRef.current?.open(target),
  close: () => DocumentMenuRef.current?.close(),
};
