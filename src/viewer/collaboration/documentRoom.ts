import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { dispatch } from '@/services/storeAccess';
import { addSocketsOn, removeSockets } from '@/state/websocket/websocketSlice';
import type { PageChange } from '@/xfdf/pageSteps';
import { signedInUser } from '../ViewerSession';
import { changeOutbox } from './changeOutbox';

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
      hasGaps = true;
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
let bufferedEvents: BufferedEvent[] = [];
let bufferedKeys: string[] = [];
/**
 * The opening goes on without a connection, and before the room is entered. What others did meanwhile has to be asked for,
 * and so has what was still on its way from here: nobody is told of their own changes.
 */
let hasGaps = false;
let stopBuffering = () => {};

/** From the moment at which the document is asked for until it shows, others go on: what they do is kept for it. */
export function bufferEvents(documentId: string) {
  flushEvents();
  hasGaps = changeOutbox.hasPending(documentId);
  bufferedKeys = Object.values(roomEvents(documentId));
  dispatch(
    addSocketsOn(
      bufferedKeys.map((key) => ({
        key,
        owner,
        callBack: (payload: unknown) => bufferedEvents.push({ key, payload, at: Date.now() }),
      })),
    ),
  );
  const stops = [
    changeOutbox.onDeliver(() => {
      hasGaps = true;
    }),
    socket.onConnect(() => {
      hasGaps = true;
      // Its end may have been told meanwhile.
      bufferedEvents = bufferedEvents.filter(({ key }) => key !== SocketEvent.STATUS_SYNC_FILE_TO_S3);
    }),
  ];
  stopBuffering = () => {
    for (const stop of stops) stop();
  };
}

/** Hands out what was held, and whether that is all. */
export function flushEvents() {
  const released = { bufferedEvents, areComplete: !hasGaps };
  dispatch(removeSockets(bufferedKeys.map((key) => ({ key, owner }))));
  stopBuffering();
  bufferedEvents = [];
  hasGaps = false;
  return released;
}
