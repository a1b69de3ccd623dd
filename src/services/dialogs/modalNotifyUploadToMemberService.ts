import { createRef } from 'react';

export interface NotifyUploadAnswers {
  onPressYes(): void;
  onPressNo(): void;
}

export const ModalNotifyUploadToMemberRef = createRef<{ show(answers: NotifyUploadAnswers): void }>();

export const ModalNotifyUploadToMemberService = {
  /** True for yes, false for no; fails at once while the dialog isn't mounted. */
  show({ onPressYes, onPressNo }: Partial<NotifyUploadAnswers> = {}): Promise<boolean> {
    return new Promise((resolve, reject) => {
      if (!ModalNotifyUploadToMemberRef.current) {
        reject();
        return;
      }
      ModalNotifyUploadToMemberRef.current.show({
        onPressYes: () => {
          onPressYes?.();
          resolve(true);
        },
        onPressNo: () => {
          onPressNo?.();
          resolve(false);
        },
      });
    });
  },
};
