/*
 * Takes a document from a request to an open viewer, or leaves the loading screen with a reason.
 * `run` picks one of two paths. A stored document is loaded with its annotations while its file is
 * fetched ahead, then made available and unlocked; a shared file is checked for size and password
 * and gets a local record. Both write to the store under one viewer id and end in `openInViewer`.
 * `stop` may come at any time, so steps after a wait call `throwIfStopped`, and
 * `OpeningStoppedError` ends the run silently.
 */
import { fetchCloudDocument, prefetchCloudDocument } from '@/cloud/fetchCloudDocument';
import { rememberOpenedVersion } from '@/cloud/writeToDrive';
import { loadDocumentDetail } from '@/documents/loadDocumentDetail';
import { isWebUrl } from '@/platform/basics/isWebUrl';
import { randomId } from '@/platform/basics/randomId';
import { isPlainPdf } from '@/platform/files/plainPdf';
import { prefetchFile } from '@/platform/files/prefetchFile';
import { AlertService } from '@/services/dialogs/alertService';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/errors/crashlog';
import { DecryptPDF } from '@/services/nativeModules';
import { startWaiting } from '@/services/requests/loading';
import { dispatch, isSignedIn } from '@/services/storeAccess';
import { convertMimeType, isImage } from '@/services/texts/fileNames';
import { DocService } from '@/state/document/documentEnums';
import { moveToTopDocsList, updateViewerDocument } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';
import { NavigationService, type ScreenKey } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentData } from '@/state/records';
import { ImageAssets } from '@/ui/images/imageAssets';
import { checkPasswordPDF, type PasswordCheckResult } from '@/upload/checkPasswordPDF';
import { UNREADABLE_FILE } from '@/upload/uploadConstants';
import type { ViewState } from '@/viewer-bridge/document-view/messages';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import { type PageChange, pageIndexAfterAll } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import { isTooLarge } from '@/xfdf/sizeLimit';
import { loadStoredAnnotations } from '../annotations/storedAnnotations';
import { eventBuffer, joinRoom } from '../collaboration/documentRoom';
import { offerToCopyDrafts } from '../comments/unsavedText';
import { removeUnopened } from '../outbox/unopenedFiles';
import { closeDocument } from '../session/closeDocument';
import type { DocumentLoadingParams, ViewerParams } from '../session/openingParams';
import { emptyDocument } from './emptyDocument';
import { describeUnopenedFile, type FileExceededParams } from './FileExceededScreen';
import { recoverCorruptedPdf } from './recoverCorruptedPdf';
import { selectWorkspaceOf } from './selectWorkspaceOf';

/** Joining the room must not delay the document any longer, even if a remote change is missed. */
const ROOM_TIMEOUT_MS = 300;
/** Waits longer when a document is reopened, because the page changes are needed to find the user's page. */
const REOPENING_ROOM_TIMEOUT_MS = 2000;
/** Lets animations finish, such as a closing share sheet. */
const SHARED_FILE_DELAY_MS = 1000;

/** Ends the opening without an error message. All other errors are shown as a failed download. */
class OpeningStoppedError extends Error {}

/** Returns the new position of the page that the user was on. If it was deleted, the page before it. */
function afterPageChanges(viewState: ViewState, pageChanges: PageChange[]): ViewState {
  // Page numbers start at 1 and indexes at 0. If page 3 was deleted and nothing else changed,
  // `seen` goes from 2 to 1 and the result is page 2. The search stops at index 0, and the
  // fallback below gives page 1 even if that page is gone too.
  let seen = viewState.pageNumber - 1;
  while (seen > 0 && pageIndexAfterAll(pageChanges, seen) === undefined) seen -= 1;
  const redactionAreas = viewState.redactionAreas?.flatMap((area) => {
    // Areas on deleted pages are dropped, because an area on another page would cover the wrong
    // content.
    const pageIndex = pageIndexAfterAll(pageChanges, area.pageNumber - 1);
    return pageIndex === undefined ? [] : { ...area, pageNumber: pageIndex + 1 };
  });
  return { ...viewState, redactionAreas, pageNumber: (pageIndexAfterAll(pageChanges, seen) ?? 0) + 1 };
}

/** Skips the password check for unprotected PDFs: on phones, loading a file takes time, and the viewer does it next. */
async function findPassword(file: Parameters<typeof checkPasswordPDF>[0]): Promise<PasswordCheckResult> {
  if (await isPlainPdf(file.uri)) return { isUnlockSuccess: true, password: '', localUrl: file.uri };
  return checkPasswordPDF(file);
}

interface LoadedDocument {
  document: DocumentData;
  viewState?: ViewState;
}

