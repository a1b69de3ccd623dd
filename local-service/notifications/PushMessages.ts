import { Listeners } from '@/platform/basics/listeners';

type Message = Record<string, string>;

/** Sends push messages to all subscribed devices of a user. The topic is the user's id. */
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
