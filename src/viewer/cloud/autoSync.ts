import { restoreAccess } from '@/cloud/driveAccess';
import { promptReupload } from '@/cloud/promptReupload';
import { type DriveWriteError, writeToDrive } from '@/cloud/writeToDrive';
import { randomId } from '@/platform/randomId';
import { AlertService } from '@/services/dialogs/alertService';
import { formatToMb } from '@/services/fileNames';
import { delay } from '@/services/requestHelpers';
import { socket } from '@/services/socketClient';
import { AUTO_SYNC_CHANGE_TYPE, SocketEvent, TypeAutoSync } from '@/services/socketEvent';
import { dispatch } from '@/services/storeAccess';
import { TRACKING_EVENT } from '@/services/trackingConstants';
import { TrackingEvent } from '@/services/trackingEvent';
import { setDocumentEnableGoogleSync } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { NavigationService } from '@/state/navigation/navigationService';
import { ImageAssets } from '@/ui/images/imageAssets';
import { changeOutbox } from '../outbox/changeOutbox';
import { openedDocument, type ViewerSession } from '../ViewerSession';
import { canAutoSync } from './cloudRules';
import { isInFront, offerNewerVersion } from './newerVersion';
import { saveFile } from './saveFile';

/** A burst of changes asks once, when it is over. */
const REQUEST_DEBOUNCE_MS = 3000;
const IMPORT_CHECK_INTERVAL_MS = 500;
const MAX_RETRY_DELAY_MS = 300_000;
/** Nobody waits longer to leave the document without being asked. */
const FINISH_TIMEOUT_MS = 10_000;

interface DataSync {
  annotations?: unknown[];
}

interface SyncStatusMessage {
  type?: string;
  allowSync?: boolean;
  dataSync?: DataSync;
  enableGoogleSync?: boolean;
  /** Written by this document's devices, one over the other. */
  fileVersions?: string[];
}

function sendSwitch(documentId: string | undefined, enableGoogleSync: boolean) {
  socket.emit(SocketEvent.TOGGLE_AUTO_SYNC, { documentId, enableGoogleSync });
}

const showMissingPermission = () =>
  AlertService.show({
    image: ImageAssets.TOAST_WARNING,
    title: 'Permission required',
    content:
      'You need editing permission to sync this file. Please contact the owner to request access. All document updates will be saved to Tavix.',
    labelButtonNo: 'Ok',
  });

/** Turns the switch for everybody who has the document open. */
export function toggleAutoSync({ _id, enableGoogleSync }: DocumentDetail) {
  sendSwitch(_id, !enableGoogleSync);
  dispatch(setDocumentEnableGoogleSync(!enableGoogleSync));
  if (enableGoogleSync) TrackingEvent.logEvent(TRACKING_EVENT.TOGGLE_OFF_AUTO_SYNC, { documentId: _id });
}

/** The document whose question the service still has to answer: its answer names none. */
let requestedDocumentId: string | undefined;

/**
 * Keeps the file in Google Drive like the open document. The service knows what the file lacks and whose turn it is, so it
 * is asked before anything is written.
 */
export class AutoSync {
  private requestTimer?: ReturnType<typeof setTimeout>;
  private isRunning = false;
  /** The file may lack what was drawn: an answer, or the file itself, was lost on its way. */
  private hasUnsyncedChanges = false;
  private isSyncQueued = false;
  private hasAskedForSwitch = false;
  /** The person leaves the file in the drive as it is. */
  private isGivenUp = false;
  private failures = 0;
  private lastChangeAt = 0;
  private isOver = false;
  private resolveFinish = () => {};

  constructor(private readonly session: ViewerSession) {}

  /** Who leaves now may lose changes in the drive. */
  get isBehind() {
    return this.isRunning || this.hasUnsyncedChanges || this.requestTimer !== undefined;
  }

  /** Follows the document's changes until the returned function is called. */
  readonly start = () => {
    this.isOver = false;
    this.session.listen([
      { key: SocketEvent.GOOGLE_AUTO_SYNC_STATUS, callBack: (news?: SyncStatusMessage) => this.onStatus(news) },
    ]);
    const stopFollowing = changeOutbox.onDeliver(() => this.onDocumentChange());
    const stopWatching = socket.onConnect(() => {
      if (this.hasUnsyncedChanges && !this.isRunning) this.request();
    });
    const importCheck = setInterval(() => {
      if (!this.session.hasImportedAnnotations) return;
      clearInterval(importCheck);
      // What others have drawn meanwhile may be missing in the file.
      if (openedDocument().newAnnotations?.length) this.onDocumentChange();
    }, IMPORT_CHECK_INTERVAL_MS);
    return () => {
      this.isOver = true;
      stopFollowing();
      stopWatching();
      clearInterval(importCheck);
      clearTimeout(this.requestTimer);
    };
  };

