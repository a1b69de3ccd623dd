import type { FetchedFile, TransferOptions } from '@/platform/files/fileStore.types';
import { prepareEngine } from '@/platform/webViews/pdfEngine';
import { currentUserId } from '@/services/requests/currentUser';
import { startWaiting, whileCancellable } from '@/services/requests/loading';
import type { CloudProvider } from '@/services/rest/cloudTokens';
import { isImage } from '@/services/texts/fileNames';
import type { DocumentDetail } from '@/state/document/documentState';
import { NavigationService, type ScreenKey } from '@/state/navigation/navigationService';
import { ImageAssets } from '@/ui/images/imageAssets';
import { isTooLarge, MAXIMUM_FILE_SIZE } from '@/xfdf/sizeLimit';
import { showAlertFileSizeTooLarge, showDownloadFailed } from './cloudPrompts';
import { type AccessProblem, checkAccount, connectedAccount, isRegisteredByOther, restoreAccess } from './driveAccess';
import { DropboxService } from './dropboxService';
import { versionOf } from './fileVersions';
import { GoogleService } from './googleService';
import { promptReupload, showFileMissing } from './promptReupload';

export type CloudSourceDocument = Pick<
  DocumentDetail,
  '_id' | 'name' | 'remoteId' | 'remoteEmail' | 'ownerId' | 'size' | 'mimeType' | 'isPersonal' | 'service'
>;

export interface CloudDownloadOptions {
  /** The screen that only waits for this download. Closes if there is no file. */
  waitingScreen?: ScreenKey;
  notCheckFileSize?: boolean;
  /** If the file is missing, offers to choose another one. */
  displayPickerAlert?: boolean;
  /** Called if the download ends without a file, and before the user is asked something. Hides loading indicators. */
  downloadFail?: () => void;
  /** The download that `prefetchCloudDocument` has started for this document. */
  ahead?: CloudDownload;
}

interface CloudFileFacts {
  /** Content hash. */
  version: string;
  /** In bytes. */
  size: number;
}

interface CloudDrive {
  isExpired(): Promise<boolean>;
  readFacts(remoteId: string): Promise<CloudFileFacts>;
  download(document: CloudSourceDocument, token: string, options: TransferOptions): Promise<FetchedFile>;
  /** HTTP status for a missing file. */
  missing: number;
}

const asSource = ({ _id, remoteId, name }: CloudSourceDocument) => ({
  _id,
  remoteId: remoteId ?? '',
  name: name ?? '',
});

const drives: Record<CloudProvider, CloudDrive> = {
  google: {
    isExpired: async () => false,
    async readFacts(remoteId) {
      const { md5Checksum, size } = (await GoogleService.getFileInfo(remoteId)).data;
      return { version: md5Checksum, size: Number(size) };
    },
    download: (document, token, options) =>
      GoogleService.downloadFileFromGoogleDrive(asSource(document), token, options),
    missing: 404,
  },
  dropbox: {
    isExpired: async () => (await DropboxService.checkUser()) === 401,
    async readFacts(remoteId) {
      const { content_hash, size } = await DropboxService.getFileInfo(remoteId);
      return { version: content_hash, size };
    },
    download: (document, _token, options) => DropboxService.downloadFileFromDropbox(asSource(document), options),
    missing: 409,
  },
};

/** `version` is read before the download, so that a change during the download counts as newer. */
type CloudFile = FetchedFile & { version: string };
type Attempt = CloudFile | AccessProblem | 'missing' | 'failed';

/** A running download. Its caller may leave before it ends. */
interface CloudDownload {
  outcome: Promise<Attempt>;
  signal: AbortSignal;
}

/** Shows no dialogs or errors. `fetchCloudDocument` does that later. */
export const prefetchCloudDocument = (document: CloudSourceDocument, signal: AbortSignal): CloudDownload => ({
  outcome: attemptInTime(document, signal),
  signal,
});

