import { askForAccess } from '@/cloud/driveAccess';
import { offerNewUpload } from '@/cloud/offerNewUpload';
import { type WritingProblem, writeToDrive } from '@/cloud/writeToDrive';
import { randomId } from '@/platform/randomId';
import { AlertService } from '@/services/dialogs/alertService';
import { formatToMb } from '@/services/fileNames';
import { delay } from '@/services/requestHelpers';
import { socket } from '@/services/socketClient';
import { AUTO_SYNC_CHANGE_TYPE, SocketEvent, TypeAutoSync } from '@/services/socketEvent';
import { dispatch } from '@/services/storeAccess';
import { TrackingEvent } from '@/services/trackingEvent';
import { TRACKING_EVENT } from '@/services/trackingVocabulary';
import { setDocumentEnableGoogleSync } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { NavigationService } from '@/state/navigation/navigationService';
import { ImageAssets } from '@/ui/images/imageAssets';
import { changeOutbox } from '../collaboration/changeOutbox';
import { openedDocument, type ViewerSession } from '../ViewerSession';
import { canAutoSync } from './cloudRules';
import { isInFront, offerNewerVersion } from './newerVersion';
import { saveFile } from './savedFile';

/** A burst of changes asks once, when it is over. */
const REQUEST_DELAY = 3000;
const IMPORT_CHECK = 500;
const LONGEST_RETRY = 300_000;
/** Nobody waits longer to leave the document without being asked. */
const LONGEST_FINISH = 10_000;

interface DataSync {
  annotations?: unknown[];
}

interface SyncNews {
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

const tellMissingRight = () =>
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
let askedAbout: string | undefined;

/**
 * Keeps the file in Google Drive like the open document. The service knows what the file lacks and whose turn it is, so it
 * is asked before anything is written.
 */
export class AutoSync {
  private requestTimer?: ReturnType<typeof setTimeout>;
  private isRunning = false;
  /** The file may lack what was drawn: an answer, or the file itself, was lost on its way. */
  private isOwed = false;
  private isAnotherDue = false;
  private hasAskedForSwitch = false;
  /** The person leaves the file in the drive as it is. */
  private isGivenUp = false;
  private failures = 0;
  private lastChangeAt = 0;
  private isOver = false;
  private tellEnd = () => {};

  constructor(private readonly session: ViewerSession) {}

  /** Who leaves now may lose changes in the drive. */
  get isBehind() {
    return this.isRunning || this.isOwed || this.requestTimer !== undefined;
  }

  /** Follows the document's changes until the returned function is called. */
  readonly start = () => {
    this.isOver = false;
    this.session.listen([{ key: SocketEvent.GOOGLE_AUTO_SYNC_STATUS, callBack: (news?: SyncNews) => this.hear(news) }]);
    const stopFollowing = changeOutbox.follow(() => this.noticeChange());
    const stopWatching = socket.onConnect(() => {
      if (this.isOwed && !this.isRunning) this.request();
    });
    const importCheck = setInterval(() => {
      if (!this.session.hasFirstImport) return;
      clearInterval(importCheck);
      // What others have drawn meanwhile may be missing in the file.
      if (openedDocument().newAnnotations?.length) this.noticeChange();
    }, IMPORT_CHECK);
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
      this.tellEnd = resolve;
    });
    this.request(0);
    await Promise.race([hasEnded, delay(LONGEST_FINISH)]);
    return !this.isBehind;
  }

  private noticeChange() {
    this.lastChangeAt = Date.now();
    this.failures = 0;
    this.request();
  }

  private request(wait = REQUEST_DELAY) {
    clearTimeout(this.requestTimer);
    this.requestTimer = undefined;
    const document = openedDocument();
    if (this.isOver || this.isGivenUp || !document._id || !document.enableGoogleSync || !canAutoSync(document)) {
      this.isOwed = false;
      this.tellEnd();
      return;
    }
    this.requestTimer = setTimeout(() => {
      this.requestTimer = undefined;
      if (this.isRunning) {
        this.isAnotherDue = true;
        return;
      }
      askedAbout = document._id;
      this.isOwed = true;
      socket.emit(SocketEvent.REQUEST_AUTO_SYNC, {
        action: `${AUTO_SYNC_CHANGE_TYPE.ANNOTATION_CHANGE}:${randomId()}`,
        documentId: document._id,
        remoteId: document.remoteId,
      });
    }, wait);
  }

  private hear({ type, allowSync, dataSync, enableGoogleSync, fileVersions }: SyncNews = {}) {
    if (type === TypeAutoSync.UPDATE_ENABLE_GOOGLE_SYNC) {
      dispatch(setDocumentEnableGoogleSync(Boolean(enableGoogleSync)));
    }
    if (type !== TypeAutoSync.CHECK_SYNC_PERMISSION) return;
    // An answer to the document that was open before is none of this one's. Others may come unasked.
    const isOfAnother = askedAbout !== undefined && askedAbout !== openedDocument()._id;
    askedAbout = undefined;
    if (isOfAnother || !canAutoSync(openedDocument())) return;
    if (allowSync && this.isRunning) {
      this.isAnotherDue = true;
      return;
    }
    if (!allowSync) this.askForSwitch();
    if (!allowSync || !dataSync?.annotations?.length) {
      this.isOwed = false;
      this.tellEnd();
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
      this.isOwed = false;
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
      if (this.isAnotherDue) this.request();
    } else await this.fail(document, outcome);
    this.isAnotherDue = false;
    this.tellEnd();
  }

  private async fail(document: DocumentDetail, problem: WritingProblem) {
    if (problem === 'denied') sendSwitch(document._id, false);
    if (this.isOver) return;
    if (problem === 'denied') dispatch(setDocumentEnableGoogleSync(false));
    if (problem === 'failed' || this.session.isLeaving || !isInFront(this.session, document)) {
      this.failures += 1;
      this.request(Math.min(REQUEST_DELAY * 2 ** this.failures, LONGEST_RETRY));
      return;
    }
    // Until there is an answer, and after a "no", nothing more is written.
    this.isGivenUp = true;
    this.isOwed = false;
    if (problem === 'denied') tellMissingRight();
    else if (problem === 'newer') await offerNewerVersion(this.session, document);
    else if (problem === 'missing') {
      NavigationService.goBack();
      offerNewUpload({ ...document, service: 'google' });
    } else if ((await askForAccess(document, problem)) === 'given') {
      this.isGivenUp = false;
      this.request();
    }
  }
}
