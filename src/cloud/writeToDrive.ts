import { SerialQueue } from '@/platform/basics/serialQueue';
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

interface OpenedVersion {
  /** The version that was opened last, or written since. */
  version: string;
  /** Content hashes of later writes without a response. Each may have succeeded. */
  attempted: string[];
}

const openedVersions = new Map<string, OpenedVersion>();

/** By document. If two writes ran at once, the older file could arrive last. */
const writeQueues = new Map<string, SerialQueue>();

export function rememberOpenedVersion(documentId: string, version: string) {
  const { version: known = '', attempted = [] } = openedVersions.get(documentId) ?? {};
  // If this is still our own version, the record stays: writes that are still running will update it.
  if (![known, ...attempted].includes(version)) openedVersions.set(documentId, { version, attempted: [] });
}

/**
 * Overwrites a document's file in the drive, unless someone else has changed it since it was opened. `ownVersions` are
 * those that the same document has written on other devices.
 */
export async function writeToDrive(
  document: DocumentDetail,
  save: () => Promise<FormFile | undefined>,
  ownVersions: string[] = [],
): Promise<ReplacedVersion | DriveWriteError> {
  const { _id: documentId = '' } = document;
  const opened = openedVersions.get(documentId) ?? { version: '', attempted: [] };
  const owner = currentUserId();
  const file = await save();
  if (!file) return 'failed';
  const queue = writeQueues.get(documentId) ?? new SerialQueue();
  writeQueues.set(documentId, queue);
  return queue.run(() => (currentUserId() === owner ? writeFile(document, file, opened, ownVersions) : 'failed'));
}

async function writeFile(
  document: DocumentDetail,
  file: FormFile,
  opened: OpenedVersion,
  ownVersions: string[],
  isRetry = false,
): Promise<ReplacedVersion | DriveWriteError> {
  const problem = checkAccount(document);
  if (problem) return problem === 'signedOut' ? 'expired' : problem;

  const { version: replaced, attempted } = opened;
  const knownVersions = [replaced, ...(ownVersions.includes(replaced) ? ownVersions : []), ...attempted];
  const fileId = document.remoteId ?? '';
  return new Promise((resolve) => {
    const succeed = (written: string) => {
      opened.version = written;
      opened.attempted = [];
      resolve([replaced, written]);
    };
    const fail = async ({ code }: ExtractedError) => {
      const problem = problems[code] ?? 'failed';
      // The file may have been written all the same. The next attempt recognizes it by this hash.
      if (problem === 'failed' || code === CONFLICT) {
        const attempt = await versionOf(file.uri, document.service as CloudProvider);
        if (attempt) opened.attempted.push(attempt);
      }
      // The network may have sent the request twice, so that the file conflicts with itself. Try once more.
      const canRetry = code === CONFLICT && !isRetry;
      resolve(canRetry ? writeFile(document, file, opened, ownVersions, true) : problem);
    };
    if (document.service === 'dropbox') {
      void DropboxService.syncDocumentWithDropbox(file, fileId, succeed, fail, knownVersions);
    } else {
      const { googleAccessToken } = getState().authentication;
      void GoogleService.syncDocumentWithDrive({ file, fileId, googleAccessToken, knownVersions }, succeed, fail);
    }
  });
}
