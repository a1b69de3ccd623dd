import type { FetchedFile } from '@/platform/fileStore';
import { prepareEngine } from '@/platform/pdfEngine';
import type { CloudProvider } from '@/services/cloudTokens';
import { formatToMb, isImage } from '@/services/fileNames';
import { getState } from '@/services/storeAccess';
import type { DocumentDetail } from '@/state/document/documentState';
import { NavigationService } from '@/state/navigation/navigationService';
import { ImageAssets } from '@/ui/images/imageAssets';
import { MAXIMUM_FILE_SIZE } from '@/upload/uploadConstants';
import {
  askAfterExpiry,
  askForOtherAccount,
  askForPermission,
  showAlertFileSizeTooLarge,
  tellDeniedAccess,
  tellFailedDownload,
} from './cloudPrompts';
import { DropboxService } from './dropboxService';
import { GoogleService } from './googleService';
import { offerNewUpload, tellOfLostFile } from './offerNewUpload';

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
}

interface CloudDrive {
  account(): { token: string; email: string };
  isExpired(): Promise<boolean>;
  download(document: CloudSourceDocument, token: string): Promise<FetchedFile>;
  /** The status of a file that is gone. */
  missing: number;
  signInAgain(): Promise<unknown>;
  askForRights(): Promise<unknown>;
}

const asSource = ({ _id, remoteId, name }: CloudSourceDocument) => ({
  _id,
  remoteId: remoteId ?? '',
  name: name ?? '',
});

const drives: Record<CloudProvider, CloudDrive> = {
  google: {
    account() {
      const { googleAccessToken, googleEmail } = getState().authentication;
      return { token: googleAccessToken, email: googleEmail };
    },
    isExpired: async () => false,
    download: (document, token) => GoogleService.downloadFileFromGoogleDrive(asSource(document), token),
    missing: 404,
    async signInAgain() {
      await GoogleService.signOutGoogle(getState().authentication.googleAccessToken);
      return GoogleService.signInGoogle();
    },
    askForRights: () => GoogleService.addScopeGoogleDrive(),
  },
  dropbox: {
    account() {
      const { dropboxToken, dropboxEmail } = getState().authentication;
      return { token: dropboxToken, email: dropboxEmail };
    },
    isExpired: async () => (await DropboxService.checkUser()) === 401,
    download: (document) => DropboxService.downloadFileFromDropbox(asSource(document)),
    missing: 409,
    signInAgain: () => DropboxService.signIn(),
    askForRights: () => DropboxService.signIn(),
  },
};

type Attempt = FetchedFile | 'signedOut' | 'otherAccount' | 'expired' | 'denied' | 'missing' | 'failed';

async function attempt(drive: CloudDrive, document: CloudSourceDocument): Promise<Attempt> {
  const { token, email } = drive.account();
  if (!token || !email) return 'signedOut';
  if (document.remoteEmail !== email) return document.remoteEmail ? 'otherAccount' : 'missing';
  try {
    if (await drive.isExpired()) return 'expired';
    if (!isImage(document.mimeType)) void prepareEngine();
    const download = await drive.download(document, token);
    if (download.status === 200) return download;
    if (download.status === 401) return 'expired';
    if (download.status === 403) return 'denied';
    return download.status === drive.missing ? 'missing' : 'failed';
  } catch {
    return 'failed';
  }
}

/** Goes back from the screen that shows now, unless somebody has left it by then. */
function leavesScreen() {
  const keyOfScreen = () => (NavigationService.getCurrentRoute() || undefined)?.key;
  const start = keyOfScreen();
  return () => {
    if (keyOfScreen() === start) NavigationService.goBack();
  };
}

/**
 * Brings the content of a document that lies in a cloud drive to the device, with the right account. Whatever stands in
 * the way is told here; after a new sign-in it goes on by itself. Nothing comes back when it ended without a file.
 */
export async function fetchCloudDocument(
  document: CloudSourceDocument,
  { enableGoBack, notCheckFileSize, displayPickerAlert, downloadFail }: CloudDownloadOptions = {},
): Promise<FetchedFile | undefined> {
  const service = document.service as CloudProvider;
  const drive = drives[service];
  const goBack = leavesScreen();
  const end = () => {
    if (enableGoBack) goBack();
    downloadFail?.();
  };

  /** True when the person has signed in anew, so that another attempt is worth it. */
  const isMended = async (wantsTo: Promise<boolean>, signIn = drive.signInAgain) => {
    downloadFail?.();
    if (!(await wantsTo)) {
      goBack();
      return false;
    }
    if (await signIn()) return true;
    end();
    tellDeniedAccess();
    return false;
  };

  if (!notCheckFileSize && formatToMb(document.size ?? 0) > MAXIMUM_FILE_SIZE) {
    downloadFail?.();
    showAlertFileSizeTooLarge(MAXIMUM_FILE_SIZE, end);
    return undefined;
  }
  for (;;) {
    const outcome = await attempt(drive, document);
    if (typeof outcome === 'object') return outcome;
    if (outcome === 'failed') {
      downloadFail?.();
      // A screen that only waits leaves at once: without a connection no alert would lead out of it.
      if (enableGoBack) goBack();
      tellFailedDownload(enableGoBack ? () => {} : goBack);
      return undefined;
    }
    if (outcome === 'missing') {
      end();
      const lost = { _id: document._id, isPersonal: document.isPersonal, service };
      const image = service === 'google' ? ImageAssets.TOAST_ERROR : ImageAssets.TOAST_WARNING;
      if (displayPickerAlert) offerNewUpload(lost, image);
      else tellOfLostFile(lost);
      return undefined;
    }
    const isWorthAnother = {
      signedOut: () => isMended(Promise.resolve(true)),
      otherAccount: () => isMended(askForOtherAccount(drive.account().email, document.remoteEmail ?? '')),
      expired: () => isMended(askAfterExpiry(service)),
      denied: () => isMended(askForPermission(service), drive.askForRights),
    }[outcome];
    if (!(await isWorthAnother())) return undefined;
  }
}
