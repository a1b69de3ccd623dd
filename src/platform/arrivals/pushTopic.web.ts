import { Listeners } from '../basics/listeners';
import { serviceUrl } from '../settings/configuration';
import { onExternalEvent } from './developmentBridge';
import type { PushData, PushTopic } from './pushTopic.types';

const opened = new Listeners<[PushData]>();
const streams = new Map<string, EventSource>();

/** Shows a browser notification, unless the tab is visible: phones show none either while the app is open. */
function show(data: PushData) {
  if (!document.hidden || Notification.permission !== 'granted') return;
  const notification = new Notification('Tavix', { body: 'You have a new notification.' });
  notification.onclick = () => {
    window.focus();
    notification.close();
    opened.emit(data);
  };
}

/** Receives push messages as server-sent events while the page is open. */
export const pushTopic: PushTopic = {
  async subscribe(topic) {
    if (streams.has(topic)) return;
    const stream = new EventSource(`${serviceUrl}/push/${encodeURIComponent(topic)}`);
    stream.onmessage = ({ data }) => show(JSON.parse(data));
    streams.set(topic, stream);
  },
  async unsubscribe(topic) {
    streams.get(topic)?.close();
    streams.delete(topic);
  },
  onOpened(listener) {
    const stopHere = opened.add(listener);
    const stopBridge = onExternalEvent('push', listener);
    return () => {
      stopHere();
      stopBridge();
    };
  },
  // Not needed: `developmentBridge` buffers messages until the app subscribes.
  consumeLaunchMessage: async () => undefined,
};
