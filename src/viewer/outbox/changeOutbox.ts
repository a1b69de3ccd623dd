import { onAppStateChange } from '@/platform/appState';
import { Listeners } from '@/platform/basics/listeners';
import { randomId } from '@/platform/basics/randomId';
import { Crashlog } from '@/services/errors/crashlog';
import { isCurrentUser, UserChangedError } from '@/services/requests/currentUser';
import { isSuccessResponse } from '@/services/requests/rejection';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { AppStateStatus } from '@/ui/useAppStateChange';
import type { AnnotationItem, XfdfCommand } from '@/xfdf/annotationDetail';
import type { AtPageRevision, MapPageIndex } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import { withNewPageNumber } from '@/xfdf/withNewPageNumber';
import type { DocumentAnnotationType } from '@/xfdf/xfdfVocabulary';
import { signedInUser } from '../session/signedInUser';

/** A change as it is sent to all clients. Changes of form fields lack most properties. */
export interface AnnotationChange extends AtPageRevision {
  /** Lets the server detect duplicates, and the client recognise its own changes. */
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
  /** True if it was rejected because its page can't be determined any more. */
  isPageLost?: boolean;
}

export function toOutgoingChange({ annotationId, xfdf }: AnnotationItem, roomId?: string): AnnotationChange {
  const { _id: userId = '', email } = signedInUser();
  return { roomId, userId, email, annotationId, annotationAction: PDFCore.getActionFromXfdf(xfdf), xfdf };
}

interface PendingChange {
  change: AnnotationChange;
  /** True if Undo has made it. */
  isUndo?: boolean;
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

/** Confirmed changes stay on the device this long. If one is sent again after a crash, the server ignores it. */
const REMOVAL_DELAY_MS = 1000;

/**
 * Sends local changes to the server. Each is kept, also on the device, until the server accepts or rejects it, and is
 * sent only while its user is signed in. For servers without acknowledgements, a sent change counts as accepted.
 */
class ChangeOutbox {
  /** Unconfirmed changes of all users of this device, oldest first. */
  private changes: PendingChange[] = [];
  /** IDs of all changes this tab has handled. Other changes stored on the device belong to other tabs. */
  private readonly knownIds = new Set<string>();
  /** Additions of images that are still being uploaded. */
  private readonly unfinished = new Set<AnnotationChange>();
  private timer?: ReturnType<typeof setTimeout>;
  private held?: { documentId: string; isForbidden?: boolean };
  private readonly sentIds = new Set<string>();
  private readonly deliveryListeners = new Listeners<[AnnotationChange]>();
  private readonly rejectionListeners = new Listeners<[AnnotationChange]>();

