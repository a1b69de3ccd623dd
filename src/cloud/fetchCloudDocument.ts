import type { FetchedFile } from '@/platform/fileStore.types';
import { prepareEngine } from '@/platform/pdfEngine';
import type { CloudProvider } from '@/services/cloudTokens';
import { formatToMb, isImage } from '@/services/fileNames';
import { currentUserId } from '@/services/requests/currentUser';
import type { DocumentDetail } from '@/state/document/documentState';
import { NavigationService } from '@/state/navigation/navigationService';
import { ImageAssets } from '@/ui/images/imageAssets';
import { MAXIMUM_FILE_SIZE } from '@/upload/uploadConstants';
import { showAlertFileSizeTooLarge, showDownloadFailed } from './cloudPrompts';
import { type AccessProblem, checkAccount, connectedAccount, restoreAccess } from './driveAccess';
import { DropboxService } from './dropboxService';
import { versionOf } from './fileVersions';
import { GoogleService } from './googleService';
import { promptReupload, showFileMissing } from './promptReupload';

export type CloudSourceDocument = Pick<
  DocumentDetail,
  '_id' | 'name' | 'remoteId' | 'remoteEmail' | 'size' | 'mimeType' | 'isPersonal' | 'service'
>;

export interface CloudDownloadOptions {
  /** The screen exists only for this download: without a file it goes away. */
  enableGoBack?: boolean;
  notCheckFileSize?: boolean;
  /** For a file that is gone, offers to choose another one. */
  displayPickerAlert?: boolean;
  /** The person is asked something, or the attempt is over: whatever shows that work is going on can end. */
  downloadFail?: () => void;
  /** What `fetchAhead` has begun for this document. */
  ahead?: CloudDownload;
}

interface CloudDrive {
  isExpired(): Promise<boolean>;
  /** Which content the drive holds. */
  readVersion(remoteId: string): Promise<string>;
  download(document: CloudSourceDocument, token: string, signal?: AbortSignal): Promise<FetchedFile>;
  /** The status of a file that is gone. */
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
    readVersion: async (remoteId) => (await GoogleService.getFileInfo(remoteId)).data.md5Checksum,
    download: (document, token, signal) => GoogleService.downloadFileFromGoogleDrive(asSource(document), token, signal),
    missing: 404,
  },
  dropbox: {
    isExpired: async () => (await DropboxService.checkUser()) === 401,
    readVersion: async (remoteId) => (await DropboxService.getFileInfo(remoteId)).content_hash,
    download: (document, _token, signal) => DropboxService.downloadFileFromDropbox(asSource(document), signal),
    missing: 409,
  },
};

/** With the version that it has at least: what is stored during the download counts as newer. */
type CloudFile = FetchedFile & { version: string };
type Attempt = CloudFile | AccessProblem | 'missing' | 'failed';

/** On its way, for somebody who may be gone before it is here. */
interface CloudDownload {
  outcome: Promise<Attempt>;
  signal: AbortSignal;
}

/** Asks and tells nothing: whatever stands in the way waits for `fetchCloudDocument`. */
export const prefetchCloudDocument = (document: CloudSourceDocument, signal: AbortSignal): CloudDownload => ({
  outcome: attempt(document, signal),
  signal,
});

async function attempt(document: CloudSourceDocument, signal?: AbortSignal): Promise<Attempt> {
  const service = document.service as CloudProvider;
  const drive = drives[service];
  const problem = checkAccount(document);
  if (problem) return problem;
  try {
    // Whatever stands in the way of this question the download will tell.
    const readVersion = drive.readVersion(document.remoteId ?? '').catch(() => '');
    const [isExpired, version] = await Promise.all([drive.isExpired(), readVersion]);
    if (signal?.aborted) return 'failed';
    if (isExpired) return 'expired';
    if (!isImage(document.mimeType)) void prepareEngine();
    const download = await drive.download(document, connectedAccount(document).token, signal);
    if (download.status === 200) {
      // A busy drive may refuse the question and still give the file.
      return { ...download, version: version || (await versionOf(download.filePath, service)) };
    }
    if (download.status === 401) return 'expired';
    if (download.status === 403) return 'denied';
    return download.status === drive.missing ? 'missing' : 'failed';
  } catch {
    return 'failed';
  }
}

/** Whether the same person is still on the screen that shows now: what comes later is no business of anybody else's. */
function watchScreen() {
  const read = () => {
    const { key = '' } = NavigationService.getCurrentRoute() || {};
    return `${currentUserId()} ${key}`;
  };
  const start = read();
  return () => read() === start;
}

/**
 * Brings the content of a document that lies in a cloud drive to the device, with the right account. Whatever stands in
 * the way is told here; after a new sign-in it goes on by itself. Nothing comes back when it ended without a file.
 */
export async function fetchCloudDocument(
  document: CloudSourceDocument,
  { enableGoBack, notCheckFileSize, displayPickerAlert, downloadFail, ahead }: CloudDownloadOptions = {},
): Promise<CloudFile | undefined> {
  const service = document.service as CloudProvider;
  const isSameScreen = watchScreen();
  const isStillHere = () => !ahead?.signal.aborted && isSameScreen();
  const goBack = () => {
    if (isStillHere()) NavigationService.goBack();
  };
  const end = () => {
    if (enableGoBack) goBack();
    downloadFail?.();
  };

  if (!notCheckFileSize && formatToMb(document.size ?? 0) > MAXIMUM_FILE_SIZE) {
    downloadFail?.();
    showAlertFileSizeTooLarge(MAXIMUM_FILE_SIZE, end);
    return undefined;
  }
  for (let next = ahead?.outcome; ; next = undefined) {
    const outcome = await (next ?? attempt(document, ahead?.signal));
    if (typeof outcome === 'object') return outcome;
    if (!isStillHere()) {
      downloadFail?.();
      return undefined;
    }
    if (outcome === 'failed') {
      downloadFail?.();
      // A screen that only waits leaves at once: without a connection no alert would lead out of it.
      if (enableGoBack) goBack();
      showDownloadFailed(enableGoBack ? () => {} : goBack);
      return undefined;
    }
    if (outcome === 'missing') {
      end();
      const lost = { _id: document._id, name: document.name, isPersonal: document.isPersonal, service };
      const image = service === 'google' ? ImageAssets.TOAST_ERROR : ImageAssets.TOAST_WARNING;
      if (displayPickerAlert) promptReupload(lost, image);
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
