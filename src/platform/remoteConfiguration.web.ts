import { serviceAddress } from './configuration';
import type { RemoteConfiguration } from './remoteConfiguration.types';

const address = `${serviceAddress}/remote-config`;

let values: Record<string, string> = {};
let newest: Promise<void> | undefined;

async function fetchValues() {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`Remote configuration answered ${response.status}`);
  return response.json();
}

function ask() {
  const asked: Promise<void> = fetchValues()
    .then((fresh) => {
      if (newest === asked) values = fresh;
    })
    .finally(() => {
      if (newest === asked) newest = undefined;
    });
  newest = asked;
  return asked;
}

/** The minimum interval spares a phone's quota at a remote service; here every question reaches the service. */
export const remoteConfiguration: RemoteConfiguration = {
  setMinimumFetchInterval: async () => {},
  // Several gates ask at once when the app starts.
  fetchAndActivate: () => newest ?? ask(),
  getText: (key) => values[key] ?? '',
  onUpdate(listener) {
    const events = new EventSource(`${address}/events`);
    const tell = () => {
      // What is on its way was asked before the change.
      newest = undefined;
      listener();
    };
    events.onmessage = tell;
    // Changes made before the stream stood, or while it was down, sent no event.
    events.onopen = tell;
    return () => events.close();
  },
};
