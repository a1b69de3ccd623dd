import { useEffect } from 'react';
import { ToastService } from '@/services/dialogs/toastService';

/** Shows toasts at the top of the window while something with buttons is open at the bottom. */
export const useToastsAtTop = (isOpen: boolean) =>
  useEffect(() => (isOpen ? ToastService.moveToastsToTop() : undefined), [isOpen]);
