import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline, Readable } from 'node:stream';
import type { ReadableStream as NodeReadableStream } from 'node:stream/web';

export const originOf = ({ headers }: IncomingMessage) => `http://${headers.host ?? 'localhost'}`;

/** Throws if the client didn't send a valid path. */
export const urlOf = (message: IncomingMessage) => new URL(`${originOf(message)}${message.url}`);

/** True for errors of `urlOf` and `decodeURIComponent`. */
export const isBadUrl = (error: unknown) =>
  error instanceof URIError || (error as NodeJS.ErrnoException).code === 'ERR_INVALID_URL';

export const isLocal = (origin: string) => /^http:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/.test(origin);

/** Prevents DNS rebinding: another website's domain could point to this machine and pass as a local page. */
export const hasOwnHost = ({ headers }: IncomingMessage) =>
  /^(localhost|[\d.]+|\[[\da-f:.]+\])(:\d+)?$/i.test(headers.host ?? 'localhost');

const isOwnPage = (request: IncomingMessage) =>
  isLocal(request.headers.origin ?? '') || request.headers.origin === originOf(request);

/**
 * WebSockets aren't subject to CORS, so reject connections from other websites here. Phones use the service's own
 * address.
 */
export const isFromOutside = (request: IncomingMessage) =>
  !hasOwnHost(request) || (request.headers.origin !== undefined && !isOwnPage(request));

/**
 * Local pages, such as the app's dev server, may call everything, even with cookies. All others, such as the sandboxed
 * viewer with its origin "null", may only access stored files.
 */
export function allowOrigins(request: IncomingMessage, response: ServerResponse, isForOwnPagesOnly: boolean) {
  const { headers, url = '' } = request;
  response.setHeader('Vary', 'Origin');
  if (isOwnPage(request)) {
    response.setHeader('Access-Control-Allow-Origin', headers.origin ?? '');
    response.setHeader('Access-Control-Allow-Credentials', 'true');
    // The app dates changes by this clock.
    response.setHeader('Access-Control-Expose-Headers', 'Date');
  } else if (url.startsWith('/storage/') && !isForOwnPagesOnly) response.setHeader('Access-Control-Allow-Origin', '*');
  else return;
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, PATCH, DELETE, OPTIONS');
  response.setHeader('Access-Control-Allow-Headers', headers['access-control-request-headers'] ?? '*');
  response.setHeader('Access-Control-Max-Age', '7200');
}

/** Converts to a standard `Request`, which can parse multipart forms. */
export function toRequest(message: IncomingMessage, body: Readable = message): Request {
  const hasBody = message.method !== 'GET' && message.method !== 'HEAD';
  return new Request(urlOf(message), {
    method: message.method,
    headers: Object.entries(message.headers).map(([name, value]): [string, string] => [name, String(value)]),
    body: hasBody ? (Readable.toWeb(body) as BodyInit) : undefined,
    duplex: 'half',
  } as RequestInit);
}

export async function sendResponse(response: Response, to: ServerResponse) {
  to.statusCode = response.status;
  response.headers.forEach((value, name) => {
    to.setHeader(name, value);
  });
  const isStream = response.headers.get('content-type')?.startsWith('text/event-stream');
  if (!isStream || !response.body) return void to.end(Buffer.from(await response.arrayBuffer()));
  to.flushHeaders();
  // Ignore the error: event streams always end with one, when the client disconnects.
  pipeline(Readable.fromWeb(response.body as NodeReadableStream), to, () => {});
}

/** Sends one byte, then closes the connection. Browsers silently retry a request that got no response at all. */
export const abortResponse = (response: ServerResponse) => void response.write(' ', () => response.destroy());

/** Returns a response with server-sent events. Unsubscribes when the client disconnects. */
export function eventStream(listen: (send: (message: object) => void) => () => void): Response {
  let stop = () => {};
  const body = new ReadableStream<Uint8Array>({
    start(controller) {
      const write = (text: string) => controller.enqueue(new TextEncoder().encode(text));
      write(': open\n\n');
      stop = listen((message) => write(`data: ${JSON.stringify(message)}\n\n`));
    },
    cancel: () => stop(),
  });
  return new Response(body, { headers: { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' } });
}

export const json = (content: unknown, status = 200) => Response.json(content ?? null, { status });
export const html = (content: string, status = 200) =>
  new Response(content, { status, headers: { 'Content-Type': 'text/html; charset=utf-8' } });
