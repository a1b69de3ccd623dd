import { createDialogService } from './createDialogService';

interface WorkspacePicker {
  open(): void;
  close(): void;
}

/** Bottom sheet to switch between the personal workspace and the Zuravas. */
export const [ModalOrganizationRef, ModalOrganizationService] = createDialogService<WorkspacePicker>('open', 'close');
