import { createRef } from 'react';

/** 1: the personal documents were moved into this Zurava; 2: uploads now go to the Zurava's My Documents. */
export type ToolTipMigrationType = 1 | 2;

interface MountedToolTip {
  show(type: ToolTipMigrationType): void;
  hide(): void;
}

export const ToolTipModalProviderRef = createRef<MountedToolTip>();

export const ToolTipMigrationDocumentService = {
  show: ({ type }: { type: number }) => ToolTipModalProviderRef.current?.show(type === 1 ? 1 : 2),
  close: () => ToolTipModalProviderRef.current?.hide(),
};
