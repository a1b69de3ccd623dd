import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { test as base, type Frame, type Page } from '@playwright/test';
import type { PageFile, PageProperties } from '../src/viewer-bridge/document-view/messages';

/** A page that embeds the viewer and responds to it like the app. */
const host = `<!doctype html><meta name="viewport" content="width=device-width,initial-scale=1">
<style>body,iframe{margin:0;border:0;width:100vw;height:100vh;display:block}</style>
<iframe sandbox="allow-scripts"></iframe>
<script>
const frame = document.querySelector('iframe');
// A frame may not know how fine the screen is.
frame.src = '/viewer-page.html#' + devicePixelRatio;
const calls = new Map();
let lastCall = 0;
let properties = {};
const post = (message, transfer = []) => frame.contentWindow.postMessage(message, '*', transfer);
const events = [];
const give = (changes) => post({ type: 'properties', properties: (properties = { ...properties, ...changes }) });
const call = (operation, ...given) => new Promise((resolve, reject) => {
  calls.set(++lastCall, { resolve, reject });
  post({ type: 'call', callId: lastCall, operation, arguments: given });
});
const serve = async ({ requestId, arguments: [url] }) => {
  const value = await (await fetch(url)).arrayBuffer();
  post({ type: 'answer', requestId, value }, [value]);
};
const ready = new Promise((resolve) => addEventListener('message', ({ data }) => {
  if (data.type === 'ready') { post({ type: 'start', platform: 'android' }); resolve(); }
  if (data.type === 'event') events.push(data.event);
  if (data.type === 'request' && data.service === 'readFile') serve(data);
  else if (data.type === 'request') { events.push({ request: data.service, given: data.arguments }); post({ type: 'answer', requestId: data.requestId, error: app.refusal }); }
  if (data.type !== 'result') return;
  if (data.error === undefined) calls.get(data.callId).resolve(data.value);
  else calls.get(data.callId).reject(new Error(data.error));
}));
const read = async ({ bytes }) => {
  const reader = new FileReader();
  reader.readAsDataURL(new Blob([bytes]));
  await new Promise((resolve) => reader.addEventListener('load', resolve));
  return reader.result.split(',')[1];
};
window.app = { events, give, call, ready, read, refusal: undefined };
</script>`;

const tools = (...names: string[]) => names.map((name) => `AnnotationCreate${name}`);

const everything: PageProperties = {
  roleOfDocument: 'owner',
  annotationManagerEditMode: 'all',
  currentUser: 'maya@example.com',
  documentService: 's3',
  roleRedactionDocuments: '',
  initialToolbar: 'tools',
  annotationMenuItems: ['redact', 'delete', 'note', 'style'],
  bottomToolbar: ['outlineListButton', 'thumbnailsButton'],
  annotationToolbars: [
    'PDFCore_View',
    {
      id: 'tools',
      name: 'Tools',
      icon: 'PDFCore_Annotate',
      items: [...tools('TextHighlight', 'Rectangle', 'FreeText', 'Sticky'), 'AnnotationEraserTool', 'editMenuButton'],
    },
    {
      id: 'CustomPDFCore_Redaction',
      name: 'Redact',
      icon: 'PDFCore_Redact',
      items: tools('RedactionText', 'Redaction'),
    },
  ],
};

declare global {
  interface Window {
    app: {
      events: Record<string, unknown>[];
      ready: Promise<void>;
      /** If set, the app rejects the viewer's requests with this message. */
      refusal?: string;
      give(changes: PageProperties): void;
      call(operation: string, ...given: unknown[]): Promise<unknown>;
      /** Returns the file in base64. */
      read(file: PageFile): Promise<string>;
    };
  }
}

/** Controls the viewer through user input and collects the events that it sends to the app. */
export class Viewer {
  private filesShown = 0;

  /** `origin` is the URL of a service that serves the viewer. */
  constructor(
    readonly page: Page,
    private readonly origin: string,
  ) {}

  get frame(): Frame {
    return this.page.frames()[1];
  }

  /** Loads the viewer without a document. */
  async start() {
    await this.page.route(`${this.origin}/host`, (route) => route.fulfill({ contentType: 'text/html', body: host }));
    await this.page.goto(`${this.origin}/host`);
    await this.page.evaluate(() => window.app.ready);
  }

