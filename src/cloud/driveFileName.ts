import { getState } from '@/services/storeAccess';
import { DocService } from '@/state/document/documentEnums';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';
import { confirmAccountSwitch } from './cloudPrompts';
import { isRegisteredByOther } from './driveAccess';
import { GoogleService } from './googleService';

interface StoredFile {
  service?: string | null;
  remoteId?: string | null;
  remoteEmail?: string | null;
  ownerId?: string;
}

/**
 * Files in Google Drive can only be renamed with the account that they belong to. Asks the user to sign in if it isn't
 * connected.
 */
export async function canRenameFile({ service, remoteEmail, ownerId }: StoredFile) {
  if (service !== DocService.GOOGLE || isRegisteredByOther({ ownerId })) return true;
  const { googleAccessToken, googleEmail } = getState().authentication;
  const email = googleAccessToken ? googleEmail : (await GoogleService.signInGoogle())?.email;
  if (!email || email === remoteEmail) return Boolean(email);
  if (await confirmAccountSwitch(email, remoteEmail ?? '')) await GoogleService.signInGoogle();
  return false;
}

/** Starts to rename the document's file in Google Drive. Returns false for files elsewhere. */
export function renameCloudFile({ service, remoteId }: StoredFile, name: string, mimeType: string) {
  if (service !== DocService.GOOGLE || !remoteId) return false;
  // The document keeps its new name. A toast has already shown the error.
  GoogleService.renameFileDrive(remoteId, `${name}.${convertMimeTypeToLowerCase(mimeType)}`).catch(() => {});
  return true;
}
