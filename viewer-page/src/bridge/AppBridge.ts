import { serviceClock } from '@/platform/basics/serviceClock';
import type {
  EventName,
  FromPage,
  HostServices,
  PageOperations,
  PageProperties,
  PlatformName,
  ToPage,
  ViewerEvents,
} from '@/viewer-bridge/document-view/messages';
import { connectToApp } from '@/viewer-bridge/document-view/pageChannel';
import { Signal } from '../Signal';

/** Operations that the app can call. Calls to a missing one resolve to undefined. */
export type Operations = {
  [Name in keyof PageOperations]?: (
    ...given: Parameters<PageOperations[Name]>
  ) => ReturnType<PageOperations[Name]> | Promise<ReturnType<PageOperations[Name]>>;
};

/** Connects the viewer with the app: receives properties and calls, sends events and requests. */
export class AppBridge {
  readonly properties = new Signal<PageProperties>({});
  readonly drawsWithFinger = new Signal(true);
  platform: PlatformName = 'android';
  /**
   * Server revision of the pages as shown here. Events carry it, because page numbers are only valid for one revision.
   */
  pageRevision?: number;
  private readonly post: (message: FromPage) => void;
  private readonly requests = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
  private operations: Operations = {};
  private lastRequest = 0;

  constructor() {
    this.post = connectToApp((message) => this.receive(message));
  }

  /** Call this when all operations are ready: the app starts calling them right away. */
  listen(operations: Operations) {
    this.operations = operations;
    this.post({ type: 'ready' });
  }

  emit<Name extends EventName>(name: Name, fields: ViewerEvents[Name]) {
    const { pageRevision } = this;
    const event =
      typeof fields === 'object' ? { pageRevision, ...fields, [name]: true } : { pageRevision, [name]: fields };
    this.post({ type: 'event', event } as FromPage);
  }

  request<Name extends keyof HostServices>(
    service: Name,
    ...given: Parameters<HostServices[Name]>
  ): Promise<ReturnType<HostServices[Name]>> {
    const requestId = ++this.lastRequest;
    return new Promise((resolve, reject) => {
      this.requests.set(requestId, { resolve: resolve as (value: unknown) => void, reject });
      this.post({ type: 'request', requestId, service, arguments: given } as FromPage);
    });
  }

  /** Lets the user copy typed text that can't be saved because its page was deleted. */
  offerToCopy(words: string) {
    void this.request('offerToCopy', words).catch(() => undefined);
  }

  /** Call this after reading the file. Android keeps photos taken for the viewer until then. */
  discardPhoto({ name }: File) {
    void this.request('discardPhoto', name).catch(() => undefined);
  }

  private receive(message: ToPage) {
    switch (message?.type) {
      case 'start':
        this.platform = message.platform;
        break;
      case 'properties':
        this.properties.value = message.properties;
        break;
      case 'clock':
        serviceClock.difference = message.difference;
        break;
      case 'penMode':
        this.drawsWithFinger.value = message.drawsWithFinger;
        break;
      case 'answer': {
        const request = this.requests.get(message.requestId);
        this.requests.delete(message.requestId);
        if (message.error !== undefined) request?.reject(new Error(message.error));
        else request?.resolve(message.value);
        break;
      }
      case 'call':
        this.respond(message);
    }
  }

  private async respond({ callId, operation, arguments: given }: Extract<ToPage, { type: 'call' }>) {
    try {
      const known = Object.hasOwn(this.operations, operation) ? this.operations[operation] : undefined;
      const value = await (known as ((...all: unknown[]) => unknown) | undefined)?.(...given);
      this.post({ type: 'result', callId, value });
    } catch (error) {
      this.post({ type: 'result', callId, error: error instanceof Error && error.message ? error.message : 'Failed' });
    }
  }
}
