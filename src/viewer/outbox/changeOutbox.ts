import { onAppStateChange } from '@/platform/appState';
import { Listeners } from '@/platform/listeners';
import { randomId } from '@/platform/randomId';
import { Crashlog } from '@/services/crashlog';
import { isSuccessResponse } from '@/services/requests/rejection';
import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { AppStateStatus } from '@/ui/useAppStateChange';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import type { AtPageRevision, MapPageIndex } from '@/xfdf/pageSteps';
import { withNewPageNumber } from '@/xfdf/withNewPageNumber';
import type { DocumentAnnotationType } from '@/xfdf/xfdfVocabulary';
import { signedInUser } from '../ViewerSession';

/** One change as everybody gets it. Changes of form fields say less. */
export interface AnnotationChange extends AtPageRevision {
  /** By which the service knows a change that comes twice, and the app one of its own. */
  changeId?: string;
  roomId?: string;
  userId?: string;
  annotationId: string;
  xfdf: XfdfCommand;
  email?: string;
  annotationAction?: string;
  annotationType?: DocumentAnnotationType;
  imageRemoteId?: string;
  comment?: object;
  /** It was rejected because nobody knows where its page is now. */
  isPageLost?: boolean;
}

interface PendingChange {
  change: AnnotationChange;
  isAccepted: Promise<boolean>;
  settle(isTaken: boolean): void;
}

function readUnsentChanges(): AnnotationChange[] {
  try {
    return JSON.parse(LocalStorageService.getString(StorageKey.unsentChanges) || '[]');
  } catch (error) {
    Crashlog.reportError(error);
    return [];
  }
}

const createPendingChange = (change: AnnotationChange): PendingChange => {
  let settle = (_isTaken: boolean) => {};
  const isAccepted = new Promise<boolean>((resolve) => {
    settle = resolve;
  });
  return { change, isAccepted, settle };
};

const WRITE_DELAY_MS = 1000;

/**
 * What people draw and write, on its way to the service. A change is kept, on the device as well, until the service has
 * said how it went, and only its maker's session sends it. A service that never says so has it as soon as it is sent.
 */
class ChangeOutbox {
  /** Of everybody who uses this device, oldest first. */
  private changes: PendingChange[] = [];
  /** All that were ever among them: what else the device keeps is another tab's. */
  private readonly knownIds = new Set<string>();
  private timer?: ReturnType<typeof setTimeout>;
  private heldDocumentId?: string;
  private readonly sentIds = new Set<string>();
  private readonly deliveryListeners = new Listeners<[AnnotationChange]>();
  private readonly rejectionListeners = new Listeners<[AnnotationChange]>();

  /** Takes up what earlier runs have left; from then on each connection gets what no other has confirmed. */
  readonly start = () => {
    this.changes.unshift(...readUnsentChanges().map(this.admit));
    const stops = [
      socket.onConnect(() => {
        for (const open of this.own()) if (open.change.roomId !== this.heldDocumentId) this.transmit(open);
      }),
      // The connection may be gone without anybody knowing yet, and the app may never come back.
      onAppStateChange((state) => {
        if (state !== AppStateStatus.active) this.write();
      }),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  };

  /** Ends when the service has it (true) or refuses it. Without a connection that may take until the next run. */
  deliver(change: AnnotationChange): Promise<boolean> {
    const open = this.admit({ changeId: randomId(), ...change });
    this.changes.push(open);
    if (socket.connected()) this.transmit(open);
    this.remember();
    this.deliveryListeners.emit(open.change);
    return open.isAccepted;
  }

  /**
   * For an open document whose pages nobody counts: after a lost connection, what was done in it waits until the pages are
   * up to date. Returns what ends that.
   */
  holdUntilSynced(documentId: string) {
    this.heldDocumentId = documentId;
    return () => {
      this.heldDocumentId = undefined;
    };
  }

  /** Unsent changes follow their pages; those on a page that is gone are rejected. */
  moveHeld(documentId: string, mapPageIndex: MapPageIndex) {
    if (documentId !== this.heldDocumentId) return;
    for (const open of this.own(documentId)) {
      if (this.isOwn(open.change.changeId)) continue;
      const xfdf = withNewPageNumber(open.change.xfdf, mapPageIndex);
      if (xfdf === undefined) this.rejectWithoutPage(open);
      else open.change = { ...open.change, xfdf };
    }
  }

  /** From a document whose pages are outdated: a guess could put an annotation on a wrong page for everybody. */
  deliverWithoutPages(changes: AnnotationChange[]) {
    for (const change of changes) {
      if (withNewPageNumber(change.xfdf, () => undefined)) void this.deliver(change);
      else this.rejectWithoutPage(this.admit(change));
    }
  }

  sendHeld(documentId: string) {
    if (documentId !== this.heldDocumentId || !socket.connected()) return;
    for (const open of this.own(documentId)) this.transmit(open);
  }

  /** Ends when the service has said of everything that the user did, or did in one document, how it went. */
  async settled(documentId?: string) {
    for (let own = this.own(documentId); own.length > 0; own = this.own(documentId)) {
      await Promise.all(own.map(({ isAccepted }) => isAccepted));
    }
  }

  isPending = (annotationId: string) => this.own().some(({ change }) => change.annotationId === annotationId);

  hasPending = (documentId: string) => this.own(documentId).length > 0;

  /** Oldest first. */
  pendingChanges = (documentId: string) => this.own(documentId).map(({ change }) => change);

  /** Sent from here in this run, also on a connection that is gone. */
  isOwn = (changeId = '') => this.sentIds.has(changeId);

  /** Runs with every change that is made here; returns what ends that. */
  readonly onDeliver = this.deliveryListeners.add;

  /** Runs with every change that the service refuses; returns what ends that. */
  readonly onRejected = this.rejectionListeners.add;

  private readonly admit = (change: AnnotationChange) => {
    this.knownIds.add(change.changeId ?? '');
    return createPendingChange(change);
  };

  private own(documentId?: string) {
    const userId = signedInUser()._id ?? '';
    return this.changes.filter(
      ({ change }) => change.userId === userId && (!documentId || change.roomId === documentId),
    );
  }

  private rejectWithoutPage(open: PendingChange) {
    open.change = { ...open.change, isPageLost: true };
    this.end(open, false);
  }

  private transmit(open: PendingChange) {
    const { change } = open;
    this.sentIds.add(change.changeId ?? '');
    socket.emit(SocketEvent.ANNOTATION_CHANGED, change, (answer) =>
      this.end(open, !answer || isSuccessResponse(answer)),
    );
  }

  private end(open: PendingChange, isAccepted: boolean) {
    this.changes = this.changes.filter((other) => other !== open);
    this.remember();
    open.settle(isAccepted);
    if (!isAccepted) this.rejectionListeners.emit(open.change);
  }

  /** Keeps on the device what would be lost with this run. Most changes are confirmed before that is worth the while. */
  private remember() {
    clearTimeout(this.timer);
    if (socket.connected()) this.timer = setTimeout(this.write, WRITE_DELAY_MS);
    else this.write();
  }

  private readonly write = () => {
    const kept = readUnsentChanges();
    const ofOtherTabs = kept.filter(({ changeId = '' }) => !this.knownIds.has(changeId));
    const text = JSON.stringify([...ofOtherTabs, ...this.changes.map(({ change }) => change)]);
    // Where there is no room for it, what is open still goes out with the next connection.
    if (text !== JSON.stringify(kept)) LocalStorageService.save(StorageKey.unsentChanges, text);
  };
}

export const changeOutbox = new ChangeOutbox();
