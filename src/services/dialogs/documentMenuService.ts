/*
 * Opens and closes a mounted menu for either one document or one folder; the calls do nothing
 * while no menu is mounted.
 */
import type { DocumentData, FolderData } from '@/state/records';
import { createDialogService } from './createDialogService';

export type DocumentMenuTarget =
  { selectedDoc: DocumentData; selectFolder?: undefined } | { selectFolder: FolderData; selectedDoc?: undefined };

interface DocumentMenuHandle {
  open(target: DocumentMenuTarget): void;
  close(): void;
}

export const [DocumentMenuRef, DocumentMenuService] = createDialogService<DocumentMenuHandle>('open', 'close');
