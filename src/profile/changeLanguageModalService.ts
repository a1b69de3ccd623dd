import { createDialogService } from '@/services/dialogs/createDialogService';

export interface LanguageDialogHandle {
  open(): void;
  close(): void;
}

/** In the order of the language picker. */
export const ListLanguages = [
  { code: 'en', label: 'English' },
  { code: 'es', label: 'Español' },
  { code: 'pt', label: 'Português' },
  { code: 'fr', label: 'Français' },
  { code: 'vi', label: 'Tiếng Việt' },
];

export const [ChangeLanguageModalRef, ChangeLanguageModalService] = createDialogService<LanguageDialogHandle>(
  'open',
  'close',
);
