import type { RequestContext } from './RequestContext';
import type { ServiceName } from './services';

export type RestCall<Name extends ServiceName = never> = {
  request: Request;
  call: RequestContext<Name>;
  path: string;
  query: URLSearchParams;
  /** Resolves to the parsed body. Throws if it isn't a JSON object. */
  readJson<Content extends object>(): Promise<Partial<Content>>;
  readForm(): Promise<FormData>;
  /** Sets the input shown in the log. */
  note(input: unknown): void;
};

export type Route<Name extends ServiceName = never> = {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH';
  /** A trailing "*" matches all paths that start like this. */
  path: string;
  handle: (given: RestCall<Name>) => Response | Promise<Response>;
  /** Kind of log entry, or null if the request isn't logged. */
  kind: 'rest' | 'storage' | 'telemetry' | null;
};

export const matches = (route: Route<ServiceName>, method: string, path: string) =>
  (route.method === method || (route.method === 'GET' && method === 'HEAD')) &&
  (route.path.endsWith('*') ? path.startsWith(route.path.slice(0, -1)) : route.path === path);