  /** Loads changes left by earlier app sessions. On every connection, all unconfirmed changes are sent again. */
  readonly start = () => {
    this.changes.unshift(...readUnsentChanges().map(this.admit));
    const stops = [
      socket.onConnect(async () => {
        const waiting = this.own().filter(({ change }) => change.roomId !== this.held?.documentId);
        // Only then do we know whether sent changes must be repeated.
        if (waiting.some(({ change }) => this.isOwn(change.changeId))) await socket.acknowledges();
        const present = new Set(this.own());
        for (const open of waiting) if (present.has(open)) this.transmit(open);
      }),
      // The connection may be dead without having been noticed, and the system may kill the app in the background.
      onAppStateChange((state) => {
        if (state !== AppStateStatus.active) this.write();
      }),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  };

  /**
   * Resolves to true once the server accepts the change, to false if it rejects it. Offline, that can take until the
   * next app start.
   */
  deliver(change: AnnotationChange, isUndo = false): Promise<boolean> {
    const open = this.admit({ changeId: randomId(), ...change });
    open.isUndo = isUndo;
    this.changes.push(open);
    if (socket.connected()) this.transmit(open);
    this.remember(true);
    this.deliveryListeners.emit(open.change);
    return open.isAccepted;
  }

  /**
   * Keeps a change on the device while its image is uploaded. If the app ends or the user leaves meanwhile, the change is
   * sent as it is once they return.
   */
  async keepDuringUpload(change: AnnotationChange, upload: () => Promise<void>) {
    if (!change.userId) return upload();
    const { change: kept } = this.admit({ changeId: randomId(), ...change });
    this.unfinished.add(kept);
    this.remember(true);
    await upload().catch((error) => {
      if (!(error instanceof UserChangedError)) throw error;
    });
    this.unfinished.delete(kept);
    if (!isCurrentUser(change.userId)) this.changes.push(createPendingChange(kept));
    this.remember();
  }

  /**
   * For an open document on a server that doesn't count page changes: after a reconnect, its changes are held until the
   * pages are up to date. Returns a function that ends this.
   */
  holdUntilSynced(documentId: string) {
    const held = { documentId };
    this.held = held;
    return () => {
      // The document may have been reopened by now.
      if (this.held === held) this.held = undefined;
    };
  }

  /**
   * Called if the user may no longer change the open document. Its server would reject their changes without a response,
   * so the outbox does that.
   */
  rejectHeld(documentId: string) {
    if (documentId !== this.held?.documentId) return;
    this.held.isForbidden = true;
    for (const open of this.own(documentId)) this.end(open, false);
  }

  /**
   * Discards the last change of an annotation, which was undone, if it was never sent. Returns false if the server may
   * have it. A change made by Undo stays: the next Undo reverses the one before.
   */
  withdraw(annotationId: string): boolean {
    const open = this.own().findLast(({ change }) => change.annotationId === annotationId);
    if (!open || open.isUndo || this.isOwn(open.change.changeId)) return false;
    this.end(open, true);
    return true;
  }

  /** Updates the page numbers of unsent changes. Changes on deleted pages are rejected. */
  moveHeld(documentId: string, mapPageIndex: MapPageIndex) {
    if (documentId !== this.held?.documentId) return;
    for (const open of this.own(documentId)) {
      if (this.isOwn(open.change.changeId)) continue;
      const xfdf = withNewPageNumber(open.change.xfdf, mapPageIndex);
      if (xfdf === undefined) this.rejectWithoutPage(open);
      else open.change = { ...open.change, xfdf };
    }
  }

  /**
   * Sends changes of a document whose pages are outdated. Those that refer to a page are rejected, because they could
   * end up on the wrong one.
   */
  deliverWithoutPages(changes: AnnotationChange[]) {
    for (const change of changes) {
      if (withNewPageNumber(change.xfdf, () => undefined)) void this.deliver(change);
      else this.rejectWithoutPage(this.admit(change));
    }
  }

  sendHeld(documentId: string) {
    if (documentId !== this.held?.documentId || !socket.connected()) return;
    for (const open of this.own(documentId)) this.transmit(open);
  }

  /** Resolves once the server has confirmed or rejected all changes of the user, or those in one document. */
  async settled(documentId?: string) {
    for (let own = this.own(documentId); own.length > 0; own = this.own(documentId)) {
      await Promise.all(own.map(({ isAccepted }) => isAccepted));
    }
  }

  isPending = (annotationId: string) => this.own().some(({ change }) => change.annotationId === annotationId);

  hasPending = (documentId: string) => this.own(documentId).length > 0;

  /** Oldest first. */
  pendingChanges = (documentId: string) => this.own(documentId).map(({ change }) => change);

  /** True if the change was sent in this app session, even on an earlier connection. */
  isOwn = (changeId = '') => this.sentIds.has(changeId);

  /** Called with every local change. Returns the unsubscribe function. */
  readonly onDeliver = this.deliveryListeners.add;

  /** Called with every change that the server rejects. Returns the unsubscribe function. */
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
    if (this.held?.isForbidden && change.roomId === this.held.documentId) return this.end(open, false);
    // Sent before we knew that this server doesn't acknowledge. It would replace newer changes with a repeated one.
    if (socket.sendsAcknowledgements === false && this.isOwn(change.changeId)) return this.end(open, true);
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

  /** Stores unconfirmed changes on the device: new ones right after the current task, which may add hundreds. */
  private remember(isNew = false) {
    if (isNew || !socket.connected()) {
      clearTimeout(this.timer);
      this.timer = setTimeout(this.write);
    } else this.timer ??= setTimeout(this.write, REMOVAL_DELAY_MS);
  }

  private readonly write = () => {
    clearTimeout(this.timer);
    this.timer = undefined;
    const kept = readUnsentChanges();
    const ofOtherTabs = kept.filter(({ changeId = '' }) => !this.knownIds.has(changeId));
    const text = JSON.stringify([...ofOtherTabs, ...this.changes.map(({ change }) => change), ...this.unfinished]);
    // If the device is full, saving fails, but the changes are still sent on the next connection.
    if (text !== JSON.stringify(kept)) LocalStorageService.save(StorageKey.unsentChanges, text);
  };
}

export const changeOutbox = new ChangeOutbox();
