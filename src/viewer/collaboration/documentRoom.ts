import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { dispatch } from '@/services/storeAccess';
import { addSocketsOn, removeSockets } from '@/state/websocket/websocketSlice';
import type { PageChange } from '@/xfdf/pageSteps';
import { changeOutbox } from '../outbox/changeOutbox';
import { signedInUser } from '../ViewerSession';

interface JoinResponse {
  /** How many page changes the document has seen. */
  pageRevision?: number;
  /** All since the number that was named. */
  pageChanges?: PageChange[];
}

/** The room's events wait for its answer, which may get lost. */
const JOIN_TIMEOUT_MS = 10_000;

/**
 * In the document's room one hears what the others do. Who names the number of its pages also hears what happened to
 * them since. Ends without an answer when there is no connection, and for a file of the device, which nobody shares.
 */
export const joinRoom = (documentId: string, pageRevision?: number, timeoutMs = JOIN_TIMEOUT_MS) =>
  new Promise<JoinResponse>((resolve) => {
    if (!documentId || !socket.connected()) return resolve({});
    const end = (welcome?: JoinResponse | null) => {
      clearTimeout(timer);
      stopWatching();
      resolve(welcome ?? {});
    };
    const goOnOutside = () => {
      eventBuffer.recordGap();
      end();
    };
    const timer = setTimeout(goOnOutside, timeoutMs);
    const stopWatching = socket.onConnect(() => end());
    const { _id = '', name, avatarRemoteId } = signedInUser();
    const user = { _id, name, avatarRemoteId };
    socket.emit<JoinResponse>(SocketEvent.CONNECTION, { roomId: documentId, user, pageRevision }, end);
  });

/** What is heard of one open document. */
export const roomEvents = (documentId: string) => ({
  mark: SocketEvent.ANNOTATION_CHANGED,
  pages: SocketEvent.MANIPULATION_CHANGE,
  storing: SocketEvent.STATUS_SYNC_FILE_TO_S3,
  content: `${SocketEvent.UPDATE_TEXT_CONTENT}-${documentId}`,
  merge: `${SocketEvent.MERGED_DOCUMENT}-${documentId}`,
});

interface BufferedEvent {
  key: string;
  payload: unknown;
  /** When it came. */
  at: number;
}

const owner = 'opening';

/** Keeps the room's events while a document opens: other users go on working meanwhile. */
class EventBuffer {
  private events: BufferedEvent[] = [];
  /** Each ends something that `start` has begun. */
  private stops: (() => void)[] = [];
  /**
   * True if events were missed, because the document opens without a connection or before the room was joined. A change by
   * this user that was still being sent counts too, since the server doesn't send it back.
   */
  private hasGaps = false;

  readonly recordGap = () => {
    this.hasGaps = true;
  };

  start(documentId: string) {
    this.flush();
    this.hasGaps = changeOutbox.hasPending(documentId);
    const keys = Object.values(roomEvents(documentId));
    const bufferEvent = (key: string) => (payload: unknown) => this.events.push({ key, payload, at: Date.now() });
    dispatch(addSocketsOn(keys.map((key) => ({ key, owner, callBack: bufferEvent(key) }))));
    this.stops = [
      () => dispatch(removeSockets(keys.map((key) => ({ key, owner })))),
      changeOutbox.onDeliver(this.recordGap),
      socket.onConnect(() => {
        this.recordGap();
        // The event that ends this one may have been missed.
        this.events = this.events.filter(({ key }) => key !== SocketEvent.STATUS_SYNC_FILE_TO_S3);
      }),
    ];
  }

  /** Stops buffering. Returns the events, and whether they are complete. */
  flush() {
    const flushed = { events: this.events, areComplete: !this.hasGaps };
    for (const stop of this.stops.splice(0)) stop();
    this.events = [];
    this.hasGaps = false;
    return flushed;
  }
}

export const eventBuffer = new EventBuffer();
