import { GoogleService } from '@/cloud/googleService';
import { offerNewUpload } from '@/cloud/offerNewUpload';
import { randomId } from '@/platform/randomId';
import { AlertService } from '@/services/dialogs/alertService';
import type { ExtractedError } from '@/services/extractError';
import { formatToMb } from '@/services/fileNames';
import { socket } from '@/services/socketClient';
import { AUTO_SYNC_CHANGE_TYPE, SocketEvent, TypeAutoSync } from '@/services/socketEvent';
import { dispatch, getState } from '@/services/storeAccess';
import { TrackingEvent } from '@/services/trackingEvent';
import { TRACKING_EVENT } from '@/services/trackingVocabulary';
import { setDocumentEnableGoogleSync } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { NavigationService } from '@/state/navigation/navigationService';
import { ImageAssets } from '@/ui/images/imageAssets';
import { changeDelivery } from '../changeDelivery';
import { openedDocument, type ViewerSession } from '../ViewerSession';
import { canAutoSync } from './cloudRules';
import { saveFile } from './savedFile';

/** A burst of changes asks once, when it is over. */
const REQUEST_DELAY = 3000;
const IMPORT_CHECK = 500;

interface DataSync {
  annotations?: unknown[];
}

interface SyncNews {
  type?: string;
  allowSync?: boolean;
  dataSync?: DataSync;
  enableGoogleSync?: boolean;
}

function sendSwitch(documentId: string | undefined, enableGoogleSync: boolean) {
  socket.emit(SocketEvent.TOGGLE_AUTO_SYNC, { documentId, enableGoogleSync });
}

/** Turns the switch for everybody who has the document open. */
export function toggleAutoSync({ _id, enableGoogleSync }: DocumentDetail) {
  sendSwitch(_id, !enableGoogleSync);
  dispatch(setDocumentEnableGoogleSync(!enableGoogleSync));
  if (enableGoogleSync) TrackingEvent.logEvent(TRACKING_EVENT.TOGGLE_OFF_AUTO_SYNC, { documentId: _id });
}

/**
 * Keeps the file in Google Drive like the open document. The service knows what the file lacks and whose turn it is, so it
 * is asked before anything is written.
 */
export class AutoSync {
  private requestTimer?: ReturnType<typeof setTimeout>;
  private isRunning = false;
  private hasAsked = false;
  /** The file may lack what was drawn: an answer, or the file itself, was lost on its way. */
  private isOwed = false;
  private isAnotherDue = false;
  private hasAskedForSwitch = false;
  private lastChangeAt = 0;
  private isOver = false;

  constructor(private readonly session: ViewerSession) {}

  /** Writing to the drive: who leaves now may lose changes there. */
  get isSyncing() {
    return this.isRunning;
  }

  /** Follows the document's changes until the returned function is called. */
  readonly start = () => {
    this.isOver = false;
    this.session.listen([{ key: SocketEvent.GOOGLE_AUTO_SYNC_STATUS, callBack: (news?: SyncNews) => this.hear(news) }]);
    const stopFollowing = changeDelivery.follow(() => this.request());
    const stopWatching = socket.onConnect(() => {
      if (this.isOwed && !this.isRunning) this.request();
    });
    const importCheck = setInterval(() => {
      if (!this.session.hasFirstImport) return;
      clearInterval(importCheck);
      // What others have drawn meanwhile may be missing in the file.
      if (openedDocument().newAnnotations?.length) this.request();
    }, IMPORT_CHECK);
    return () => {
      this.isOver = true;
      stopFollowing();
      stopWatching();
      clearInterval(importCheck);
      clearTimeout(this.requestTimer);
    };
  };

  private request() {
    clearTimeout(this.requestTimer);
    const document = openedDocument();
    if (this.isOver || !document._id || !document.enableGoogleSync || !canAutoSync(document)) return;
    this.lastChangeAt = Date.now();
    this.requestTimer = setTimeout(() => {
      this.hasAsked = true;
      this.isOwed = true;
      socket.emit(SocketEvent.REQUEST_AUTO_SYNC, {
        action: `${AUTO_SYNC_CHANGE_TYPE.ANNOTATION_CHANGE}:${randomId()}`,
        documentId: document._id,
        remoteId: document.remoteId,
      });
    }, REQUEST_DELAY);
  }

  private hear({ type, allowSync, dataSync, enableGoogleSync }: SyncNews = {}) {
    if (type === TypeAutoSync.UPDATE_ENABLE_GOOGLE_SYNC) {
      dispatch(setDocumentEnableGoogleSync(Boolean(enableGoogleSync)));
    }
    // An answer to the document that was open before is none of this one's.
    if (type !== TypeAutoSync.CHECK_SYNC_PERMISSION || !this.hasAsked) return;
    this.hasAsked = false;
    this.isOwed = Boolean(allowSync && dataSync?.annotations?.length);
    if (allowSync) this.receivePermission(dataSync);
    else this.askForSwitch();
  }

  private askForSwitch() {
    const { _id, enableGoogleSync } = openedDocument();
    if (!enableGoogleSync || this.hasAskedForSwitch) return;
    this.hasAskedForSwitch = true;
    sendSwitch(_id, true);
  }

  private receivePermission(dataSync: DataSync = {}) {
    if (!dataSync.annotations?.length) return;
    if (this.isRunning) this.isAnotherDue = true;
    else void this.write(openedDocument(), dataSync);
  }

  /** Everything about the document is taken now: by the end another one may be open. */
  private async write(document: DocumentDetail, dataSync: DataSync) {
    const { _id: documentId, remoteId = '' } = document;
    const { viewer } = this.session;
    this.isRunning = true;
    viewer.current?.setSyncDocumentStatus('progressing');
    const end = (status: 'success' | 'none') => {
      this.isRunning = false;
      if (!this.isOver) viewer.current?.setSyncDocumentStatus(status);
      if (this.isAnotherDue) this.request();
      this.isAnotherDue = false;
    };

    const file = await saveFile(this.session, document);
    if (!file) return end('none');
    const { googleAccessToken } = getState().authentication;
    await GoogleService.syncDocumentWithDrive(
      { file, fileId: remoteId ?? '', googleAccessToken },
      () => {
        this.isOwed = false;
        end('success');
        socket.emit(SocketEvent.RESPONSE_AUTO_SYNC, {
          dataSync,
          documentId,
          message: '',
          reason: '',
          remoteId,
          status: 'success',
        });
        this.hasAskedForSwitch = false;
        TrackingEvent.logEvent(TRACKING_EVENT.SYNC_TO_DRIVE, {
          documentId,
          sizeMB: String(formatToMb(document.size ?? 0)),
          timeToSyncCompleteMS: String(Date.now() - this.lastChangeAt),
        });
      },
      (error) => {
        this.fail(document, error);
        end('none');
      },
    );
  }

  private fail(document: DocumentDetail, { code }: ExtractedError) {
    if (code === '404' || code === '403') this.isOwed = false;
    if (code === '404') {
      if (!this.isOver) NavigationService.goBack();
      offerNewUpload({ _id: document._id, isPersonal: document.isPersonal, service: 'google' });
    }
    if (code === '403') {
      sendSwitch(document._id, false);
      if (this.isOver) return;
      dispatch(setDocumentEnableGoogleSync(false));
      AlertService.show({
        image: ImageAssets.TOAST_WARNING,
        title: 'Permission required',
        content:
          'You need editing permission to sync this file. Please contact the owner to request access. All document updates will be saved to Tavix.',
        labelButtonNo: 'Ok',
      });
    }
  }
}
