import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { dispatch, getState, isSignedIn } from '@/services/storeAccess';
import { autoSignInWithCredentialsFromOpenGoogle } from '@/state/authentication/authenticationSlice';
import { DeviceFile } from '@/state/document/documentEnums';
import type { CredentialsFromOpenGoogle } from '@/state/records';
import { ImageAssets } from '@/ui/images/imageAssets';
import { readUnopened } from '@/viewer/outbox/unopenedFiles';

/** True if a file was opened or shared without an account. The next user to sign in becomes its owner. */
const hasFileWithoutOwner = () =>
  readUnopened().some(({ file, ownerId }) => file && !ownerId) ||
  Object.values(getState().document.viewerDocuments).some(({ service }) => service === DeviceFile.OPEN);

const confirmAccount = (email = 'another user') =>
  ConfirmModalService.isConfirmed({
    image: ImageAssets.TOAST_INFO,
    title: `Sign in as ${email}?`,
    content: 'The link belongs to this account. The file that you opened without signing in will be saved there, too.',
    labelButtonYes: 'Sign in',
    labelButtonNo: 'Cancel',
  });

/**
 * Signs in with the credentials of a link. It may come from a stranger, who has chosen the account, so no file may go
 * there unless the user agrees.
 */
export async function signInFromDrive(credentials: CredentialsFromOpenGoogle, documentId: string) {
  if (hasFileWithoutOwner() && !(await confirmAccount(credentials.email))) return;
  // The user may have signed in in another tab meanwhile.
  if (!isSignedIn()) dispatch(autoSignInWithCredentialsFromOpenGoogle({ ...credentials, documentId }));
}
