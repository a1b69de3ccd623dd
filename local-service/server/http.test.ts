import { request } from 'node:http';
import { TestService } from '../testing/TestApp';

let running: TestService;
beforeAll(async () => {
  running = await TestService.start();
});
afterAll(() => running.service.close());

const ask = (path: string, headers: Record<string, string>) =>
  new Promise<(string | number | undefined)[]>((resolve, reject) => {
    const call = request(`${running.address}${path}`, { headers }, (answer) => {
      answer.resume();
      resolve([answer.statusCode, answer.headers['access-control-allow-origin']]);
    });
    call.on('error', reject).end();
  });

const people = '/control/people';
const picture = '/storage/resources/none';

test.each([
  ['the app under development', people, { origin: 'http://localhost:8301' }, [200, 'http://localhost:8301']],
  ['a page from elsewhere', people, { origin: 'https://else.example' }, [403, undefined]],
  ['a page from elsewhere', '/identity/authorize', { origin: 'https://else.example' }, [400, undefined]],
  ['a page whose name leads here', people, { host: 'else.example' }, [403, undefined]],
  ['the frame of the viewer', people, { origin: 'null' }, [403, undefined]],
  ['the frame of the viewer', picture, { origin: 'null' }, [404, '*']],
])('answers %s about %s', async (_who, path, headers, expected) => {
  expect(await ask(path, headers)).toEqual(expected);
});
