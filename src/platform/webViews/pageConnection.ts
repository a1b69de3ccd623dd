/*
 * Lets the app call operations in a viewer page and serves the page's events and requests in
 * return. Calls get a number and wait in a map until a result with that number settles them; those
 * made before the page reports `ready` are also queued and sent at that point. Files in events and
 * results are written to temporary storage, so the app receives paths instead of bytes. A
 * connection outlives a reload of its page: settings are kept here and sent again, while calls the
 * old page left unanswered are rejected.
 */
import type {
  FileReport,
  FromPage,
  HostServices,
  NativeEvent,
  OperationName,
  PageFile,
  PageOperations,
  PageProperties,
  ToPage,
} from '@/viewer-bridge/document-view/messages';
import { randomId } from '../basics/randomId';
import { SerialQueue } from '../basics/serialQueue';
import { serviceClock } from '../basics/serviceClock';
import type { PageContent } from '../files/ChunkedBytes';
import { fileStore } from '../files/fileStore';
import { temporaryFolder } from '../files/temporaryFolder';
import { isIOS } from '../platformInfo';
import { reportError } from '../telemetry/reportError';
import type { PostToPage } from './PageFrame.types';

type ToPageValue<Value> = Value extends ArrayBuffer ? PageContent : Value;

type Services = {
  [Name in keyof HostServices]: (
    ...given: Parameters<HostServices[Name]>
  ) => Promise<ToPageValue<ReturnType<HostServices[Name]>>>;
};

/**
 * The type of a value after `writeFiles` has replaced its files with paths.
 */
export type WithFilePaths<Value> = Value extends PageFile
  ? string
  : Value extends FileReport
    ? FileReport<string>
    : Value;

type Call = Extract<ToPage, { type: 'call' }>;

interface OpenCall {
  resolve(value: unknown): void;
  reject(error: Error): void;
}

const WRITTEN_FILES = `${temporaryFolder}viewer-page/`;

const isPageFile = (value: unknown): value is PageFile =>
  typeof value === 'object' && value !== null && (value as PageFile).kind === 'file';

/** Saves the files in a page's message, which may be a file or a record of files, and returns their paths instead. */
async function writeFiles(value: unknown): Promise<unknown> {
  if (isPageFile(value)) {
    // The random folder keeps files with the same name apart. Slashes become underscores, so
    // `../a.png` turns into `.._a.png` and adds no folder levels.
    const path = `${WRITTEN_FILES}${randomId()}/${value.name.replace(/[\\/]/g, '_')}`;
    await fileStore.write(path, new Uint8Array(value.bytes));
    return path;
  }
  // Arrays are returned as they are: `Object.fromEntries` would turn them into plain objects.
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return value;
  const fields = Object.entries(value).map(async ([key, field]) => [key, await writeFiles(field)]);
  return Object.fromEntries(await Promise.all(fields));
}

/** The system has ended the page before it could respond. A new page has been loaded since. */
export class PageEndedError extends Error {}

/** The app's side of the message channel to a viewer page. */
export class PageConnection {
  private post: PostToPage | undefined;
  private waiting: Call[] = [];
  private readonly openCalls = new Map<number, OpenCall>();
  private lastCall = 0;
  private properties: PageProperties | undefined;
  private drawsWithFinger = true;
  private readonly received = new SerialQueue();
  private stopClock = () => {};
  /** True if the operating system has killed the page and it was loaded again. */
  hasRestarted = false;

  constructor(
    private readonly onEvent: (event: NativeEvent) => void,
    private readonly services: Partial<Services> = {},
  ) {}

  /** Handles messages one at a time and in order, even if one has to write a file first. */
  receive(message: FromPage, post: PostToPage) {
    this.received.run(() => this.handle(message, post)).catch((error) => reportError(error));
  }

