import { createRef } from 'react';
import type { RouteName } from '@/state/navigation/routeName';
import { type DialogCallbacks, promptUser } from './createDialogService';

/** `onPressYes` receives a password that opens the file. */
export interface DecryptRequest extends DialogCallbacks<string> {
  /** The local file to unlock. */
  pathString: string;
  /** Shown if the file is one of several. */
  fileName?: string;
  /** The prompt is hidden while another screen is in front. */
  screen?: RouteName;
  /** Withdraws the prompt, which counts as cancelled. */
  signal?: AbortSignal;
}

interface DecryptHandle {
  show(request: DecryptRequest): void;
}

export const ModalDecryptPDFRef = createRef<DecryptHandle>();

export const ModalDecryptService = {
  /** Resolves to a password that opens the file, or to an empty string if the user cancels. */
  show: (request: DecryptRequest) => promptUser(ModalDecryptPDFRef.current?.show, request, ''),
};
