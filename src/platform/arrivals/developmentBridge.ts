import { Listeners } from '../basics/listeners';
import { isProduction } from '../settings/configuration';
import type { LinkRecord } from './linkService.types';
import type { PushData } from './pushTopic.types';

/** Events that the operating system sends to the app on phones. */
interface ExternalEvents {
  link: string;
  /** The link service's data about a link that it has delivered. */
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

/** Events received before the app subscribed. Phones keep them as well. */
const waiting: Partial<ExternalEvents> = {};

function deliver<Each extends Kind>(kind: Each, content: ExternalEvents[Each]) {
  const heard = listeners[kind].emit(content);
  if (heard.length === 0) waiting[kind] = content;
}

function receive({ origin, data }: MessageEvent) {
  if (origin !== window.location.origin || typeof data !== 'object' || data === null) return;
  for (const kind of Object.keys(listeners) as Kind[]) if (kind in data) deliver(kind, data[kind]);
}

// Development and staging only: in production, no message should be able to trigger these events.
if (!isProduction) window.addEventListener('message', receive);

/**
 * Subscribes to an event that comes from the operating system on phones. In the browser, send it from the console:
 * `postMessage({ link: 'https://…/viewer/ID' })`. Returns the unsubscribe function.
 */
export function onExternalEvent<Each extends Kind>(kind: Each, listener: (content: ExternalEvents[Each]) => void) {
  const stop = listeners[kind].add(listener);
  const early = waiting[kind];
  delete waiting[kind];
  if (early !== undefined) listener(early);
  return stop;
}
