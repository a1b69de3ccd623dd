import { serviceAddress } from './configuration';
import type { RemoteConfiguration } from './remoteConfiguration.types';

const address = `${serviceAddress}/remote-config`;

let values: Record<string, string> = {};
let underWay: Promise<void> | undefined;
let questions = 0;
/** The question whose answer the values are. */
let answered = 0;

async function fetchValues() {
  questions += 1;
  const question = questions;
  const response = await fetch(address);
  if (!response.ok) throw new Error(`Remote configuration answered ${response.status}`);
  const fresh = await response.json();
  if (question < answered) return;
  answered = question;
  values = fresh;
}

/** The minimum interval spares a phone's quota at a remote service; here every question reaches the service. */
export const remoteConfiguration: RemoteConfiguration = {
  setMinimumFetchInterval: async () => {},
  // Several gates ask at once when the app starts.
  fetchAndActivate() {
    if (underWay) return underWay;
    const fetching = fetchValues().finally(() => {
      if (underWay === fetching) underWay = undefined;
    });
    underWay = fetching;
    return fetching;
  },
  getText: (key) => values[key] ?? '',
  onUpdate(listener) {
    const events = new EventSource(`${address}/events`);
    const tell = () => {
      // What is on its way was asked before the change.
      underWay = undefined;
      listener();
    };
    events.onmessage = tell;
    // Changes made before the stream stood, or while it was down, sent no event.
    events.onopen = tell;
    return () => events.close();
  },
};
