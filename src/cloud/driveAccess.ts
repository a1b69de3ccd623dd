import { currentUserId } from '@/services/requests/currentUser';
import type { CloudProvider } from '@/services/rest/cloudTokens';
import { getState } from '@/services/storeAccess';
import type { DocumentDetail } from '@/state/document/documentState';
import {
  confirmAccountSwitch,
  confirmSignInAfterExpiry,
  confirmSignInForPermission,
  showAccessDenied,
} from './cloudPrompts';
import { DropboxService } from './dropboxService';
import { GoogleService } from './googleService';

type DriveFile = Pick<DocumentDetail, 'service' | 'remoteEmail' | 'ownerId'>;

/**
 * True if another user says where the document's file lies. That could be any file in the drive of this user, so it
 * must not be looked for there. Files are moved to our storage before they are shared.
 */
export const isRegisteredByOther = ({ ownerId }: Pick<DriveFile, 'ownerId'>) =>
  Boolean(ownerId) && ownerId !== currentUserId();

/** Problems that may be solved by signing in again. */
export type AccessProblem = 'signedOut' | 'otherAccount' | 'expired' | 'denied';

/** The account that is connected to the drive now. */
export function connectedAccount({ service }: DriveFile) {
  const { googleAccessToken, googleEmail, dropboxToken, dropboxEmail } = getState().authentication;
  return service === 'google'
    ? { token: googleAccessToken, email: googleEmail }
    : { token: dropboxToken, email: dropboxEmail };
}

/** Returns undefined if the connected account can access the file. */
export function checkAccount(file: DriveFile): 'signedOut' | 'otherAccount' | 'missing' | undefined {
  if (isRegisteredByOther(file)) return 'missing';
  const { token, email } = connectedAccount(file);
  if (!token || !email) return 'signedOut';
  if (file.remoteEmail === email) return undefined;
  return file.remoteEmail ? 'otherAccount' : 'missing';
}

async function signInAgain(service: CloudProvider) {
  if (service === 'dropbox') return DropboxService.signIn();
  await GoogleService.signOutGoogle(getState().authentication.googleAccessToken);
  return GoogleService.signInGoogle();
}

/** Resolves to "given" if the user has signed in again, so that a retry makes sense. */
export async function restoreAccess(file: DriveFile, problem: AccessProblem): Promise<'given' | 'declined' | 'failed'> {
  const service = file.service as CloudProvider;
  const questions: Record<AccessProblem, () => Promise<boolean>> = {
    signedOut: async () => true,
    otherAccount: () => confirmAccountSwitch(connectedAccount(file).email, file.remoteEmail ?? ''),
    expired: () => confirmSignInAfterExpiry(service),
    denied: () => confirmSignInForPermission(service),
  };
  if (!(await questions[problem]())) return 'declined';
  const addsScope = problem === 'denied' && service === 'google';
  if (await (addsScope ? GoogleService.addScopeGoogleDrive() : signInAgain(service))) return 'given';
  showAccessDenied();
  return 'failed';
}
