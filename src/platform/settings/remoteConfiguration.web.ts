import { serviceUrl } from './configuration';
import type { RemoteConfiguration } from './remoteConfiguration.types';

const url = `${serviceUrl}/remote-config`;

let values: Record<string, string> = {};
let underWay: Promise<void> | undefined;
let questions = 0;
/** Number of the request that the current values come from. Responses to older requests are ignored. */
let answered = 0;

async function fetchValues() {
  questions += 1;
  const question = questions;
  const response = await fetch(url);
  if (!response.ok) throw new Error(`Remote configuration answered ${response.status}`);
  const fresh = await response.json();
  if (question < answered) return;
  answered = question;
  values = fresh;
}

/** Always fetches: the minimum interval only exists to save the quota of the remote service that phones use. */
export const remoteConfiguration: RemoteConfiguration = {
  setMinimumFetchInterval: async () => {},
  // Several callers fetch at once at app start, so they share one request.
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
    const events = new EventSource(`${url}/events`);
    const tell = () => {
      // A pending request may have been answered before the change.
      underWay = undefined;
      listener();
    };
    events.onmessage = tell;
    // Changes made while the event stream was disconnected have sent no event.
    events.onopen = tell;
    return () => events.close();
  },
};
