import type { FormFile } from '@/platform/files/fileStore.types';
import { currentUserId } from '@/services/requests/currentUser';
import type { CloudProvider } from '@/services/rest/cloudTokens';
import { getState } from '@/services/storeAccess';
import type { DocumentDetail } from '@/state/document/documentState';
import type { ExtractedError } from '@/state/records';
import { checkAccount } from './driveAccess';
import { DropboxService } from './dropboxService';
import { CONFLICT, NEWER_VERSION, versionOf } from './fileVersions';
import { GoogleService } from './googleService';

/** Content hashes of the file that was replaced and of the new one. */
export type ReplacedVersion = [replaced: string, written: string];
export type DriveWriteError = 'otherAccount' | 'expired' | 'denied' | 'missing' | 'newer' | 'failed';

const problems: Record<string, DriveWriteError> = {
  401: 'expired',
  403: 'denied',
  404: 'missing',
  [NEWER_VERSION]: 'newer',
  [CONFLICT]: 'newer',
};

/** The version that was opened last, or written since. */
interface OpenedVersion {
  version: string;
  /** Content hash of a write whose response was lost. It may have succeeded. */
  attempted?: string;
}

const openedVersions = new Map<string, OpenedVersion>();

export const rememberOpenedVersion = (documentId: string, version: string) =>
  openedVersions.set(documentId, { version });

/**
 * Overwrites a document's file in the drive, unless someone else has changed it since it was opened. `ownVersions` are
 * those that the same document has written on other devices.
 */
export async function writeToDrive(
  document: DocumentDetail,
  save: () => Promise<FormFile | undefined>,
  ownVersions: string[] = [],
): Promise<ReplacedVersion | DriveWriteError> {
  const opened: OpenedVersion = openedVersions.get(document._id ?? '') ?? { version: '' };
  const owner = currentUserId();
  const file = await save();
  if (!file || currentUserId() !== owner) return 'failed';
  const problem = checkAccount(document);
  if (problem) return problem === 'signedOut' ? 'expired' : problem;

  const { version: replaced, attempted } = opened;
  const knownVersions = [
    replaced,
    ...(ownVersions.includes(replaced) ? ownVersions : []),
    ...(attempted ? [attempted] : []),
  ];
  const fileId = document.remoteId ?? '';
  return new Promise((resolve) => {
    const succeed = (written: string) => {
      opened.version = written;
      opened.attempted = undefined;
      resolve([replaced, written]);
    };
    const fail = async ({ code }: ExtractedError) => {
      const problem = problems[code] ?? 'failed';
      // The file may have been written all the same. The next attempt recognizes it by this hash.
      if (problem === 'failed' || code === CONFLICT) {
        opened.attempted = await versionOf(file.uri, document.service as CloudProvider);
      }
      // The network may have sent the request twice, so that the file conflicts with itself. Try once more.
      const canRetry = code === CONFLICT && !attempted && opened.attempted;
      resolve(canRetry ? writeToDrive(document, async () => file, ownVersions) : problem);
    };
    if (document.service === 'dropbox') {
      void DropboxService.syncDocumentWithDropbox(file, fileId, succeed, fail, knownVersions);
    } else {
      const { googleAccessToken } = getState().authentication;
      void GoogleService.syncDocumentWithDrive({ file, fileId, googleAccessToken, knownVersions }, succeed, fail);
    }
  });
}
