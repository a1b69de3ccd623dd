/*
 * Makes sure that a drive is connected before its picker opens. For Google, a stored connection is
 * renewed if it includes the Drive scope; otherwise the user signs in. Dropbox is checked with a
 * request if there is a token.
 */
import { googleSignIn } from '@/platform/signIn/googleSignIn';
import { apiEndpoint } from '@/services/rest/endpoints';
import { getState } from '@/services/storeAccess';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { confirmSignInAfterExpiry, showAccessDenied } from './cloudPrompts';
import { DropboxService } from './dropboxService';
import { type GoogleConnection, GoogleService } from './googleService';
import { ModalMode, type ModalPickerOption, ModalPickerService } from './modalPickerService';

const [driveScope] = apiEndpoint.google.driveScopes;

/** Returns false without access to the drive, which the user can refuse when signing in. */
function acceptGoogleSignIn(connection?: GoogleConnection) {
  // A cancelled sign-in and a refused Drive permission count as the same: no access.
  if (!connection?.hasGoogleDriveScope) return false;
  const isSharedAccount = connection.email === getState().authentication.currentUser.email;
  TrackingEvent.logEvent(TRACKING_EVENT.DRIVE_STORAGE_CONNECT, { isSharedAccount: String(isSharedAccount) });
  return true;
}

/**
 * The library may not have loaded the account yet. If the silent sign-in rejects, `connectGoogle`
 * signs out and starts again.
 */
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
        // The result is final even if it is false, because `checkTokenExpired` may already have
        // shown a sign-in dialog.
        return acceptGoogleSignIn(await GoogleService.checkTokenExpired(googleAccessToken));
      }
    }
  } catch {
    await GoogleService.signOutGoogle(googleAccessToken);
  }
  // Reached without a stored connection, without the Drive scope, or after an error above.
  return acceptGoogleSignIn(await GoogleService.signInGoogle());
}

/** Connects Google Drive if necessary. Then shows its files, or its folders to choose one for a copy. */
export async function openGoogleDrive(option?: ModalPickerOption) {
  if (await connectGoogle()) ModalPickerService.open(ModalMode.Google, option);
  else showAccessDenied();
}

/** Connects Dropbox if necessary. Then shows its files. */
export async function startDropboxImport() {
  if (!getState().authentication.dropboxToken) {
    if (await DropboxService.signIn()) ModalPickerService.open(ModalMode.Dropbox);
    else showAccessDenied();
    return;
  }
  // A stored token may have expired or been revoked, which only a request can show.
  const status = await DropboxService.checkUser();
  if (status === 200) ModalPickerService.open(ModalMode.Dropbox);
  else if (status === 401 && (await confirmSignInAfterExpiry('dropbox'))) await DropboxService.signIn();
}
