/*
 * Runs the local service as a child process and talks to its test endpoints over HTTP.
 * `startService` hands back the URL that `Control` is built with, and the child, which stays the
 * caller's to stop.
 */
import { type ChildProcess, spawn } from 'node:child_process';

/** Starts a local service on a free port. Resolves once it has printed its URL. */
export function startService(): Promise<{ url: string; process: ChildProcess }> {
  // The path of `main.ts` is relative, so the caller's working directory must contain
  // `local-service`. Errors go straight to the parent's stderr, while stdout is piped because the
  // URL is read from it.
  const child = spawn(process.execPath, ['--import', 'tsx', 'local-service/main.ts'], {
    env: { ...process.env, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  return new Promise((resolve, reject) => {
    let printed = '';
    child.stdout.on('data', (chunk) => {
      // Output arrives in chunks, so the match runs on everything printed so far.
      printed += chunk;
      const url = printed.match(/http:\/\/localhost:\d+/)?.[0];
      if (url) resolve({ url, process: child });
    });
    // Once the promise has resolved, a later exit changes nothing, because a promise settles once.
    child.once('exit', (code) => reject(new Error(`The local service ended with ${code}: ${printed}`)));
  });
}

export type LogEntry = { n: number; kind: string; name: string; user: string | null; input: unknown; status: number };

/** Client for the local service's test endpoints. */
export class Control {
  constructor(readonly url: string) {}

  async get<T>(path: string): Promise<T> {
    return (await fetch(`${this.url}/control/${path}`)).json() as Promise<T>;
  }

  async post<T>(path: string, body: object = {}): Promise<T> {
    const response = await fetch(`${this.url}/control/${path}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
    if (!response.ok) throw new Error(`/control/${path}: ${response.status} ${await response.text()}`);
    return response.json() as Promise<T>;
  }

  /** Returns the fields that the user's app is subscribed to. */
  async subscriptionsOf(person: string): Promise<string[]> {
    const connections = await this.get<{ email: string; subscriptions: string[] }[]>('connections');
    // Somebody without a connection yields an empty list, so a poll keeps waiting instead of
    // failing.
    return connections.find(({ email }) => email === person)?.subscriptions.sort() ?? [];
  }

  log(after = 0): Promise<LogEntry[]> {
    return this.get(`log?after=${after}`);
  }
}
