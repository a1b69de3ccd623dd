import { createDialogService } from '@/services/dialogs/createDialogService';
import type { LanguageDialogHandle } from './changeLanguageModalService';

export const [SwitchLanguageModalRef, ModalSwitchLanguageService] = createDialogService<LanguageDialogHandle>(
  'open',
  'close',
);