  call<Name extends OperationName>(
    operation: Name,
    ...given: Parameters<PageOperations[Name]>
  ): Promise<WithFilePaths<ReturnType<PageOperations[Name]>> | undefined> {
    // Counts on when the page is reloaded, so a number is never used twice within a connection.
    this.lastCall += 1;
    const callId = this.lastCall;
    return new Promise((resolve, reject) => {
      // Must be registered before sending, because a failed `post` rejects the call through this
      // entry.
      this.openCalls.set(callId, { resolve: resolve as OpenCall['resolve'], reject });
      void this.send({ type: 'call', callId, operation, arguments: given } as Call);
    });
  }

  setProperties(properties: PageProperties) {
    // Kept even if it can be posted now, because `start` sends it again to a reloaded page.
    this.properties = properties;
    this.post?.({ type: 'properties', properties });
  }

  setDrawsWithFinger(drawsWithFinger: boolean) {
    this.drawsWithFinger = drawsWithFinger;
    this.post?.({ type: 'penMode', drawsWithFinger });
  }

  /** Closes the connection when the page is removed. Open calls resolve to undefined. */
  close() {
    this.stopClock();
    this.post = undefined;
    // Queued calls are in `openCalls` too, so the next line still resolves them.
    this.waiting = [];
    for (const call of this.takeOpenCalls()) call.resolve(undefined);
  }

  private async send(call: Call) {
    try {
      if (this.post) await this.post(call);
      else this.waiting.push(call);
    } catch (error) {
      // The page never saw this call and can't answer it, so the failure is handled like a result
      // from the page. Other calls go on.
      await this.endCall({ type: 'result', callId: call.callId, error: String(error) });
    }
  }

  private takeOpenCalls() {
    const calls = [...this.openCalls.values()];
    this.openCalls.clear();
    return calls;
  }

  private start(post: PostToPage) {
    // An earlier page has already reported `ready`, so this is its replacement, which knows
    // nothing of the calls sent before.
    if (this.post) {
      this.hasRestarted = true;
      for (const call of this.takeOpenCalls()) call.reject(new PageEndedError());
    }
    this.post = post;
    const sendClock = () => post({ type: 'clock', difference: serviceClock.difference });
    // Ends the subscription made for the previous page, which would otherwise keep posting clock
    // changes through the old `post`.
    this.stopClock();
    this.stopClock = serviceClock.onChange(sendClock);
    post({ type: 'start', platform: isIOS ? 'ios' : 'android' });
    sendClock();
    post({ type: 'penMode', drawsWithFinger: this.drawsWithFinger });
    if (this.properties) post({ type: 'properties', properties: this.properties });
    // Queued calls go last, so that the page has its settings and properties before it runs an
    // operation.
    for (const call of this.waiting.splice(0)) void this.send(call);
  }

  private async handle(message: FromPage, post: PostToPage) {
    // Events and results are awaited, so a later message can't overtake one whose file is still
    // being written. Requests aren't: a slow service would hold up everything behind it.
    if (message.type === 'ready') this.start(post);
    else if (message.type === 'event') this.onEvent((await writeFiles(message.event)) as NativeEvent);
    else if (message.type === 'request') void this.serve(message, post);
    else if (message.type === 'result') await this.endCall(message);
  }

  private async endCall({ callId, ...answer }: Extract<FromPage, { type: 'result' }>) {
    const call = this.openCalls.get(callId);
    // A result whose call has already been settled finds no entry and changes nothing.
    this.openCalls.delete(callId);
    if (answer.error !== undefined) call?.reject(new Error(answer.error));
    else await writeFiles(answer.value).then(call?.resolve, call?.reject);
  }

  /** Replies to the page that sent the request, since a reloaded page numbers its requests from the start. */
  private async serve(
    { requestId, service, arguments: given }: Extract<FromPage, { type: 'request' }>,
    post: PostToPage,
  ) {
    try {
      const serve = this.services[service] as ((...given: unknown[]) => Promise<unknown>) | undefined;
      if (!serve) throw new Error(`No service ${service}`);
      // Awaited within the `try`, because posting also fails if a file in the answer can't be
      // read. The page then gets an error under the same `requestId`.
      await post({ type: 'answer', requestId, value: await serve(...given) });
    } catch (error) {
      post({ type: 'answer', requestId, error: String(error) });
    }
  }
}