/** Fails if the drive has sent nothing after half a minute. Once the file arrives, it may take as long as it needs. */
function attemptInTime(document: CloudSourceDocument, signal?: AbortSignal): Promise<Attempt> {
  const { timeout, stopWaiting } = startWaiting();
  return Promise.race([timeout, attempt(document, { signal, onProgress: stopWaiting })])
    .catch((): Attempt => 'failed')
    .finally(stopWaiting);
}

async function attempt(document: CloudSourceDocument, transfer: TransferOptions, isRetry = false): Promise<Attempt> {
  const service = document.service as CloudProvider;
  const drive = drives[service];
  const problem = checkAccount(document);
  if (problem) return problem;
  try {
    // Errors are ignored here, because the download will report them.
    const readFacts = drive.readFacts(document.remoteId ?? '').catch(() => undefined);
    const [isExpired, facts] = await Promise.all([drive.isExpired(), readFacts]);
    if (transfer.signal?.aborted) return 'failed';
    if (isExpired) return 'expired';
    if (!isImage(document.mimeType)) void prepareEngine();
    const download = await drive.download(document, connectedAccount(document).token, transfer);
    if (download.status === 200) {
      // A proxy can end a shortened response like a complete one. The file may also have changed since the first request.
      if (facts?.size && facts.size !== download.size) return isRetry ? 'failed' : attempt(document, transfer, true);
      // A busy drive may reject the first request but still send the file. Then hash the file itself.
      return { ...download, version: facts?.version || (await versionOf(download.filePath, service)) };
    }
    if (download.status === 401) return 'expired';
    if (download.status === 403) return 'denied';
    return download.status === drive.missing ? 'missing' : 'failed';
  } catch {
    return 'failed';
  }
}

/**
 * Downloads a document's file from its cloud drive. Shows any problem to the user, and tries again after a new sign-in.
 * Resolves to undefined if there is no file, or if the user doesn't wait for it.
 */
export async function fetchCloudDocument(
  document: CloudSourceDocument,
  { waitingScreen, notCheckFileSize, displayPickerAlert, downloadFail, ahead }: CloudDownloadOptions = {},
): Promise<CloudFile | undefined> {
  const service = document.service as CloudProvider;
  const userId = currentUserId();
  const screen = waitingScreen ?? NavigationService.currentScreen();
  /** Nothing is shown after the user has closed the screen, or to another user. */
  const isStillHere = () => !ahead?.signal.aborted && currentUserId() === userId && NavigationService.isOpen(screen);
  const goBack = () => {
    if (isStillHere()) NavigationService.goBack(screen);
  };
  const end = () => {
    if (waitingScreen) goBack();
    downloadFail?.();
  };

  if (!notCheckFileSize && isTooLarge(document.size)) {
    downloadFail?.();
    showAlertFileSizeTooLarge(MAXIMUM_FILE_SIZE, end);
    return undefined;
  }
  for (let next = ahead?.outcome; ; next = undefined) {
    const outcome = await whileCancellable((signal) => next ?? attemptInTime(document, ahead?.signal ?? signal));
    if (typeof outcome === 'object') return outcome;
    if (!outcome) {
      end();
      return undefined;
    }
    if (!isStillHere()) {
      downloadFail?.();
      return undefined;
    }
    if (outcome === 'failed') {
      downloadFail?.();
      // Close the waiting screen right away: alerts aren't shown while offline, so none could close it.
      if (waitingScreen) goBack();
      showDownloadFailed(waitingScreen ? () => {} : goBack);
      return undefined;
    }
    if (outcome === 'missing') {
      end();
      const lost = { _id: document._id, name: document.name, isPersonal: document.isPersonal, service };
      const image = service === 'google' ? ImageAssets.TOAST_ERROR : ImageAssets.TOAST_WARNING;
      if (displayPickerAlert && !isRegisteredByOther(document)) promptReupload(lost, image);
      else showFileMissing(lost);
      return undefined;
    }
    downloadFail?.();
    const access = await restoreAccess(document, outcome);
    if (access === 'declined') goBack();
    if (access === 'failed') end();
    if (access !== 'given') return undefined;
  }
}
