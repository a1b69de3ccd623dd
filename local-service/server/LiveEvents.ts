import type { LiveUpdates } from '@/services/graphql/liveUpdates';
import type { FaultInjector } from '../control/FaultInjector';

type Subscriber = { push(payload: unknown): void; end(): void };
export type LiveSubscription = { field: string; key: string; personId: string; sessionId: string };

/**
 * Delivers live events to GraphQL subscriptions. A channel consists of the subscription's field, the user's id and the
 * key, which is the id of a Zurava or team for some fields.
 */
export class LiveEvents {
  private readonly channels = new Map<string, Set<Subscriber>>();
  private readonly open = new Map<Subscriber, LiveSubscription>();

  constructor(private readonly faults: FaultInjector) {}

  publish(field: keyof LiveUpdates, personId: string, payload: unknown, key = personId) {
    for (const subscriber of this.channels.get(`${field} ${personId} ${key}`) ?? []) {
      subscriber.push(payload);
      if (this.faults.hasLimitation('tellsTwice')) subscriber.push(payload);
    }
  }

  subscribe(subscription: LiveSubscription): AsyncIterableIterator<unknown> {
    const { field, personId, key } = subscription;
    const name = `${field} ${personId} ${key}`;
    const queue: unknown[] = [];
    let wake: (() => void) | null = null;
    let ended = false;
    const subscriber: Subscriber = {
      push: (payload) => {
        queue.push(payload);
        wake?.();
      },
      end: () => {
        ended = true;
        wake?.();
      },
    };
    const close = () => {
      subscriber.end();
      this.open.delete(subscriber);
      const channel = this.channels.get(name);
      channel?.delete(subscriber);
      if (channel?.size === 0) this.channels.delete(name);
    };
    this.open.set(subscriber, subscription);
    this.channels.set(name, (this.channels.get(name) ?? new Set()).add(subscriber));

    // Not an async generator: that would subscribe only at the first `next`, and `return` would have to wait for a
    // pending `next`.
    const next = async (): Promise<IteratorResult<unknown>> => {
      while (queue.length === 0 && !ended) {
        await new Promise<void>((resolve) => {
          wake = resolve;
        });
      }
      return ended ? { value: undefined, done: true } : { value: queue.shift(), done: false };
    };
    const finish = async (): Promise<IteratorResult<unknown>> => {
      close();
      return { value: undefined, done: true };
    };
    return {
      next,
      return: finish,
      throw: finish,
      [Symbol.asyncIterator]() {
        return this;
      },
    };
  }

  list(): LiveSubscription[] {
    return [...this.open.values()];
  }
}
