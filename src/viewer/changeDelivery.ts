import { randomId } from '@/platform/randomId';
import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import type { DocumentAnnotationType } from '@/xfdf/xfdfVocabulary';
import { signedInUser } from './ViewerSession';

interface Change {
  /** By which the service knows a change that comes twice. */
  changeId?: string;
  roomId?: string;
  userId?: string;
}

/** One change as everybody gets it. Changes of form fields say less. */
interface AnnotationChange extends Change {
  annotationId: string;
  xfdf: XfdfCommand;
  email?: string;
  annotationAction?: string;
  annotationType?: DocumentAnnotationType;
  imageRemoteId?: string;
  comment?: object;
}

/** Changes that the service hasn't confirmed, oldest first, with their event and whether they were sent at all. */
const open = new Map<Change, { event: string; wasSent: boolean }>();
let isWatching = false;

function transmit(event: string, change: Change) {
  open.set(change, { event, wasSent: true });
  socket.emit(event, change, () => open.delete(change));
}

/**
 * What was on its way when the connection broke may or may not have arrived: sent again, it changes nothing. A service that
 * never confirms anything would get everything again.
 */
function sendAgain() {
  for (const [change, { event, wasSent }] of [...open]) {
    const isOwn = change.userId === (signedInUser()._id ?? '');
    if (isOwn && (!wasSent || socket.isConfirming)) transmit(event, change);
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

/** Sends a change; one made without a connection goes out with the next. */
export function deliver(event: string, given: Change) {
  const change = { ...given, changeId: randomId() };
  if (!isWatching) socket.onConnect(sendAgain);
  isWatching = true;
  open.set(change, { event, wasSent: false });
  if (socket.connected()) transmit(event, change);
  for (const follow of followers) follow();
}

export const deliverChange = (change: AnnotationChange) => deliver(SocketEvent.ANNOTATION_CHANGED, change);

export const isOnItsWay = (annotationId: string) =>
  [...open.keys()].some((change) => 'annotationId' in change && change.annotationId === annotationId);

/** Ends when everything has arrived, or when it takes too long to wait for. */
export async function whenDelivered() {
  for (let waited = 0; open.size > 0 && socket.isConfirming && waited < 5000; waited += 100) {
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
}
