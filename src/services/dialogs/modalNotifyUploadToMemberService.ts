import { createDialogService, type DialogCallbacks, promptUser } from './createDialogService';

export const [ModalNotifyUploadToMemberRef] = createDialogService<{ show(answers: DialogCallbacks<boolean>): void }>();

export const ModalNotifyUploadToMemberService = {
  /** True for yes, false for no; fails at once while the dialog isn't mounted. */
  show: (answers: DialogCallbacks<boolean> = {}) =>
    promptUser(ModalNotifyUploadToMemberRef.current?.show, answers, false),
};
