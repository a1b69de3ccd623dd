import { createDialogService } from '@/services/dialogs/createDialogService';

/** 1: the personal documents were moved into this Zurava; 2: uploads now go to the Zurava's My Documents. */
export type ToolTipMigrationType = 1 | 2;

interface MountedToolTip {
  show(options: { type: ToolTipMigrationType }): void;
  close(): void;
}

export const [ToolTipModalProviderRef, ToolTipMigrationDocumentService] = createDialogService<MountedToolTip>(
  'show',
  'close',
);
