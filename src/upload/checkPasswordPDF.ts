import { decryptPDF, isPDFRequiredPassword } from '@/platform/webViews/pdfEngine';
import { type DecryptRequest, ModalDecryptService } from '@/services/dialogs/modalDecryptService';
import { ToastService } from '@/services/dialogs/toastService';
import { extractError } from '@/services/errors/extractError';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';

export interface PasswordCheckResult {
  isUnlockSuccess: boolean;
  password: string;
  /** Path of the local file. A protected file stays encrypted, and opens with `password`. */
  localUrl: string;
  errorMessage?: string;
  isPDFCorrupted?: boolean;
}

/** Error messages for files that no password can open. */
const DAMAGED_FILE_ERRORS = [
  'PDF CORRUPTED',
  'Encrypted files are not supported at this time',
  'PDF header not found. The file is not a valid PDF document',
  'The document is encrypted. The correct password has to be provided to open the document',
];

async function testAgain(localUrl: string, password: string): Promise<PasswordCheckResult> {
  try {
    return { isUnlockSuccess: await decryptPDF(localUrl, password), password, localUrl };
  } catch {
    ToastService.error({ msg: 'Error when decrypt PDF' });
    return { isUnlockSuccess: false, password: '', localUrl };
  }
}

/** Checks whether a file can be opened, and asks the user for a missing password. Never throws. */
export async function checkPasswordPDF(file: {
  uri: string;
  mimeType: string;
  passwordInit?: string;
  /** `fileName` is needed if the user may not know which file the prompt is about. */
  prompt?: Pick<DecryptRequest, 'fileName' | 'screen' | 'signal'>;
  /** The prompt waits for this promise. */
  beforePasswordPrompt?: () => Promise<void>;
}): Promise<PasswordCheckResult> {
  try {
    const { requiredPassword, url } = await isPDFRequiredPassword(file.uri, convertMimeTypeToLowerCase(file.mimeType));
    if (!requiredPassword) return { isUnlockSuccess: true, password: '', localUrl: url };
    if (file.passwordInit && (await decryptPDF(url, file.passwordInit))) {
      return { isUnlockSuccess: true, password: file.passwordInit, localUrl: url };
    }
    await file.beforePasswordPrompt?.();
    const password = await ModalDecryptService.show({ pathString: url, ...file.prompt });
    return password ? await testAgain(url, password) : { isUnlockSuccess: false, password: '', localUrl: url };
  } catch (error) {
    const { message } = extractError(error);
    const isPDFCorrupted = DAMAGED_FILE_ERRORS.some((text) => message.includes(text));
    const failure = { isUnlockSuccess: false, password: '', localUrl: '' };
    return isPDFCorrupted
      ? { ...failure, errorMessage: 'Invalid file format', isPDFCorrupted }
      : { ...failure, errorMessage: '' };
  }
}
