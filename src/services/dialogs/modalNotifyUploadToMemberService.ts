import { createDialogService, type DialogCallbacks, promptUser } from './createDialogService';

export const [ModalNotifyUploadToMemberRef, , findDialog] = createDialogService<{
  show(answers: DialogCallbacks<boolean>): void;
}>();

export const ModalNotifyUploadToMemberService = {
  /** Resolves to the user's answer. Rejects if the dialog isn't mounted. */
  show: (answers: DialogCallbacks<boolean> = {}) => promptUser(findDialog()?.show, answers, false),
};
