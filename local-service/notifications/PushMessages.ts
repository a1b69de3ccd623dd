type Receive = (message: Record<string, string>) => void;

/** Push messages by topic; a topic is a person's id, and each device listens for as long as it likes. */
export class PushMessages {
  private readonly devices = new Map<string, Set<Receive>>();

  listen(topic: string, receive: Receive): () => void {
    const devices = this.devices.get(topic) ?? new Set();
    this.devices.set(topic, devices.add(receive));
    return () => devices.delete(receive);
  }

  send(topic: string, message: Record<string, string>) {
    for (const receive of this.devices.get(topic) ?? []) receive(message);
  }
}
