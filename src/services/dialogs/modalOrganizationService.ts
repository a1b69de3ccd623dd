import { createRef } from 'react';

interface WorkspacePicker {
  open(): void;
  close(): void;
}

export const ModalOrganizationRef = createRef<WorkspacePicker>();

/** The sheet in which the user switches between the personal workspace and the Zuravas. */
export const ModalOrganizationService = {
  open: () => ModalOrganizationRef.current?.open(),
  close: () => ModalOrganizationRef.current?.close(),
};
