import type { OrganizationData } from '@/state/records';
import { createDialogService, type DialogCallbacks, promptUser } from './createDialogService';

interface NotifyOptions extends DialogCallbacks<boolean> {
  /** Where the document is uploaded to. Another Zurava may be selected before the user answers. */
  zurava: OrganizationData;
}

export const [ModalNotifyUploadToMemberRef, , findDialog] = createDialogService<{
  show(options: NotifyOptions): void;
}>();

export const ModalNotifyUploadToMemberService = {
  /** Resolves to the user's answer. Rejects if the dialog isn't mounted. */
  show: (options: NotifyOptions) => promptUser(findDialog()?.show, options, false),
};
