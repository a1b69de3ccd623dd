import { createRef } from 'react';

export interface DecryptRequest {
  /** The local file to unlock. */
  pathString: string;
  /** Gets a password that opens the file. */
  onPressYes?: (password: string) => void;
  onPressNo?: () => void;
}

export interface DecryptHandle {
  show(request: DecryptRequest): void;
  /** Asks no more and answers nobody. */
  close(): void;
}

export const ModalDecryptPDFRef = createRef<DecryptHandle>();

export const ModalDecryptService = {
  /** Succeeds with a tested password, or with the empty text when the user gives up. */
  show: (request: DecryptRequest): Promise<string> =>
    new Promise((resolve, reject) => {
      const dialog = ModalDecryptPDFRef.current;
      if (!dialog) {
        reject('NO_REF');
        return;
      }
      dialog.show({
        ...request,
        onPressYes: (password) => {
          request.onPressYes?.(password);
          resolve(password);
        },
        onPressNo: () => {
          request.onPressNo?.();
          resolve('');
        },
      });
    }),
  close: () => ModalDecryptPDFRef.current?.close(),
};
