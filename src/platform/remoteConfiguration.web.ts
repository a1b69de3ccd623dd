import { serviceAddress } from './configuration';
import type { RemoteConfiguration } from './remoteConfiguration.types';

const address = `${serviceAddress}/remote-config`;

let values: Record<string, string> = {};
let underWay: Promise<void> | undefined;

async function fetchValues() {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`Remote configuration answered ${response.status}`);
  values = await response.json();
}

/** The minimum interval spares a phone's quota at a remote service; here every question reaches the service. */
export const remoteConfiguration: RemoteConfiguration = {
  setMinimumFetchInterval: async () => {},
  // Several gates ask at once when the app starts.
  fetchAndActivate() {
    underWay ??= fetchValues().finally(() => {
      underWay = undefined;
    });
    return underWay;
  },
  getText: (key) => values[key] ?? '',
  onUpdate(listener) {
    const events = new EventSource(`${address}/events`);
    events.onmessage = listener;
    events.onerror = () => {
      // Changes made while the stream is down send no event.
      events.onopen = listener;
    };
    return () => events.close();
  },
};
