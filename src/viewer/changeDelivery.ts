import { randomId } from '@/platform/randomId';
import { Crashlog } from '@/services/crashlog';
import { ToastService } from '@/services/dialogs/toastService';
import { isDone } from '@/services/requests/refusal';
import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import type { DocumentAnnotationType } from '@/xfdf/xfdfVocabulary';
import type { ManipulationChangedPayload } from './pageSteps';
import { signedInUser } from './ViewerSession';

export interface Change {
  /** By which the service knows a change that comes twice. */
  changeId?: string;
  roomId?: string;
  userId?: string;
}

/** One change as everybody gets it. Changes of form fields say less. */
export interface AnnotationChange extends Change {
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
/** From earlier runs, and of people who are signed out: each waits for its maker to open the document again. */
let waiting: AnnotationChange[] | undefined;
/** As the device has them, so that nothing is written in vain. */
let written = '[]';
let isWatching = false;
let timer: ReturnType<typeof setTimeout> | undefined;

function waitingChanges(): AnnotationChange[] {
  if (waiting) return waiting;
  try {
    written = LocalStorageService.getString(StorageKey.unsentChanges) || written;
    waiting = JSON.parse(written) as AnnotationChange[];
  } catch {
    waiting = [];
  }
  return waiting;
}

/** Page steps go by numbers, which mean other pages by the time somebody is back. */
export const isLasting = (change: Change): change is AnnotationChange => 'annotationId' in change;

const isOwn = ({ userId }: Change) => userId === (signedInUser()._id ?? '');

/** A service that never confirms anything would get everything again. */
const isUnsure = (wasSent: boolean) => !wasSent || socket.isConfirming;

function write() {
  const unsure = [...open].flatMap(([change, { wasSent }]) => (isUnsure(wasSent) && isLasting(change) ? [change] : []));
  const text = JSON.stringify([...waitingChanges(), ...unsure]);
  if (text === written) return;
  written = text;
  try {
    LocalStorageService.save(StorageKey.unsentChanges, text);
  } catch (error) {
    // The device is full. What is open still goes out with the next connection.
    Crashlog.reportError(error);
  }
}

/** Keeps on the device what would be lost with this run. Most changes are confirmed before that is worth the while. */
function remember() {
  clearTimeout(timer);
  if (socket.connected()) timer = setTimeout(write, 1000);
  else write();
}

/** True: the user has been told already what is wrong. */
type HearRefusal = (change: Change) => boolean;

const refusalHearers = new Set<HearRefusal>();
let isRefusalUntold = false;

/** Runs with every change that the service refuses; returns what ends that. */
export function followRefusals(hearer: HearRefusal) {
  refusalHearers.add(hearer);
  return () => {
    refusalHearers.delete(hearer);
  };
}

/** What the service refuses of all that is on its way. Without a connection nobody can tell yet. */
export async function refusedOnTheWay(): Promise<Change[]> {
  const refused: Change[] = [];
  const stop = followRefusals((change) => {
    refused.push(change);
    return false;
  });
  if (socket.connected()) await whenDelivered();
  stop();
  return refused;
}

export const areTaken = async () => (await refusedOnTheWay()).length === 0;

async function tellRefusal(change: Change) {
  const isTold = [...refusalHearers].map((hear) => hear(change)).includes(true);
  // After an outage a whole row may be refused: one word is enough.
  if (isTold || isRefusalUntold) return;
  isRefusalUntold = true;
  await whenDelivered();
  isRefusalUntold = false;
  ToastService.error({ msg: 'Your last changes could not be saved.' });
}

function transmit(event: string, change: Change) {
  open.set(change, { event, wasSent: true });
  socket.emit(event, change, (answer) => {
    open.delete(change);
    remember();
    if (answer && !isDone(answer)) void tellRefusal(change);
  });
}

/** After an outage, until it is known what others did to the pages in it. */
let sentAgain: Change[] = [];

/** What was on its way when the connection broke may or may not have arrived: sent again, it changes nothing. */
function sendAgain() {
  sentAgain = [];
  for (const [change, { event, wasSent }] of [...open]) {
    if (isOwn(change) && isUnsure(wasSent)) {
      sentAgain.push(change);
      transmit(event, change);
      continue;
    }
    open.delete(change);
    if (isUnsure(wasSent) && isLasting(change)) waitingChanges().push(change);
  }
  remember();
}

function send(event: string, change: Change) {
  if (!isWatching) socket.onConnect(sendAgain);
  isWatching = true;
  open.set(change, { event, wasSent: false });
  if (socket.connected()) transmit(event, change);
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
export function deliver(event: string, change: Change) {
  send(event, { changeId: randomId(), ...change });
  remember();
  for (const follow of followers) follow();
}

export const deliverChange = (change: AnnotationChange) => deliver(SocketEvent.ANNOTATION_CHANGED, change);

/** Sends what the signed-in user had changed in the document before the app ended, or the session did. */
export function deliverWaitingChanges(documentId: string): AnnotationChange[] {
  const isMeant = (change: AnnotationChange) => change.roomId === documentId && isOwn(change);
  const changes = waitingChanges().filter(isMeant);
  if (changes.length === 0) return [];
  waiting = waitingChanges().filter((change) => !isMeant(change));
  for (const change of changes) send(SocketEvent.ANNOTATION_CHANGED, change);
  remember();
  return changes;
}

/** From here on the room tells of every step when it happens. */
export function endOutage() {
  sentAgain = [];
}

/** What the service got only after a page step of others of which one hears just now. */
export function takeOvertaken(documentId: string): Change[] {
  const changes = new Set([...sentAgain, ...open.keys()]);
  endOutage();
  return [...changes].filter(({ roomId }) => roomId === documentId);
}

/** Page steps made here that the service may not have yet. */
export const openPageSteps = (documentId: string) =>
  [...open.keys()].filter(
    (change) => !isLasting(change) && change.roomId === documentId,
  ) as ManipulationChangedPayload[];

export const isOnItsWay = (annotationId: string) =>
  [...open.keys()].some((change) => isLasting(change) && change.annotationId === annotationId);

export const isUnconfirmed = (changeId?: string) => [...open.keys()].some((change) => change.changeId === changeId);

/** Ends when everything has arrived, or when it takes too long to wait for. */
export async function whenDelivered() {
  for (let waited = 0; open.size > 0 && socket.isConfirming && waited < 5000; waited += 100) {
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
}
