export type PushData = Record<string, string>;

/** Push messages are sent by topic. A user's topic is the user's ID. */
export interface PushTopic {
  subscribe(topic: string): Promise<void>;
  unsubscribe(topic: string): Promise<void>;
  /** Subscribes to push messages that the user opens while the app is running. Returns the unsubscribe function. */
  onOpened(listener: (data: PushData) => void): () => void;
  /** Resolves to the message that started the app. Later calls resolve to undefined. */
  consumeLaunchMessage(): Promise<PushData | undefined>;
}
