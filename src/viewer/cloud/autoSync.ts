import { restoreAccess } from '@/cloud/driveAccess';
import { promptReupload } from '@/cloud/promptReupload';
import { type DriveWriteError, writeToDrive } from '@/cloud/writeToDrive';
import { randomId } from '@/platform/basics/randomId';
import { AlertService } from '@/services/dialogs/alertService';
import { delay } from '@/services/requestHelpers';
import { socket } from '@/services/socket/socketClient';
import { AUTO_SYNC_CHANGE_TYPE, SocketEvent, TypeAutoSync } from '@/services/socket/socketEvent';
import { dispatch } from '@/services/storeAccess';
import { formatToMb } from '@/services/texts/fileNames';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { setDocumentEnableGoogleSync } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { NavigationService } from '@/state/navigation/navigationService';
import { ImageAssets } from '@/ui/images/imageAssets';
import { changeOutbox } from '../outbox/changeOutbox';
import type { OpenDialog } from '../session/OpenDialog';
import type { SharedAnnotations } from '../session/SharedAnnotations';
import type { ViewerSession } from '../session/ViewerSession';
import { canAutoSync } from './cloudRules';
import { isInFront, offerNewerVersion } from './newerVersion';
import { saveFile } from './saveFile';
import { syncingDialog } from './writeBack';

/** Debounce: a burst of changes sends one request. */
const REQUEST_DEBOUNCE_MS = 3000;
const IMPORT_CHECK_INTERVAL_MS = 500;
const MAX_RETRY_DELAY_MS = 300_000;
/** After this time, the user is asked whether to leave without syncing. */
const FINISH_TIMEOUT_MS = 10_000;

interface DataSync {
  annotations?: unknown[];
}

interface SyncStatusMessage {
  type?: string;
  allowSync?: boolean;
  dataSync?: DataSync;
  enableGoogleSync?: boolean;
  /** Versions of the file in Google Drive that were written from this document, by any device. */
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

/** Switches auto-sync for all users who have the document open. */
export function toggleAutoSync({ _id = '', enableGoogleSync }: DocumentDetail) {
  sendSwitch(_id, !enableGoogleSync);
  dispatch(setDocumentEnableGoogleSync({ documentId: _id, enableGoogleSync: !enableGoogleSync }));
  if (enableGoogleSync) TrackingEvent.logEvent(TRACKING_EVENT.TOGGLE_OFF_AUTO_SYNC, { documentId: _id });
}

/** The document of the last request. Responses don't say which document they are for. */
let requestedDocumentId: string | undefined;

/**
 * Keeps the copy in Google Drive up to date. The server decides which client writes the file and which changes it
 * lacks, so we request permission before each write.
 */
export class AutoSync {
  private requestTimer?: ReturnType<typeof setTimeout>;
  private isRunning = false;
  /** True from a request until the file is known to be up to date. Responses and uploads can fail. */
  private hasUnsyncedChanges = false;
  private isSyncQueued = false;
  /** True while the user waits for `finish`. No other prompt is shown then. */
  isFinishing = false;
  private hasAskedForSwitch = false;
  /** True after the sync failed for a reason that only the user can resolve. */
  private isGivenUp = false;
  private failures = 0;
  private lastChangeAt = 0;
  private isOver = false;
  private resolveFinish = () => {};

  constructor(
    private readonly annotations: SharedAnnotations,
    private readonly dialog: OpenDialog,
    private readonly listen: ViewerSession['listen'],
  ) {}

  /** True while the copy in Google Drive is out of date. Closing the document now may lose changes there. */
  get isBehind() {
    return this.isRunning || this.hasUnsyncedChanges || this.requestTimer !== undefined;
  }

  /** Syncs the document's changes until the returned function is called. */
  readonly start = () => {
    this.isOver = false;
    this.listen([
      { key: SocketEvent.GOOGLE_AUTO_SYNC_STATUS, callBack: (news?: SyncStatusMessage) => this.onStatus(news) },
    ]);
    const stopFollowing = changeOutbox.onDeliver(() => this.onDocumentChange());
    const stopWatching = socket.onConnect(() => {
      if (this.hasUnsyncedChanges && !this.isRunning) this.request();
    });
    const importCheck = setInterval(() => {
      if (!this.annotations.areImported) return;
      clearInterval(importCheck);
      // The file in Google Drive may lack annotations that other users added earlier.
      if (this.annotations.viewer.document.newAnnotations?.length) this.onDocumentChange();
    }, IMPORT_CHECK_INTERVAL_MS);
    return () => {
      this.isOver = true;
      stopFollowing();
      stopWatching();
      clearInterval(importCheck);
      clearTimeout(this.requestTimer);
    };
  };