/** Loads a document and opens it in the viewer. */
export class DocumentOpening {
  private readonly viewerId = randomId();
  private isOver = false;
  private isViewerOpened = false;
  private readonly startedAt = performance.now();
  /**
   * Both times start out equal to `startedAt`, so a shared file, which is never downloaded,
   * reports a download of zero length.
   */
  private downloadStartedAt = this.startedAt;
  private downloadedAt = this.startedAt;
  private parentId = '';
  /**
   * Does nothing until a prefetch starts, so `stop()` can call it at any stage.
   */
  private cancelPrefetch = () => {};
  private cloudFile?: ReturnType<typeof prefetchCloudDocument>;
  private readonly closing = new AbortController();
  /**
   * Ties the password prompt to the loading screen and to this opening, so that `stop()` can
   * withdraw it through the signal.
   */
  private readonly prompt = { screen: RouteName.DOCUMENT_LOADING, signal: this.closing.signal };

  constructor(
    private readonly params: DocumentLoadingParams,
    /** The loading screen. Others may have opened on top of it. */
    private readonly screen?: ScreenKey,
  ) {}

  /** Called when the screen closes. Responses that arrive later are ignored. */
  stop() {
    // Set before the abort, so that errors caused by the abort are recognized as the result of
    // leaving and not reported.
    this.isOver = true;
    this.closing.abort();
    // The viewer now works with the record stored under this viewer id and with the prefetched
    // file, so neither may be removed.
    if (this.isViewerOpened) return;
    this.cancelPrefetch();
    closeDocument(this.viewerId);
  }

