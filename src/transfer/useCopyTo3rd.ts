/*
 * Sends a file to Google Drive or Dropbox and tells the user how it went. One sender per drive
 * reduces replies and thrown errors to a shared `Outcome`, and `copy` turns that into a retry, a
 * toast or silence. Signing in comes before the first upload if no account is known, and once more
 * if the drive reports that access has expired.
 */
import { isAxiosError } from 'axios';
import { useState } from 'react';
import { DropboxService } from '@/cloud/dropboxService';
import { GoogleService } from '@/cloud/googleService';
import type { FormFile } from '@/platform/files/fileStore.types';
import { ToastService } from '@/services/dialogs/toastService';
import { extractError } from '@/services/errors/extractError';
import { isConnectionFailure } from '@/services/errors/handleError';
import { currentUserId } from '@/services/requests/currentUser';
import { getState } from '@/services/storeAccess';
import { NavigationService } from '@/state/navigation/navigationService';
import { useScreenKey } from '@/state/navigation/useScreenKey';
import { COPY_UNCERTAIN_MESSAGE } from './transferTexts';

type Outcome = 'done' | 'cancelled' | 'expired' | 'denied' | 'failed' | 'uncertain';

/** After a server error or a lost response, the copy may still exist in the drive. */
const outcomeOfStatus = (status = 0): Outcome => (status >= 500 ? 'uncertain' : 'failed');

/**
 * An axios error carrying status 502 gives 'uncertain', one with 400 gives 'failed'. An error
 * without a response has no status, so it counts as 0 and also gives 'failed', which is why
 * connection failures must be picked out first.
 */
function outcomeOfError(error: unknown): Outcome {
  if (isConnectionFailure(error)) return 'uncertain';
  return outcomeOfStatus(isAxiosError(error) ? error.response?.status : undefined);
}

async function sendToGoogle(file: FormFile, parentId?: string): Promise<Outcome> {
  if (!GoogleService.getCurrentAccountGoogle() && !(await GoogleService.signInGoogle())) return 'cancelled';
  try {
    await GoogleService.insertDocumentToDrive(file, parentId);
    return 'done';
  } catch (error) {
    const { code } = extractError(error);
    // Codes are compared as strings here, unlike the numeric statuses of Dropbox.
    if (code === '403') return 'denied';
    // Access was revoked, so the saved account no longer works.
    return code === '401' ? 'expired' : outcomeOfError(error);
  }
}

async function sendToDropbox(file: FormFile): Promise<Outcome> {
  if (!getState().authentication.dropboxToken && !(await DropboxService.signIn())) return 'cancelled';
  try {
    // Refusals are also read from the returned status, so a call that resolves is not yet a
    // success.
    const { status } = await DropboxService.insertDocumentToDropbox(file);
    if (status === 200) return 'done';
    return status === 401 ? 'expired' : outcomeOfStatus(status);
  } catch (error) {
    return outcomeOfError(error);
  }
}

const signInAgain = (isDropbox: boolean) =>
  isDropbox ? DropboxService.signIn() : GoogleService.signInGoogleDriveAgain();

/**
 * Uploads a copy to a cloud drive. Asks the user to sign in there first if necessary. The upload continues if the user
 * closes the screen, and its result is shown.
 */
export function useCopyTo3rd(isDropbox: boolean) {
  const screen = useScreenKey();
  const [isCopying, setIsCopying] = useState(false);

  const copy = async (file: FormFile, parentId?: string) => {
    // Remembered before the first wait, because another user may be signed in when the upload
    // ends.
    const owner = currentUserId();
    setIsCopying(true);
    const send = () => (isDropbox ? sendToDropbox(file) : sendToGoogle(file, parentId));
    let outcome = await send();
    // Retries once at most, and only while the screen is open, so that no sign-in appears after
    // the user has left. An outcome that is still 'expired' afterwards gets the general error
    // message below.
    if (outcome === 'expired' && NavigationService.isOpen(screen))
      outcome = (await signInAgain(isDropbox)) ? await send() : 'cancelled';
    setIsCopying(false);
    // Another user must not see this result or be navigated by it.
    if (currentUserId() !== owner) return;
    const name = isDropbox ? 'Dropbox' : 'Google Drive';
    if (outcome === 'done') {
      ToastService.success({ msg: `A copy is created on your ${name}` });
      NavigationService.goBack(screen);
    } else if (outcome === 'denied') {
      ToastService.warning({ msg: `Failed to create a copy to ${name}. Your permission is insufficient.` });
    } else if (outcome !== 'cancelled') {
      const msg = outcome === 'uncertain' ? COPY_UNCERTAIN_MESSAGE : 'Something went wrong. Please try again!';
      ToastService.error({ msg });
    }
  };

  return { isCopying, copy };
}
