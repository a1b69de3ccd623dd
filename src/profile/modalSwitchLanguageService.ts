import { createRef } from 'react';
import type { LanguageDialogHandle } from './changeLanguageModalService';

export const SwitchLanguageModalRef = createRef<LanguageDialogHandle>();

export const ModalSwitchLanguageService = {
  open: () => SwitchLanguageModalRef.current?.open(),
  close: () => SwitchLanguageModalRef.current?.close(),
};
