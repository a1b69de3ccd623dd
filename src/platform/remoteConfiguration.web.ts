import { serviceAddress } from './configuration';
import type { RemoteConfiguration } from './remoteConfiguration.types';

const address = `${serviceAddress}/remote-config`;

let values: Record<string, string> = {};
let lastFetch = 0;
let activeFetch = 0;

/** The minimum interval spares a phone's quota at a remote service; here every question reaches the service. */
export const remoteConfiguration: RemoteConfiguration = {
  setMinimumFetchInterval: async () => {},
  async fetchAndActivate() {
    lastFetch += 1;
    const thisFetch = lastFetch;
    const response = await fetch(address);
    if (!response.ok) throw new Error(`Remote configuration answered ${response.status}`);
    const fetched = await response.json();
    // A slow answer must not bring back what a later one has replaced.
    if (thisFetch < activeFetch) return;
    activeFetch = thisFetch;
    values = fetched;
  },
  getText: (key) => values[key] ?? '',
  onUpdate(listener) {
    const events = new EventSource(`${address}/events`);
    events.onmessage = listener;
    // Changes made while the stream was down sent no event.
    events.onopen = listener;
    return () => events.close();
  },
};
