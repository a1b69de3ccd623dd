/*
 * Opens one EventSource per subscribed topic and hands the parsed data of each stream to one
 * shared set of listeners, which get no topic with it.
 */
import { serviceAddress } from './configuration';
import type { PushData, PushTopic } from './pushTopic.types';

const listeners = new Set<(data: PushData) => void>();
const streams = new Map<string, EventSource>();

/** The service streams a topic for as long as the page listens. */
export const pushTopic: PushTopic = {
  async subscribe(topic) {
    // A second stream for the same topic would deliver each message twice, and the map could then
    // close only one of them.
    if (streams.has(topic)) return;
    const stream = new EventSource(`${serviceAddress}/push/${encodeURIComponent(topic)}`);
    stream.onmessage = ({ data }) => {
      for (const listener of listeners) listener(JSON.parse(data));
    };
    streams.set(topic, stream);
  },
  async unsubscribe(topic) {
    streams.get(topic)?.close();
    streams.delete(topic);
  },
  onMessage(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
