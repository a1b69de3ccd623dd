export type PushData = Record<string, string>;

/** Push messages reach a device by topic; a person's topic is their id. */
export interface PushTopic {
  subscribe(topic: string): Promise<void>;
  unsubscribe(topic: string): Promise<void>;
  /** Runs for each message that the person opens while the app runs; returns what ends that. */
  onOpened(listener: (data: PushData) => void): () => void;
  /** The message that started the app, the first time that it is asked for. */
  consumeLaunchMessage(): Promise<PushData | undefined>;
}
