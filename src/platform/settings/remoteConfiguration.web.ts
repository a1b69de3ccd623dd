import { serviceUrl } from './configuration';
import type { RemoteConfiguration } from './remoteConfiguration.types';

const url = `${serviceUrl}/remote-config`;

let values: Record<string, string> = {};
let underWay: Promise<void> | undefined;
/** While the event stream is open, it keeps the values up to date. */
let isLive = false;

async function fetchValues() {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`Remote configuration answered ${response.status}`);
  const fresh = await response.json();
  if (!isLive) values = fresh;
}

/** Ignores the minimum interval: it only exists to save the quota of the remote service that phones use. */
export const remoteConfiguration: RemoteConfiguration = {
  setMinimumFetchInterval: async () => {},
  // Several callers fetch at once at app start, so they share one request.
  async fetchAndActivate() {
    if (isLive) return;
    underWay ??= fetchValues().finally(() => (underWay = undefined));
    await underWay;
  },
  getText: (key) => values[key] ?? '',
  onUpdate(listener) {
    const events = new EventSource(`${url}/events`);
    const end = () => {
      isLive = false;
    };
    // Sent on every change and on connecting, because changes may have been missed before.
    events.onmessage = ({ data }) => {
      values = JSON.parse(data);
      isLive = true;
      listener();
    };
    events.onerror = end;
    return () => {
      end();
      events.close();
    };
  },
};
