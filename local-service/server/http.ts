import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline, Readable } from 'node:stream';
import type { ReadableStream as NodeReadableStream } from 'node:stream/web';

export const originOf = ({ headers }: IncomingMessage) => `http://${headers.host ?? 'localhost'}`;

export const isLocal = (origin: string) => /^http:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/.test(origin);

/** Anybody may let a name of their own lead to this machine: their page would then pass for one of ours. */
export const hasOwnHost = ({ headers }: IncomingMessage) =>
  /^(localhost|[\d.]+|\[[\da-f:.]+\])(:\d+)?$/i.test(headers.host ?? 'localhost');

const isOwnPage = (request: IncomingMessage) =>
  isLocal(request.headers.origin ?? '') || request.headers.origin === originOf(request);

/** Nothing else keeps a page from elsewhere from opening a live connection. Phones name the service itself. */
export const isFromOutside = (request: IncomingMessage) =>
  !hasOwnHost(request) || (request.headers.origin !== undefined && !isOwnPage(request));

/**
 * Pages on this machine (the app under development, on its own port) may call everything, also with the provider's
 * cookie. Others, among them the sandboxed viewer, whose origin is "null", get the files of which they know the address.
 */
export function allowOrigins(request: IncomingMessage, response: ServerResponse, isForOwnPagesOnly: boolean) {
  const { headers, url = '' } = request;
  response.setHeader('Vary', 'Origin');
  if (isOwnPage(request)) {
    response.setHeader('Access-Control-Allow-Origin', headers.origin ?? '');
    response.setHeader('Access-Control-Allow-Credentials', 'true');
  } else if (url.startsWith('/storage/') && !isForOwnPagesOnly) response.setHeader('Access-Control-Allow-Origin', '*');
  else return;
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, PATCH, DELETE, OPTIONS');
  response.setHeader('Access-Control-Allow-Headers', headers['access-control-request-headers'] ?? '*');
  response.setHeader('Access-Control-Max-Age', '7200');
}

/** The request as the standard class, which also reads multipart forms. */
export function toRequest(message: IncomingMessage, body: Readable = message): Request {
  const hasBody = message.method !== 'GET' && message.method !== 'HEAD';
  return new Request(`${originOf(message)}${message.url}`, {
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
  // Ends with an error when the listener goes away, which is how such a stream always ends.
  pipeline(Readable.fromWeb(response.body as NodeReadableStream), to, () => {});
}

/** Breaks off in the middle: a request that gets no answer at all is sent again by the browser itself. */
export const abortResponse = (response: ServerResponse) => void response.write(' ', () => response.destroy());

/** Server-sent events for as long as somebody listens. */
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