  /** Called when the sync has been switched on. The file may lack earlier changes, and the user has solved its problems. */
  readonly resume = () => {
    this.isGivenUp = false;
    // Before the import, the check in `start` does this.
    if (this.annotations.areImported) this.onDocumentChange();
  };

  /** Syncs pending changes without the debounce. Resolves to false if the file is still out of date. */
  async finish(): Promise<boolean> {
    if (!this.isBehind) return true;
    if (this.isRunning || !socket.connected()) return false;
    const hasEnded = new Promise<void>((resolve) => {
      this.resolveFinish = resolve;
    });
    this.isFinishing = true;
    this.dialog.set(syncingDialog);
    this.request(0);
    await Promise.race([hasEnded, delay(FINISH_TIMEOUT_MS)]);
    this.dialog.set(undefined);
    this.isFinishing = false;
    return !this.isBehind;
  }

  private onDocumentChange() {
    this.lastChangeAt = performance.now();
    this.failures = 0;
    this.request();
  }

  private request(wait = REQUEST_DEBOUNCE_MS) {
    clearTimeout(this.requestTimer);
    this.requestTimer = undefined;
    const document = this.annotations.viewer.document;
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
      this.setEnabled(Boolean(enableGoogleSync));
    }
    if (type !== TypeAutoSync.CHECK_SYNC_PERMISSION) return;
    // Ignore a response to the request of a previously open document. Messages without a request are fine.
    const isOfAnother = requestedDocumentId !== undefined && requestedDocumentId !== this.annotations.viewer.documentId;
    requestedDocumentId = undefined;
    if (isOfAnother || !canAutoSync(this.annotations.viewer.document)) return;
    if (allowSync && this.isRunning) {
      this.isSyncQueued = true;
      return;
    }
    if (!allowSync) this.askForSwitch();
    if (!allowSync || !dataSync?.annotations?.length) {
      this.hasUnsyncedChanges = false;
      this.resolveFinish();
    } else void this.write(dataSync, fileVersions);
  }

  private setEnabled(enableGoogleSync: boolean) {
    const { documentId } = this.annotations.viewer;
    dispatch(setDocumentEnableGoogleSync({ documentId, enableGoogleSync }));
  }

  private askForSwitch() {
    const { _id, enableGoogleSync } = this.annotations.viewer.document;
    if (!enableGoogleSync || this.hasAskedForSwitch) return;
    this.hasAskedForSwitch = true;
    sendSwitch(_id, true);
  }

  private async write(dataSync: DataSync, ownVersions?: string[]) {
    const { viewer } = this.annotations;
    const { document } = viewer;
    const { _id: documentId, remoteId } = document;
    this.isRunning = true;
    viewer.current?.setSyncDocumentStatus('progressing');
    const outcome = await writeToDrive(document, () => saveFile(viewer, document), ownVersions);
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
        timeToSyncCompleteMS: String(performance.now() - this.lastChangeAt),
      });
      if (this.isSyncQueued) this.request();
    } else await this.fail(outcome);
    this.isSyncQueued = false;
    this.resolveFinish();
  }

  private async fail(problem: DriveWriteError) {
    const { viewer } = this.annotations;
    const { document } = viewer;
    if (problem === 'denied') sendSwitch(document._id, false);
    if (this.isOver) return;
    if (problem === 'denied') this.setEnabled(false);
    if (problem === 'failed' || this.isFinishing || !isInFront(viewer)) {
      this.failures += 1;
      this.request(Math.min(REQUEST_DEBOUNCE_MS * 2 ** this.failures, MAX_RETRY_DELAY_MS));
      return;
    }
    // Don't write again until the user has resolved the problem.
    this.isGivenUp = true;
    this.hasUnsyncedChanges = false;
    if (problem === 'denied') showMissingPermission();
    else if (problem === 'newer') await offerNewerVersion(viewer);
    else if (problem === 'missing') {
      NavigationService.goBack(viewer.screen);
      promptReupload({ ...document, service: 'google' });
    } else if ((await restoreAccess(document, problem)) === 'given') {
      this.isGivenUp = false;
      this.request();
    }
  }
}
