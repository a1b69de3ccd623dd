import { fetchWithTimeout } from '../basics/fetchWithTimeout';
import { TELEMETRY_URL } from '../settings/configuration';
import { maskSecrets } from './maskSecrets';

/**
 * Analytics, crash reports and session replay of builds without a vendor for them are sent to our own telemetry
 * endpoint, labelled with the service that would receive them.
 */
type RecorderSource = 'pinpoint' | 'firebase' | 'braze' | 'facebook' | 'crashlytics' | 'sentry' | 'logrocket';

interface RecorderEntry {
  source: RecorderSource;
  name: string;
  attributes: unknown;
}

const PAUSE = 200;
const MAX_QUEUE_LENGTH = 200;
/** Browsers reject such requests above 64 KB. A character takes up to three bytes. */
const MAX_KEEPALIVE_LENGTH = 20_000;

let queue: RecorderEntry[] = [];
let isWaiting = false;

function send() {
  const entries = queue;
  queue = [];
  isWaiting = false;
  const body = JSON.stringify(entries);
  const request = {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body,
    keepalive: body.length < MAX_KEEPALIVE_LENGTH,
  };
  // Events that can't be sent are discarded: telemetry must never disturb the app.
  fetchWithTimeout(TELEMETRY_URL, request, async () => undefined).catch(() => undefined);
}

/** Queues an event. Events that happen close together are sent in one request, in order. */
export function record(source: RecorderSource, name: string, attributes: unknown = {}) {
  if (queue.length >= MAX_QUEUE_LENGTH) return;
  queue.push({ source, name, attributes: maskSecrets(attributes) });
  if (!isWaiting) {
    isWaiting = true;
    setTimeout(send, PAUSE);
  }
}
