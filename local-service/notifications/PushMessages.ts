import { Listeners } from '@/platform/listeners';

type Message = Record<string, string>;

/** Push messages by topic; a topic is a person's id, and each device listens for as long as it likes. */
export class PushMessages {
  private readonly devices = new Map<string, Listeners<[Message]>>();

  listen(topic: string, receive: (message: Message) => void) {
    const devices = this.devices.get(topic) ?? new Listeners();
    this.devices.set(topic, devices);
    return devices.add(receive);
  }

  send(topic: string, message: Message) {
    this.devices.get(topic)?.emit(message);
  }
}
