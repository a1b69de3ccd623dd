import { createDialogService } from '@/services/dialogs/createDialogService';

export const ModalMode = { Google: 'GOOGLE', Dropbox: 'DROPBOX' } as const;
export type ModalMode = (typeof ModalMode)[keyof typeof ModalMode];

export const TabModalPickerType = { SHARED_TAB: 'Shared', MY_DRIVE: 'My Drive', MY_DROPBOX: 'My Dropbox' } as const;
export type TabModalPickerType = (typeof TabModalPickerType)[keyof typeof TabModalPickerType];

/** A chosen folder of Google Drive. */
export interface ModalPickerLocation {
  /** Undefined at the top level of a tab. */
  parentId?: string;
  name: string;
  shared: boolean;
}

export interface ModalPickerOption {
  /** Called with the open folder when the user taps "Select". If undefined, the chosen files are imported. */
  callBack?: (location: ModalPickerLocation) => void;
  onlyFolder?: boolean;
}

interface ModalPickerHandle {
  open(mode: ModalMode, option?: ModalPickerOption): void;
  close(): void;
}

export const [ModalPickerRef, ModalPickerService, findPicker] = createDialogService<ModalPickerHandle>('open', 'close');
