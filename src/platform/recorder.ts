import { TELEMETRY_URL } from './configuration';
import { fetchWithTimeout } from './fetchWithTimeout';
import { maskSecrets } from './maskSecrets';

/** Stands for every outside service that watches the app, while a deployment has yet to name them. */
type RecorderSource = 'pinpoint' | 'firebase' | 'braze' | 'facebook' | 'crashlytics' | 'sentry' | 'logrocket';

interface RecorderEntry {
  source: RecorderSource;
  name: string;
  attributes: unknown;
}

const PAUSE = 200;
const MAX_QUEUE_LENGTH = 200;

let queue: RecorderEntry[] = [];
let isWaiting = false;

function send() {
  const entries = queue;
  queue = [];
  isWaiting = false;
  const request = {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(entries),
    keepalive: entries.length < 20,
  };
  // What can't be told now is dropped: watching the app must never disturb it.
  fetchWithTimeout(TELEMETRY_URL, request, async () => undefined).catch(() => undefined);
}

/** Keeps the order of the calls; what happens close together travels in one request. */
export function record(source: RecorderSource, name: string, attributes: unknown = {}) {
  if (queue.length >= MAX_QUEUE_LENGTH) return;
  queue.push({ source, name, attributes: maskSecrets(attributes) });
  if (!isWaiting) {
    isWaiting = true;
    setTimeout(send, PAUSE);
  }
}
