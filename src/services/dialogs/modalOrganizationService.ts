import { createDialogService } from './createDialogService';

interface WorkspacePicker {
  open(): void;
  close(): void;
}

/** The sheet in which the user switches between the personal workspace and the Zuravas. */
export const [ModalOrganizationRef, ModalOrganizationService] = createDialogService<WorkspacePicker>('open', 'close');
