import { useState } from 'react';
import { DropboxService } from '@/cloud/dropboxService';
import { GoogleService } from '@/cloud/googleService';
import type { FormFile } from '@/platform/fileStore.types';
import { ToastService } from '@/services/dialogs/toastService';
import { extractError } from '@/services/extractError';
import { getState } from '@/services/storeAccess';

type Outcome = 'done' | 'cancelled' | 'expired' | 'denied' | 'failed';

async function sendToGoogle(file: FormFile, parentId?: string): Promise<Outcome> {
  if (!GoogleService.getCurrentAccountGoogle() && !(await GoogleService.signInGoogle())) return 'cancelled';
  try {
    await GoogleService.insertDocumentToDrive(file, parentId);
    return 'done';
  } catch (error) {
    const { code } = extractError(error);
    if (code === '403') return 'denied';
    // Revoked meanwhile: the account that the device remembers is of no use.
    return code === '401' ? 'expired' : 'failed';
  }
}

async function sendToDropbox(file: FormFile): Promise<Outcome> {
  if (!getState().authentication.dropboxToken && !(await DropboxService.signIn())) return 'cancelled';
  try {
    const { status } = await DropboxService.insertDocumentToDropbox(file);
    if (status === 200) return 'done';
    return status === 401 ? 'expired' : 'failed';
  } catch {
    return 'failed';
  }
}

const signInAgain = (isDropbox: boolean) =>
  isDropbox ? DropboxService.signIn() : GoogleService.signInGoogleDriveAgain();

/** Uploads a copy to a cloud drive, with a sign-in on the way where one is missing. */
export function useCopyTo3rd(isDropbox: boolean, onDone: () => void) {
  const [isCopying, setIsCopying] = useState(false);

  const copy = async (file: FormFile, parentId?: string) => {
    setIsCopying(true);
    const send = () => (isDropbox ? sendToDropbox(file) : sendToGoogle(file, parentId));
    let outcome = await send();
    if (outcome === 'expired') outcome = (await signInAgain(isDropbox)) ? await send() : 'cancelled';
    setIsCopying(false);
    const name = isDropbox ? 'Dropbox' : 'Google Drive';
    if (outcome === 'done') {
      ToastService.success({ msg: `A copy is created on your ${name}` });
      onDone();
    } else if (outcome === 'denied') {
      ToastService.warning({ msg: `Failed to create a copy to ${name}. Your permission is insufficient.` });
    } else if (outcome !== 'cancelled') {
      ToastService.error({ msg: 'Something went wrong. Please try again!' });
    }
  };

  return { isCopying, copy };
}