  /** Writes at once what would wait for its time. False when the file lacks something all the same. */
  async finish(): Promise<boolean> {
    if (!this.isBehind) return true;
    if (this.isRunning || !socket.connected()) return false;
    const hasEnded = new Promise<void>((resolve) => {
      this.resolveFinish = resolve;
    });
    this.request(0);
    await Promise.race([hasEnded, delay(FINISH_TIMEOUT_MS)]);
    return !this.isBehind;
  }

  private onDocumentChange() {
    this.lastChangeAt = Date.now();
    this.failures = 0;
    this.request();
  }

  private request(wait = REQUEST_DEBOUNCE_MS) {
    clearTimeout(this.requestTimer);
    this.requestTimer = undefined;
    const document = openedDocument();
    if (this.isOver || this.isGivenUp || !document._id || !document.enableGoogleSync || !canAutoSync(document)) {
      this.hasUnsyncedChanges = false;
      this.resolveFinish();
      return;
    }
    this.requestTimer = setTimeout(() => {
      this.requestTimer = undefined;
      if (this.isRunning) {
        this.isSyncQueued = true;
        return;
      }
      requestedDocumentId = document._id;
      this.hasUnsyncedChanges = true;
      socket.emit(SocketEvent.REQUEST_AUTO_SYNC, {
        action: `${AUTO_SYNC_CHANGE_TYPE.ANNOTATION_CHANGE}:${randomId()}`,
        documentId: document._id,
        remoteId: document.remoteId,
      });
    }, wait);
  }

  private onStatus({ type, allowSync, dataSync, enableGoogleSync, fileVersions }: SyncStatusMessage = {}) {
    if (type === TypeAutoSync.UPDATE_ENABLE_GOOGLE_SYNC) {
      dispatch(setDocumentEnableGoogleSync(Boolean(enableGoogleSync)));
    }
    if (type !== TypeAutoSync.CHECK_SYNC_PERMISSION) return;
    // An answer to the document that was open before is none of this one's. Others may come unasked.
    const isOfAnother = requestedDocumentId !== undefined && requestedDocumentId !== openedDocument()._id;
    requestedDocumentId = undefined;
    if (isOfAnother || !canAutoSync(openedDocument())) return;
    if (allowSync && this.isRunning) {
      this.isSyncQueued = true;
      return;
    }
    if (!allowSync) this.askForSwitch();
    if (!allowSync || !dataSync?.annotations?.length) {
      this.hasUnsyncedChanges = false;
      this.resolveFinish();
    } else void this.write(openedDocument(), dataSync, fileVersions);
  }

  private askForSwitch() {
    const { _id, enableGoogleSync } = openedDocument();
    if (!enableGoogleSync || this.hasAskedForSwitch) return;
    this.hasAskedForSwitch = true;
    sendSwitch(_id, true);
  }

  /** Everything about the document is taken now: by the end another one may be open. */
  private async write(document: DocumentDetail, dataSync: DataSync, ownVersions?: string[]) {
    const { _id: documentId, remoteId } = document;
    const { viewer } = this.session;
    this.isRunning = true;
    viewer.current?.setSyncDocumentStatus('progressing');
    const outcome = await writeToDrive(document, () => saveFile(this.session, document), ownVersions);
    this.isRunning = false;
    const isWritten = typeof outcome === 'object';
    if (!this.isOver) viewer.current?.setSyncDocumentStatus(isWritten ? 'success' : 'none');
    if (isWritten) {
      this.hasUnsyncedChanges = false;
      this.failures = 0;
      this.hasAskedForSwitch = false;
      socket.emit(SocketEvent.RESPONSE_AUTO_SYNC, {
        dataSync,
        documentId,
        message: '',
        reason: '',
        remoteId,
        status: 'success',
        fileVersions: outcome,
      });
      TrackingEvent.logEvent(TRACKING_EVENT.SYNC_TO_DRIVE, {
        documentId,
        sizeMB: String(formatToMb(document.size ?? 0)),
        timeToSyncCompleteMS: String(Date.now() - this.lastChangeAt),
      });
      if (this.isSyncQueued) this.request();
    } else await this.fail(document, outcome);
    this.isSyncQueued = false;
    this.resolveFinish();
  }

  private async fail(document: DocumentDetail, problem: DriveWriteError) {
    if (problem === 'denied') sendSwitch(document._id, false);
    if (this.isOver) return;
    if (problem === 'denied') dispatch(setDocumentEnableGoogleSync(false));
    if (problem === 'failed' || this.session.isLeaving || !isInFront(this.session, document)) {
      this.failures += 1;
      this.request(Math.min(REQUEST_DEBOUNCE_MS * 2 ** this.failures, MAX_RETRY_DELAY_MS));
      return;
    }
    // Until there is an answer, and after a "no", nothing more is written.
    this.isGivenUp = true;
    this.hasUnsyncedChanges = false;
    if (problem === 'denied') showMissingPermission();
    else if (problem === 'newer') await offerNewerVersion(this.session, document);
    else if (problem === 'missing') {
      NavigationService.goBack();
      promptReupload({ ...document, service: 'google' });
    } else if ((await restoreAccess(document, problem)) === 'given') {
      this.isGivenUp = false;
      this.request();
    }
  }
}
