import { serviceAddress } from './configuration';
import type { RemoteConfiguration } from './remoteConfiguration.types';

const address = `${serviceAddress}/remote-config`;

let values: Record<string, string> = {};

/** The minimum interval spares a phone's quota at a remote service; here every question reaches the service. */
export const remoteConfiguration: RemoteConfiguration = {
  setMinimumFetchInterval: async () => {},
  async fetchAndActivate() {
    const response = await fetch(address);
    if (!response.ok) throw new Error(`Remote configuration answered ${response.status}`);
    values = await response.json();
  },
  getText: (key) => values[key] ?? '',
  onUpdate(listener) {
    const events = new EventSource(`${address}/events`);
    events.onmessage = listener;
    return () => events.close();
  },
};
