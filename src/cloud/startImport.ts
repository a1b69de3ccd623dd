import { googleSignIn } from '@/platform/googleSignIn';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ToastService } from '@/services/dialogs/toastService';
import { apiEndpoint } from '@/services/endpoints';
import { delay } from '@/services/requestHelpers';
import { getState } from '@/services/storeAccess';
import { TrackingEvent } from '@/services/trackingEvent';
import { TRACKING_EVENT } from '@/services/trackingVocabulary';
import { ImageAssets } from '@/ui/images/imageAssets';
import { cloudTexts } from './cloudTexts';
import { DropboxService } from './dropboxService';
import { type GoogleConnection, GoogleService } from './googleService';
import { ModalMode, ModalPickerService } from './modalPickerService';

const [driveScope] = apiEndpoint.google.driveScopes;

/** Lets a closing page or menu come to rest. */
const TOAST_DELAY = 500;

/** Signed in is not enough: the person may have left out the right to the drive. */
function acceptGoogleSignIn(connection?: GoogleConnection) {
  if (!connection?.hasGoogleDriveScope) return false;
  const isSharedAccount = connection.email === getState().authentication.currentUser.email;
  TrackingEvent.logEvent(TRACKING_EVENT.DRIVE_STORAGE_CONNECT, { isSharedAccount: String(isSharedAccount) });
  return true;
}

async function findGoogleAccount() {
  const account = GoogleService.getCurrentAccountGoogle();
  if (account) return account;
  googleSignIn.configure(GoogleService.defaultGoogleConfig);
  return googleSignIn.signInSilently();
}

async function connectGoogle() {
  const { googleAccessToken, googleEmail } = getState().authentication;
  try {
    if (GoogleService.isSignedIn() && googleAccessToken && googleEmail) {
      const { scopes } = await findGoogleAccount();
      if (scopes.includes(driveScope)) {
        return acceptGoogleSignIn(await GoogleService.checkTokenExpired(googleAccessToken));
      }
    }
  } catch {
    await GoogleService.signOutGoogle(googleAccessToken);
  }
  return acceptGoogleSignIn(await GoogleService.signInGoogle());
}

async function tellDenied() {
  await delay(TOAST_DELAY);
  ToastService.error({ msg: 'Access denied' });
}

/** Connects Google Drive where it isn't yet, and shows its files. */
export async function startGoogleDriveImport() {
  if (await connectGoogle()) ModalPickerService.open(ModalMode.Google);
  else await tellDenied();
}

/** Connects Dropbox where it isn't yet, and shows its files. */
export async function startDropboxImport() {
  if (!getState().authentication.dropboxToken) {
    if (await DropboxService.signIn()) ModalPickerService.open(ModalMode.Dropbox);
    else await tellDenied();
    return;
  }
  const status = await DropboxService.checkUser();
  if (status === 200) ModalPickerService.open(ModalMode.Dropbox);
  else if (status === 401) {
    ConfirmModalService.show({
      image: ImageAssets.TOAST_ERROR,
      title: 'Session expired',
      content: cloudTexts.dropbox.expired,
      labelButtonYes: 'Re-Sign In',
      onPressYes: DropboxService.signIn,
      labelButtonNo: 'Cancel',
    });
  }
}
