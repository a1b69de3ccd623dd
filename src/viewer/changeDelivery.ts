import { randomId } from '@/platform/randomId';
import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import type { DocumentAnnotationType } from '@/xfdf/xfdfVocabulary';
import { signedInUser } from './ViewerSession';

/** One change as everybody gets it. Changes of form fields say less. */
interface AnnotationChange {
  /** By which the service knows a change that comes twice. */
  changeId?: string;
  roomId?: string;
  annotationId: string;
  xfdf: XfdfCommand;
  userId?: string;
  email?: string;
  annotationAction?: string;
  annotationType?: DocumentAnnotationType;
  imageRemoteId?: string;
  comment?: object;
}

/** Changes that the service hasn't confirmed, oldest first, and whether they were sent at all. */
const open = new Map<AnnotationChange, boolean>();
let isWatching = false;

function transmit(change: AnnotationChange) {
  open.set(change, true);
  socket.emit(SocketEvent.ANNOTATION_CHANGED, change, () => open.delete(change));
}

/**
 * What was on its way when the connection broke may or may not have arrived: sent again, it changes nothing. A service that
 * never confirms anything would get everything again.
 */
function sendAgain() {
  for (const [change, wasSent] of [...open]) {
    const isOwn = change.userId === (signedInUser()._id ?? '');
    if (isOwn && (!wasSent || socket.isConfirming)) transmit(change);
    else open.delete(change);
  }
}

const followers = new Set<() => void>();

/** Runs with every change that is made here; returns what ends that. */
export function followChanges(follower: () => void) {
  followers.add(follower);
  return () => {
    followers.delete(follower);
  };
}

/** Sends a change of the annotations; one made without a connection goes out with the next. */
export function deliverChange(given: AnnotationChange) {
  const change = { ...given, changeId: randomId() };
  if (!isWatching) socket.onConnect(sendAgain);
  isWatching = true;
  open.set(change, false);
  if (socket.connected()) transmit(change);
  for (const follow of followers) follow();
}

export const isOnItsWay = (annotationId: string) =>
  [...open.keys()].some((change) => change.annotationId === annotationId);

/** Ends when everything has arrived, or when it takes too long to wait for. */
export async function whenDelivered() {
  for (let waited = 0; open.size > 0 && socket.isConfirming && waited < 5000; waited += 100) {
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
}