  /** Resolves to the event that reports success or failure. */
  async show(bytes: Uint8Array, properties: PageProperties = {}): Promise<Record<string, unknown>> {
    const url = `${this.origin}/file${++this.filesShown}`;
    await this.page.route(url, (route) => route.fulfill({ body: Buffer.from(bytes) }));
    await this.give({ ...everything, document: url, ...properties });
    return this.event((name) => name === 'onDocumentLoaded' || name === 'onDocumentError');
  }

  /** Changes the viewer's properties, like a re-render of the app does. */
  give(changes: PageProperties) {
    return this.page.evaluate((given) => window.app.give(given), changes);
  }

  async open(bytes: Uint8Array, properties: PageProperties = {}): Promise<Record<string, unknown>> {
    await this.start();
    return this.show(bytes, properties);
  }

  /**
   * Removes and returns the first event with this name, and waits for it if necessary. Files are returned in base64.
   */
  async event(is: string | ((name: string) => boolean)): Promise<Record<string, unknown>> {
    const matches = typeof is === 'string' ? (name: string) => name === is : is;
    for (;;) {
      const names = await this.page.evaluate(() => window.app.events.map(Object.keys));
      const index = names.findIndex((keys) => keys.some(matches));
      if (index >= 0) {
        return this.page.evaluate(async (at) => {
          const [event] = window.app.events.splice(at, 1);
          return event.path ? { ...event, path: await window.app.read(event.path as PageFile) } : event;
        }, index);
      }
      await this.page.waitForFunction((count) => window.app.events.length > count, names.length);
    }
  }

  /** Returns the names of all events since the last call. */
  async pendingEvents(): Promise<string[]> {
    const events = await this.page.evaluate(() => window.app.events.splice(0).map(Object.keys));
    return events.flatMap((keys) => keys.filter((key) => key.startsWith('on') || key.startsWith('handle')));
  }

  call(operation: string, ...given: unknown[]): Promise<unknown> {
    return this.page.evaluate(([name, rest]) => window.app.call(name, ...rest), [operation, given] as const);
  }

  async save(): Promise<Buffer> {
    const text = await this.page.evaluate(async () =>
      window.app.read((await window.app.call('saveDocument')) as PageFile),
    );
    return Buffer.from(text, 'base64');
  }

  press(name: string) {
    return this.frame.getByRole('button', { name, exact: true }).first().click();
  }

  async chooseToolbar(from: string, to: string) {
    await this.press(from);
    await this.frame.getByRole('menuitemradio', { name: to }).click();
  }

  /**
   * Drags from one point of a page to another. Coordinates are in points from the upper left corner of the visible
   * page.
   */
  async drag(pageNumber: number, from: [number, number], to: [number, number], width = 400) {
    const [start, end] = [
      await this.pointOnPage(pageNumber, from, width),
      await this.pointOnPage(pageNumber, to, width),
    ];
    await this.page.mouse.move(...start);
    await this.page.mouse.down();
    await this.page.mouse.move(...end, { steps: 5 });
    await this.page.mouse.up();
  }

  async tap(pageNumber: number, at: [number, number], width = 400) {
    await this.page.mouse.click(...(await this.pointOnPage(pageNumber, at, width)));
  }

  private async pointOnPage(pageNumber: number, [x, y]: [number, number], width: number): Promise<[number, number]> {
    const box = await this.frame
      .locator('.page')
      .nth(pageNumber - 1)
      .boundingBox();
    if (!box) throw new Error(`Page ${pageNumber} isn't in sight`);
    return [box.x + (x / width) * box.width, box.y + (y / width) * box.width];
  }
}

export const test = base.extend<{ viewer: Viewer }, { viewerOrigin: string }>({
  // A server of its own, because a route would pass the 4 MB of the page through the browser's debugging connection.
  viewerOrigin: [
    // biome-ignore lint/correctness/noEmptyPattern: the runner reads the wanted fixtures from this pattern
    async ({}, use) => {
      const page = readFileSync('build/viewer-page.html');
      const server = createServer((_request, response) => response.setHeader('Content-Type', 'text/html').end(page));
      await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
      await use(`http://localhost:${(server.address() as AddressInfo).port}`);
      server.close();
    },
    { scope: 'worker' },
  ],
  viewer: async ({ page, viewerOrigin }, use) => use(new Viewer(page, viewerOrigin)),
});
