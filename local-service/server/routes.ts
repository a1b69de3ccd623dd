import type { RequestContext } from './RequestContext';
import type { ServiceName } from './services';

export type RestCall<Name extends ServiceName = never> = {
  request: Request;
  call: RequestContext<Name>;
  path: string;
  query: URLSearchParams;
  /** The body as an object; whatever else was sent is refused. */
  readJson<Content extends object>(): Promise<Partial<Content>>;
  readForm(): Promise<FormData>;
  /** What the log shows as the call's input. */
  note(input: unknown): void;
};

export type Route<Name extends ServiceName = never> = {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH';
  /** A path, or with a trailing "*" everything below it. */
  path: string;
  handle: (given: RestCall<Name>) => Response | Promise<Response>;
  /** Which kind of log entry it leaves; some calls are no part of what the app does. */
  kind: 'rest' | 'storage' | 'telemetry' | null;
};

export const matches = (route: Route<ServiceName>, method: string, path: string) =>
  (route.method === method || (route.method === 'GET' && method === 'HEAD')) &&
  (route.path.endsWith('*') ? path.startsWith(route.path.slice(0, -1)) : route.path === path);