  async run() {
    const { documentId, urlLocal, fromShareExtension } = this.params;
    try {
      // A `documentId` takes precedence over a local URL. A local URL counts only if it comes from
      // the share extension.
      if (documentId) await this.openStored(documentId);
      else if (urlLocal && fromShareExtension) await this.openShared(urlLocal);
      else throw new Error('Nothing to open');
    } catch (error) {
      // Either the user has already been told or has left, so neither a report nor an alert is
      // wanted.
      if (error instanceof OpeningStoppedError || this.isOver) return;
      Crashlog.reportError(error);
      Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.LOADING_DOCUMENT_ERROR, eventInfo: '' });
      this.leaveWithAlert('Error', 'Failed to download the file. Please try again!');
    }
  }

  private leaveWithAlert(title: string, content: string) {
    AlertService.show({ image: ImageAssets.TOAST_ERROR, title, content, labelButtonNo: 'Ok' });
    NavigationService.goBack(this.screen);
  }

  /** Loads all that the server knows about the document. Gives up if that takes too long. */
  private async load(documentId: string) {
    const { timeout, stopWaiting } = startWaiting();
    try {
      // The race ends only the waiting. After a timeout the load itself goes on until the screen
      // closes and its next `throwIfStopped` ends it.
      return await Promise.race([timeout, this.loadInOneRevision(documentId)]);
    } finally {
      stopWaiting();
    }
  }

  private async loadInOneRevision(documentId: string): Promise<LoadedDocument> {
    // Comes before the room is joined, so that events arriving during the load can be kept.
    eventBuffer.start(documentId);
    const { initialViewState } = this.params;
    const [document, { pageChanges = [] }] = await Promise.all([
      this.loadDetail(documentId),
      joinRoom(
        documentId,
        initialViewState?.pageRevision,
        initialViewState ? REOPENING_ROOM_TIMEOUT_MS : ROOM_TIMEOUT_MS,
      ),
    ]);
    // Has to wait for the details because it uses the id from the loaded record. The page revision
    // that comes with the annotations is compared with that of the details, since annotations are
    // placed by page.
    const { pageRevision } = await this.loadAnnotations(document._id);
    this.throwIfStopped();
    // Another user changed the pages between the two requests.
    if (pageRevision !== document.pageRevision) return this.loadInOneRevision(documentId);
    // Later changes are applied by the viewer.
    const missed = pageChanges.filter((change) => (change.pageRevision ?? 0) <= (pageRevision ?? 0));
    // With a loaded revision of 6, changes 5 and 6 move the user's page here and change 7 does
    // not. A change without a revision counts as 0 and is applied. Without an earlier view there
    // is nothing to move.
    return { document, viewState: initialViewState && afterPageChanges(initialViewState, missed) };
  }

  private async openStored(documentId: string): Promise<void> {
    const { document, viewState } = await this.load(documentId);
    if (this.params.fromTemplateLink) selectWorkspaceOf(document);
    const available = await this.makeAvailable(document);
    this.throwIfStopped();
    // Checked only after cloud files have been downloaded, because their records may have no URL
    // before that.
    if (!available.signedUrl) throw new Error('No URL');
    this.downloadedAt = performance.now();

    const { password, mimeType } = await this.unlock(available, available.signedUrl);
    // The record from the server is already in the store. This replaces its URL with the usable
    // one and its MIME type with the one found by looking into the file.
    this.updateDocument({ signedUrl: available.signedUrl, mimeType });
    await this.openInViewer(document, password, viewState);
    dispatch(moveToTopDocsList(document._id));
  }

  /** Prevents prompts and navigation after the user has left the screen. */
  private throwIfStopped() {
    if (this.isOver) throw new OpeningStoppedError();
  }

  private updateDocument(fields: DocumentDetail) {
    this.throwIfStopped();
    dispatch(updateViewerDocument({ ...fields, viewerId: this.viewerId }));
  }

  private async loadDetail(documentId: string): Promise<DocumentData> {
    const askForAccess = () => {
      if (this.isOver) return;
      NavigationService.replace(this.screen, RouteName.REQUEST_ACCESS_DOCUMENT, { documentId });
      // Set after the navigation so that the failure handler below doesn't also go back, which
      // would leave the request screen.
      this.isOver = true;
    };
    const document = await loadDocumentDetail(documentId, askForAccess, this.closing.signal).catch(() => {
      // The user has already been told why it can't be loaded.
      if (!this.isOver) NavigationService.goBack(this.screen);
      offerToCopyDrafts(documentId);
      throw new OpeningStoppedError();
    });
    if (!document._id) throw new Error('No document');
    this.updateDocument(document);
    // Started here and not awaited, so that the download overlaps with the annotations and the
    // room.
    this.startPrefetch(document);
    return document;
  }

  /** Downloads the file while the room is joined and the annotations load. Starts again if the pages have changed. */
  private startPrefetch(document: DocumentData) {
    // The details are loaded again when the page revisions differ, and the earlier file may then
    // be outdated.
    this.cancelPrefetch();
    if (document.service === DocService.LOCAL) {
      if (document.signedUrl) this.cancelPrefetch = prefetchFile(document.signedUrl);
      return;
    }
    const download = new AbortController();
    this.cancelPrefetch = () => download.abort();
    this.downloadStartedAt = performance.now();
    // Kept as a promise, which `makeAvailable` passes on as `ahead` in order to use the download
    // already under way.
    this.cloudFile = prefetchCloudDocument(document, download.signal);
  }

  private async loadAnnotations(documentId: string) {
    const stored = await loadStoredAnnotations(documentId);
    const { annotations } = stored;
    if (viewerPlatform.reportsOpenings) {
      const eventInfo = `In loading screen: true. Number of annotations: ${annotations.length}`;
      Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.GET_NEW_ANNOTATIONS, eventInfo });
    }
    // Finds the annotation that was asked for, so that the viewer can open its thread. If it isn't
    // among the stored ones, the parent stays empty.
    const asked = annotations.find(({ annotationId }) => annotationId === this.params.defaultAnnotationId);
    this.parentId = asked ? PDFCore.getAttributeFromXfdf(asked.xfdf, 'inreplyto') : '';
    return stored;
  }

  /** Returns the document with a URL for its file. Files in cloud drives are downloaded first. */
  private async makeAvailable(document: DocumentData): Promise<DocumentData> {
    if (document.service === DocService.LOCAL) {
      // The viewer reads such a file from its URL, so the time of the prefetch is not counted as a
      // download.
      this.downloadStartedAt = performance.now();
      return document;
    }
    const file = await fetchCloudDocument(document, {
      notCheckFileSize: true,
      waitingScreen: this.screen,
      displayPickerAlert: true,
      ahead: this.cloudFile,
    });
    // No file without an error ends the opening without the general download message.
    if (!file) throw new OpeningStoppedError();
    rememberOpenedVersion(document._id, file.version);
    // Dropbox doesn't return a MIME type.
    const mimeType = document.service === DocService.GOOGLE ? file.mimeType : document.mimeType;
    return { ...document, signedUrl: file.filePath, mimeType };
  }

  /** Prompts for the password of downloaded files. For remote ones, the viewer does that. */
  private async unlock(document: DocumentData, url: string) {
    const { mimeType } = document;
    let password = this.params.defaultPassword || undefined;
    // Only local files that aren't images can lead to a prompt. For the others, the password from
    // the params is passed on, with an empty one turned into undefined.
    if (!isWebUrl(url) && !isImage(mimeType)) password = await this.promptForPassword(document, url);
    const isSaidPicture = isImage(convertMimeType(convertMimeTypeToLowerCase(mimeType)));
    // If the file can't be read now, the viewer reports the error.
    const isPicture = isSaidPicture && (await DecryptPDF.loadDocumentImage(url).catch(() => true));
    return { password, mimeType: isSaidPicture && !isPicture ? 'application/pdf' : mimeType };
  }

  private async promptForPassword(document: DocumentData, url: string) {
    const mimeType = convertMimeTypeToLowerCase(document.mimeType);
    const passwordInit = this.params.defaultPassword;
    const answer = await findPassword({ uri: url, mimeType, passwordInit, prompt: this.prompt });
    this.throwIfStopped();
    // For a corrupted file the outcome of the recovery decides, whatever the check said about the
    // password.
    const isOpen = answer.isPDFCorrupted ? await recoverCorruptedPdf(document, url) : answer.isUnlockSuccess;
    if (isOpen) return answer.password;
    // This is the one failure explained with an alert here. In the other cases the screen is
    // simply left.
    if (answer.errorMessage === 'Invalid file format') {
      this.leaveWithAlert(UNREADABLE_FILE.title, UNREADABLE_FILE.content);
    } else {
      NavigationService.goBack(this.screen);
    }
    throw new OpeningStoppedError();
  }

  private async openShared(urlLocal: string) {
    const { sizeFile = 0, nameDocument = '' } = this.params;
    // Never returns, so a file that is too large is not read at all. A missing size counts as 0
    // and passes.
    if (isTooLarge(sizeFile)) this.rejectSharedFile();

    const extension = urlLocal.slice(urlLocal.lastIndexOf('.') + 1) || 'pdf';
    const mimeType = convertMimeType(extension);
    const password = isImage(mimeType) ? '' : await this.unlockShared(urlLocal, extension);
    this.updateDocument({ ...emptyDocument, mimeType, name: nameDocument, signedUrl: urlLocal, size: sizeFile });
    await new Promise((resolve) => setTimeout(resolve, SHARED_FILE_DELAY_MS));
    await this.openInViewer({}, password);
  }

  private async unlockShared(urlLocal: string, extension: string) {
    const uri = decodeURIComponent(urlLocal.replace('file://', ''));
    const mimeType = convertMimeTypeToLowerCase(extension);
    const { isUnlockSuccess, password, isPDFCorrupted } = await findPassword({ uri, mimeType, prompt: this.prompt });
    this.throwIfStopped();
    if (isUnlockSuccess) return password;
    // The order matters: damage is reported first, then a format other than PDF. What remains is a
    // PDF that is still locked, and the screen closes without a message.
    if (isPDFCorrupted) this.rejectSharedFile({ isDamaged: true });
    if (mimeType !== 'pdf') this.rejectSharedFile({ invalidFormat: true });
    removeUnopened(urlLocal);
    NavigationService.goBack(this.screen);
    throw new OpeningStoppedError();
  }

  /**
   * The return type `never` lets callers continue as if the file were accepted, because this
   * always throws. The file is removed from the unopened ones before any navigation.
   */
  private rejectSharedFile(reason?: FileExceededParams): never {
    removeUnopened(this.params.urlLocal);
    const { title, content } = describeUnopenedFile(reason);
    // Signed-in users return to the previous screen with an alert. Guests get the error screen in
    // place of the loading screen, with the same reason.
    if (isSignedIn()) this.leaveWithAlert(title, content);
    else NavigationService.replace(this.screen, RouteName.FILE_EXCEEDED, reason);
    throw new OpeningStoppedError();
  }

  private async openInViewer(
    document: DocumentDetail,
    passwordProps: string | undefined,
    initialViewState?: ViewState,
  ) {
    this.throwIfStopped();
    await new Promise(requestAnimationFrame);
    const eventInfo = JSON.stringify({ sizeOfDocument: document.size });
    Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.OPEN_DOCUMENT, eventInfo });
    // Takes out the fields that were only needed for loading, so that the rest can be spread into
    // the viewer's params. The password goes on as `passwordProps`, which may differ from the
    // default one after a prompt.
    const { documentId, defaultPassword, urlLocal, sizeFile, nameDocument, ...passedOn } = this.params;
    const params: ViewerParams = {
      ...passedOn,
      viewerId: this.viewerId,
      initialViewState,
      parentId: this.parentId,
      roleOfDocument: document.roleOfDocument?.toUpperCase() ?? '',
      passwordProps,
      timeUserClickOpenDocumentMS: this.startedAt,
      timeToStartDownloadMS: this.downloadStartedAt,
      timeToDownloadCompleteMS: this.downloadedAt,
    };
    // Must come before the navigation. Replacing the loading screen unmounts it and calls
    // `stop()`, which would otherwise cancel the prefetched file and close the document that the
    // viewer is about to show.
    this.isViewerOpened = true;
    NavigationService.replace(this.screen, RouteName.VIEWER, params);
  }
}
