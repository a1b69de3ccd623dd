import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { dispatch } from '@/services/storeAccess';
import { addSocketsOn, removeSockets } from '@/state/websocket/websocketSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { signedInUser } from './ViewerSession';

/**
 * In the document's room one hears what the others do. Ends once the service has let us in, which one that confirms
 * nothing will have done by the end of `longestWait`.
 */
export const joinRoom = (documentId: string, longestWait = 3000) =>
  new Promise<void>((resolve) => {
    const { _id = '', name, avatarRemoteId } = signedInUser();
    const user = { _id, name, avatarRemoteId };
    socket.emit(SocketEvent.CONNECTION, { roomId: documentId, user }, () => resolve());
    setTimeout(resolve, socket.connected() ? longestWait : 0);
  });

interface IncomingChange extends AnnotationItem {
  documentId?: string;
}

/** The opening goes on without a connection; what others did meanwhile has to be asked for. */
let wasInterrupted = false;
let stopWatching = () => {};

const early = { owner: 'opening', key: SocketEvent.ANNOTATION_CHANGED };
const earlySteps = { owner: 'opening', key: SocketEvent.MANIPULATION_CHANGE };
let earlyChanges: IncomingChange[] = [];

/**
 * Between the fetching of the stored annotations and the moment at which the viewer has drawn them, others go on: their
 * changes are kept for it.
 */
export function keepEarlyChanges() {
  stopKeeping();
  const interrupt = () => {
    wasInterrupted = true;
  };
  dispatch(
    addSocketsOn([
      { ...early, callBack: (change: IncomingChange) => earlyChanges.push(change) },
      // Rare enough to be asked for.
      { ...earlySteps, callBack: interrupt },
    ]),
  );
  stopWatching = socket.onConnect(interrupt);
}

function stopKeeping() {
  dispatch(removeSockets([early, earlySteps]));
  stopWatching();
  earlyChanges = [];
  wasInterrupted = false;
}

export function takeEarlyChanges(documentId: string) {
  const changes: AnnotationItem[] = earlyChanges.filter((change) => change.documentId === documentId);
  const areComplete = !wasInterrupted;
  stopKeeping();
  return { changes, areComplete };
}
