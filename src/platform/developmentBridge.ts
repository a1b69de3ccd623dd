import { isProduction } from './configuration';
import type { LinkRecord } from './linkService.types';
import { Listeners } from './listeners';
import type { PushData } from './pushTopic.types';

/** What a phone's system hands to the app from outside. */
interface ExternalEvents {
  /** An opened link. */
  link: string;
  /** What the link service knows about a link that it delivers. */
  linkService: LinkRecord;
  /** The data of an opened push message. */
  push: PushData;
  /** A file shared into the app. */
  file: File;
  /** A file opened with the app. */
  openWith: File;
}

type Kind = keyof ExternalEvents;

const listeners: { [Each in Kind]: Listeners<[ExternalEvents[Each]]> } = {
  link: new Listeners(),
  linkService: new Listeners(),
  push: new Listeners(),
  file: new Listeners(),
  openWith: new Listeners(),
};

/** What came before the app listened; a phone's system keeps it too. */
const waiting: Partial<ExternalEvents> = {};

function deliver<Each extends Kind>(kind: Each, content: ExternalEvents[Each]) {
  const heard = listeners[kind].emit(content);
  if (heard.length === 0) waiting[kind] = content;
}

function receive({ origin, data }: MessageEvent) {
  if (origin !== window.location.origin || typeof data !== 'object' || data === null) return;
  for (const kind of Object.keys(listeners) as Kind[]) if (kind in data) deliver(kind, data[kind]);
}

// In a real deployment a page has no system behind it that would hand it anything.
if (!isProduction) window.addEventListener('message', receive);

/**
 * In the browser the page itself plays the phone's system: `postMessage({ link: 'https://…/viewer/ID' })` opens a link
 * in the running app. For the `.web` twins only. Returns what ends the listening.
 */
export function onExternalEvent<Each extends Kind>(kind: Each, listener: (content: ExternalEvents[Each]) => void) {
  const stop = listeners[kind].add(listener);
  const early = waiting[kind];
  delete waiting[kind];
  if (early !== undefined) listener(early);
  return stop;
}
