/*
 * Starts one real service for all tests and checks from outside which origins and hosts it
 * accepts, and that malformed WebSocket requests don't bring it down. It uses Node's own client
 * and raw sockets, because `fetch` doesn't let a caller set headers such as `Host` freely.
 */
import { request } from 'node:http';
import { connect } from 'node:net';
import { text } from 'node:stream/consumers';
import { TestService } from '../testing/TestApp';

let running: TestService;
beforeAll(async () => {
  running = await TestService.start();
});
afterAll(() => running.service.close());

/**
 * Resolves to the status and the allowed origin, which is undefined if that header is missing.
 */
const ask = (path: string, headers: Record<string, string>) =>
  new Promise<(string | number | undefined)[]>((resolve, reject) => {
    const call = request(`${running.url}${path}`, { headers }, (answer) => {
      // Discards the body, as an unread answer would keep its connection busy.
      answer.resume();
      resolve([answer.statusCode, answer.headers['access-control-allow-origin']]);
    });
    call.on('error', reject).end();
  });

const people = '/control/people';
const picture = '/storage/resources/none';

test.each([
  ['the app in development', people, { origin: 'http://localhost:8301' }, [200, 'http://localhost:8301']],
  ['another website', people, { origin: 'https://else.example' }, [403, undefined]],
  ['another website', '/identity/authorize', { origin: 'https://else.example' }, [400, undefined]],
  ['a website whose host name leads here', people, { host: 'else.example' }, [403, undefined]],
  ['the viewer frame', people, { origin: 'null' }, [403, undefined]],
  ['the viewer frame', picture, { origin: 'null' }, [404, '*']],
])('checks the origin of a request from %s to %s', async (_who, path, headers, expected) => {
  expect(await ask(path, headers)).toEqual(expected);
});

test.each(['//', 'http://['])('survives a WebSocket to %s', async (path) => {
  const socket = connect(Number(new URL(running.url).port), '127.0.0.1');
  const headers = ['Host: localhost', 'Connection: Upgrade', 'Upgrade: websocket'];
  socket.write(`GET ${path} HTTP/1.1\r\n${headers.join('\r\n')}\r\n\r\n`);
  // The service must close the socket without writing anything. The next line proves that it still
  // answers.
  expect(await text(socket)).toBe('');
  expect((await ask(people, {}))[0]).toBe(200);
});
