/*
 * Turns chosen drive entries into documents of the app. googleSource and dropboxSource first bring
 * both drives to the common CloudSource form. importCloudFiles then picks the path by destination:
 * registerFiles looks for files that are already stored, asks before moving them and registers the
 * sources in parallel, while the other path drops files that are too large and queues the rest for
 * upload. A registered document gets its thumbnail afterwards, in the background.
 */
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ToastService } from '@/services/dialogs/toastService';
import { Crashlog } from '@/services/errors/crashlog';
import { handleError } from '@/services/errors/handleError';
import { isCurrentUser, runAsUser } from '@/services/requests/currentUser';
import { dispatchAndWait, getState } from '@/services/storeAccess';
import {
  convertMimeType,
  getMimeTypeFromString,
  replaceSpecialCharacterOfDocumentName,
} from '@/services/texts/fileNames';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { checkThirdPartyStorage, type StoredCloudFile } from '@/state/document/documentSlice';
import { convertMimeTypeToLowerCase, getFilenameWithExtension } from '@/state/document/fileNameExtension';
import { ImageAssets } from '@/ui/images/imageAssets';
import { decideNotifyMembers, readUploadDestination, type UploadDestination } from '@/upload/uploadDestination';
import { uploadThumbnail } from '@/upload/uploadThumbnail';
import { isTooLarge, MAXIMUM_FILE_SIZE } from '@/xfdf/sizeLimit';
import { addServiceFile } from './addServiceFile';
import { showAlertFileSizeTooLarge } from './cloudPrompts';
import type { CloudSource } from './cloudSource';
import { fetchThumbnail } from './cloudThumbnail';
import type { DropboxEntry } from './dropboxService';
import { enqueueCloudFile } from './enqueueCloudFile';
import type { GoogleFile } from './googleService';
import { ExistingLocations, MovedTo } from './importMessages';

/**
 * Drive may leave out the type, which is then derived from the name, and it sends the size as
 * text, so "2048" becomes 2048. A missing size stays undefined, so it can't be mistaken for an
 * empty file. The type is also needed to complete the name with an extension.
 */
export const googleSource = ({
  id,
  name,
  mimeType = getMimeTypeFromString(name),
  size,
  thumbnailLink = '',
}: GoogleFile): CloudSource => ({
  name: replaceSpecialCharacterOfDocumentName(getFilenameWithExtension(name, mimeType)),
  remoteId: id,
  remoteEmail: getState().authentication.googleEmail,
  isPersonal: true,
  mimeType: convertMimeType(mimeType),
  service: 'google',
  size: size ? Number.parseInt(size, 10) : undefined,
  thumbnailSource: thumbnailLink,
});

/**
 * The thumbnail is requested by path, or by id if the entry has none. Google files use a link
 * instead, so thumbnailSource has a different meaning for each service.
 */
export const dropboxSource = ({ id, name, size, path_lower }: DropboxEntry): CloudSource => ({
  name,
  remoteId: id,
  remoteEmail: getState().authentication.dropboxEmail,
  isPersonal: true,
  mimeType: getMimeTypeFromString(name) ?? '',
  service: 'dropbox',
  size,
  thumbnailSource: path_lower ?? id,
});

/** Runs in the background: the import succeeds even without a thumbnail. */
async function addThumbnail(documentId: string, source: CloudSource, ownerId: string) {
  const thumbnailSource = await fetchThumbnail(source);
  // Checked after the download, because another user may have signed in meanwhile.
  if (thumbnailSource && isCurrentUser(ownerId))
    await uploadThumbnail(documentId, thumbnailSource.filePath, thumbnailSource.mimeType);
}

/**
 * thumbnailSource is split off, because the rest is sent to the server as the mutation's input. A
 * failed registration rejects, and registerAll collects it.
 */
async function register({ thumbnailSource, ...document }: CloudSource, destination: UploadDestination) {
  const { _id, name } = await runAsUser(destination.ownerId, () => addServiceFile(document, destination));
  const { service, mimeType } = document;
  TrackingEvent.logEvent(TRACKING_EVENT.UPLOAD_DOCUMENT, {
    TavixFileId: _id,
    fileName: name,
    documentType: service === 'google' ? convertMimeTypeToLowerCase(mimeType) : mimeType,
    source: service,
    destination: 'myDocuments',
    flow: 'file picker',
  });
  // Not awaited, so a slow or failed thumbnail neither delays nor fails the import; its error only
  // goes to the crash log.
  addThumbnail(_id, { thumbnailSource, ...document }, destination.ownerId).catch(Crashlog.reportError);
}

/** Resolves to true if all files were imported. If several fail, only one message is shown. */
async function registerAll(sources: CloudSource[], destination: UploadDestination) {
  // allSettled lets the other files finish if one fails. With Promise.all, the first error would
  // be reported while requests are still running.
  const results = await Promise.allSettled(sources.map((source) => register(source, destination)));
  const failed = results.find((result) => result.status === 'rejected');
  if (failed) {
    handleError({ error: failed.reason, customMessage: 'Failed to upload the file. Please try again!' });
  }
  return !failed;
}

/**
 * Wraps the callbacks of the action in a promise. A failed check resolves to undefined, which
 * differs from the empty list that means no file is stored yet.
 */
const findKnown = (remoteIds: string[]) =>
  dispatchAndWait<StoredCloudFile[] | undefined>((resolve) =>
    checkThirdPartyStorage({ remoteIds, callbackSuccess: resolve, callbackFailure: () => resolve(undefined) }),
  );

async function registerFiles(sources: CloudSource[], destination: UploadDestination) {
  const known = await findKnown(sources.map(({ remoteId }) => remoteId));
  // Without an answer, nothing is registered, because existing documents could be moved without
  // the user's consent.
  if (!known) return;
  if (known.length === 0) {
    if ((await registerAll(sources, destination)) && sources[0]?.service === 'google') {
      ToastService.success({ msg: 'Your document(s) were successfully imported' });
    }
    return;
  }
  const isWanted = await ConfirmModalService.isConfirmed({
    image: ImageAssets.TOAST_WARNING,
    title: `${known.length > 1 ? 'Files have' : 'File has'} already existed`,
    renderContent: () => ExistingLocations({ known }),
    labelButtonYes: 'Move It Here',
    labelButtonNo: 'Cancel',
  });
  // After consent, all sources are registered, both the new files and the known ones, which are
  // moved. If the user cancels, none are.
  if (isWanted && (await registerAll(sources, destination))) {
    ToastService.success({ renderContent: () => MovedTo({ destination, isSeveral: sources.length > 1 }) });
  }
}

/**
 * Imports the chosen files into the visible workspace, team or folder. In the user's own documents, the content stays
 * in the drive. Elsewhere, other users need access, so the files are uploaded.
 */
export async function importCloudFiles(sources: CloudSource[]) {
  // Read once before any waiting, so that all the files get the same destination even if the user
  // moves on during a dialog.
  const destination = readUploadDestination();
  if (destination.currentDocType === DocumentFilterTypes.MyDocument) return registerFiles(sources, destination);
  const fitting = sources.filter(({ size }) => !isTooLarge(size));
  // The question about notifying members is skipped if no file is left to upload. With three
  // files, one of them too large, the question appears, then the size alert, and two files are
  // queued.
  const isNotify = fitting.length > 0 && (await decideNotifyMembers(destination));
  if (fitting.length < sources.length) showAlertFileSizeTooLarge(MAXIMUM_FILE_SIZE);
  await Promise.all(fitting.map((source) => enqueueCloudFile(source, { ...destination, isNotify })));
}
