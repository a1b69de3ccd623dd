/*
 * Connects HTTP paths with the services that operate the app. Remote configuration can be read
 * once or followed as an event stream, push messages are followed per listener, reports end up in
 * the log of `faults`, and external pages come from the table of `infoPage`. The handlers keep no
 * state of their own.
 */
import { fail } from '../database/errors';
import { eventStream, html, json } from '../server/http';
import type { Route } from '../server/routes';
import { infoPage } from './infoPages';

type Report = { source?: string; name?: string; attributes?: unknown };

/** Endpoints for operating the app: remote configuration, reports, external pages. */
export const operatorRoutes: Route<'push' | 'faults' | 'remoteConfiguration'>[] = [
  {
    method: 'GET',
    path: '/remote-config',
    kind: null,
    handle: ({ call }) => json(call.service.remoteConfiguration.all()),
  },
  {
    method: 'GET',
    path: '/remote-config/events',
    kind: null,
    handle: ({ call }) => eventStream((send) => call.service.remoteConfiguration.listen(send)),
  },
  {
    method: 'GET',
    path: '/push/*',
    kind: null,
    // The rest of the path names whose messages to follow: `/push/abc` listens for `abc`.
    handle: ({ call, path }) => eventStream((send) => call.service.push.listen(path.slice('/push/'.length), send)),
  },
  {
    method: 'POST',
    path: '/telemetry',
    kind: null,
    handle: async ({ readJson, call }) => {
      const sent = (await readJson()) as Report | Report[];
      // The body may be one report or a list of them; both become a flat list here.
      for (const { source, name = '', attributes } of [sent].flat()) {
        call.service.faults.log({
          kind: 'telemetry',
          name,
          user: call.email,
          input: { source, attributes },
          status: 200,
        });
      }
      return json({ done: true });
    },
  },
  {
    method: 'GET',
    path: '/pages/*',
    kind: 'rest',
    // `fail` throws, so `html` only ever receives a finished page.
    handle: ({ path }) => html(infoPage(path.slice('/pages/'.length)) ?? fail('not_found')),
  },
];
