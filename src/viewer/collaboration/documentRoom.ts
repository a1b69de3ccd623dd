import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { dispatch } from '@/services/storeAccess';
import { addSocketsOn, removeSockets } from '@/state/websocket/websocketSlice';
import type { PageChange } from '@/xfdf/pageSteps';
import { changeOutbox } from '../outbox/changeOutbox';
import { signedInUser } from '../session/signedInUser';

interface JoinResponse {
  /** Number of page changes since the document was created. */
  pageRevision?: number;
  /** All changes since the revision sent in the request. */
  pageChanges?: PageChange[];
}

/** Events of the room aren't handled until the server responds, and the response may get lost. */
const JOIN_TIMEOUT_MS = 10_000;

/**
 * Joins the document's room, which receives the changes of other users. With a `pageRevision`, the response contains
 * the page changes since then. Resolves to an empty response when offline, and for files on the device, which have no
 * ID.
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

/** Socket events of an open document. */
export const roomEvents = (documentId: string) => ({
  annotation: SocketEvent.ANNOTATION_CHANGED,
  pages: SocketEvent.MANIPULATION_CHANGE,
  storing: SocketEvent.STATUS_SYNC_FILE_TO_S3,
  content: `${SocketEvent.UPDATE_TEXT_CONTENT}-${documentId}`,
  merge: `${SocketEvent.MERGED_DOCUMENT}-${documentId}`,
});

/** Socket events that can change the user's access to a document. */
export const accessEvents = (documentId: string) => ({
  role: `${SocketEvent.UPDATE_PERMISSION}-${documentId}`,
  removal: `${SocketEvent.REMOVE_FROM_SHARE_LIST}-${documentId}`,
  orgRemoval: SocketEvent.REMOVE_ORG_MEMBER,
  teamRole: SocketEvent.CHANGE_TEAM_ROLE,
  teamRemoval: SocketEvent.REMOVE_TEAMMEMBER,
  documentDeletion: `${SocketEvent.REMOVE_DOCUMENT}-${documentId}`,
  teamDeletion: SocketEvent.DELETE_TEAM,
  shareSetting: SocketEvent.CHANGE_SHARE_SETTING,
});

interface BufferedEvent {
  key: string;
  payload: unknown;
  /** Time of arrival. */
  at: number;
}

const owner = 'opening';

/** Keeps the room's events while a document opens: other users go on working meanwhile. */
class EventBuffer {
  private events: BufferedEvent[] = [];
  /** Cleanup functions for the subscriptions made in `start`. */
  private stops: (() => void)[] = [];
  /**
   * True if events were missed, because the document opens without a connection or before the room was joined. A change
   * by this user that was still being sent counts too, since the server doesn't send it back. So does a change of
   * access, which the viewer wasn't there to receive.
   */
  private hasGaps = false;

  readonly recordGap = () => {
    this.hasGaps = true;
  };

  start(documentId: string) {
    this.flush();
    this.hasGaps = changeOutbox.hasPending(documentId);
    const keys = Object.values(roomEvents(documentId));
    const bufferEvent = (key: string) => (payload: unknown) =>
      this.events.push({ key, payload, at: performance.now() });
    const listeners = [
      ...keys.map((key) => ({ key, owner, callBack: bufferEvent(key) })),
      ...Object.values(accessEvents(documentId)).map((key) => ({ key, owner, callBack: this.recordGap })),
    ];
    dispatch(addSocketsOn(listeners));
    this.stops = [
      () => dispatch(removeSockets(listeners)),
      changeOutbox.onDeliver(this.recordGap),
      socket.onConnect(() => {
        this.recordGap();
        // The event that reports the end of the saving may have been missed.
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
