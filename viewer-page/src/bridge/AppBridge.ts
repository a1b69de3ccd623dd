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

/** Answers may come later, and a name that is missing is answered with nothing. */
export type Operations = {
  [Name in keyof PageOperations]?: (
    ...given: Parameters<PageOperations[Name]>
  ) => ReturnType<PageOperations[Name]> | Promise<ReturnType<PageOperations[Name]>>;
};

/** The page's only way out: properties and calls come in, events and requests leave. */
export class AppBridge {
  readonly properties = new Signal<PageProperties>({});
  readonly drawsWithFinger = new Signal(true);
  platform: PlatformName = 'android';
  /** The service's number for the pages as they are here: by it every event says which pages it means. */
  pageRevision?: number;
  private readonly post: (message: FromPage) => void;
  private readonly requests = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
  private operations: Operations = {};
  private lastRequest = 0;

  constructor() {
    this.post = connectToApp((message) => this.receive(message));
  }

  /** Only once everything that answers calls stands. */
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

  /** For words whose page is gone. */
  offerToCopy(words: string) {
    void this.request('offerToCopy', words).catch(() => undefined);
  }

  /** Once the file is read: Android keeps what was photographed for the page. */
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
