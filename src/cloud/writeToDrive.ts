import type { FormFile } from '@/platform/fileStore';
import type { ExtractedError } from '@/services/extractError';
import { getState } from '@/services/storeAccess';
import type { DocumentDetail } from '@/state/document/documentState';
import { checkAccount } from './driveAccess';
import { DropboxService } from './dropboxService';
import { NEWER_VERSION, type ReplacedVersion } from './fileVersions';
import { GoogleService } from './googleService';

export type WritingProblem = 'otherAccount' | 'expired' | 'denied' | 'missing' | 'newer' | 'failed';

const problems: Record<string, WritingProblem> = {
  401: 'expired',
  403: 'denied',
  404: 'missing',
  [NEWER_VERSION]: 'newer',
};

/** By document, what its last opening has read, or written since. */
const openedVersions = new Map<string, { version: string }>();

export const noteOpenedVersion = (documentId: string, version: string) => openedVersions.set(documentId, { version });

/**
 * Writes a document over its file in the drive, unless somebody else has stored another content there since it was
 * opened. `ownVersions` are those which the same document's other devices have written.
 */
export async function writeToDrive(
  document: DocumentDetail,
  save: () => Promise<FormFile | undefined>,
  ownVersions: string[] = [],
): Promise<ReplacedVersion | WritingProblem> {
  const opened = openedVersions.get(document._id ?? '') ?? { version: '' };
  const readUser = () => getState().authentication.currentUser._id;
  const owner = readUser();
  const file = await save();
  if (!file || readUser() !== owner) return 'failed';
  const problem = checkAccount(document);
  if (problem) return problem === 'signedOut' ? 'expired' : problem;

  const knownVersions = ownVersions.includes(opened.version) ? ownVersions : [opened.version];
  const fileId = document.remoteId ?? '';
  return new Promise((resolve) => {
    const succeed = (version: ReplacedVersion) => {
      opened.version = version[1];
      resolve(version);
    };
    const fail = ({ code }: ExtractedError) => resolve(problems[code] ?? 'failed');
    if (document.service === 'dropbox') {
      void DropboxService.syncDocumentWithDropbox(file, fileId, succeed, fail, knownVersions);
    } else {
      const { googleAccessToken } = getState().authentication;
      void GoogleService.syncDocumentWithDrive({ file, fileId, googleAccessToken, knownVersions }, succeed, fail);
    }
  });
}
