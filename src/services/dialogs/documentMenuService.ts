import { createRef } from 'react';
import type { DocumentData, FolderData } from '@/state/records';

export type DocumentMenuTarget =
  { selectedDoc: DocumentData; selectFolder?: undefined } | { selectFolder: FolderData; selectedDoc?: undefined };

export interface DocumentMenuHandle {
  open(target: DocumentMenuTarget): void;
  close(): void;
}

export const DocumentMenuRef = createRef<DocumentMenuHandle>();

/** The sheet that lists what the user may do with one document or folder. */
export const DocumentMenuService = {
  open: (target: DocumentMenuTarget) => DocumentMenuRef.current?.open(target),
  close: () => DocumentMenuRef.current?.close(),
};
