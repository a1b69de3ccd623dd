export type PushData = Record<string, string>;

/** Push messages reach a device by topic; a person's topic is their id. */
export interface PushTopic {
  subscribe(topic: string): Promise<void>;
  unsubscribe(topic: string): Promise<void>;
  /** Runs for each message that arrives while the app is open; returns what ends that. */
  onMessage(listener: (data: PushData) => void): () => void;
}
