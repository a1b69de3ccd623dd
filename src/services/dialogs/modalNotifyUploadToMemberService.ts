import { type Answers, askDialog, createDialogService } from './createDialogService';

export const [ModalNotifyUploadToMemberRef] = createDialogService<{ show(answers: Answers<boolean>): void }>();

export const ModalNotifyUploadToMemberService = {
  /** True for yes, false for no; fails at once while the dialog isn't mounted. */
  show: (answers: Answers<boolean> = {}) => askDialog(ModalNotifyUploadToMemberRef.current?.show, answers, false),
};
