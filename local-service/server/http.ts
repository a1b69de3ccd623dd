import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline, Readable } from 'node:stream';
import type { ReadableStream as NodeReadableStream } from 'node:stream/web';

export const originOf = ({ headers }: IncomingMessage) => `http://${headers.host ?? 'localhost'}`;

const isLocal = (origin: string) => /^http:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/.test(origin);

/**
 * Pages on this machine (the app under development, on its own port) may also send the provider's cookie; others,
 * among them the sandboxed viewer, whose origin is "null", get by with tokens and signed addresses.
 */
export function allowOrigins({ headers }: IncomingMessage, response: ServerResponse) {
  const origin = headers.origin ?? '';
  response.setHeader('Vary', 'Origin');
  response.setHeader('Access-Control-Allow-Origin', isLocal(origin) ? origin : '*');
  if (isLocal(origin)) response.setHeader('Access-Control-Allow-Credentials', 'true');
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
