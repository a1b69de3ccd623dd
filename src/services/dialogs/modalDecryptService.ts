import { createDialogService, type DialogCallbacks, promptUser } from './createDialogService';

/** "Yes" brings a password that opens the file. */
export interface DecryptRequest extends DialogCallbacks<string> {
  /** The local file to unlock. */
  pathString: string;
  /** Of one among several. */
  fileName?: string;
}

interface DecryptHandle {
  show(request: DecryptRequest): void;
  /** Asks no more and answers nobody. */
  close(): void;
}

export const [ModalDecryptPDFRef, { close }] = createDialogService<DecryptHandle>('close');

export const ModalDecryptService = {
  /** Succeeds with a tested password, or with the empty text when the user gives up. */
  show: (request: DecryptRequest) => promptUser(ModalDecryptPDFRef.current?.show, request, ''),
  close,
};
