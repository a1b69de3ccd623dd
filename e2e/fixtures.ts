import { type ChildProcess, spawn } from 'node:child_process';
import { type Browser, type BrowserContextOptions, test as base, type Page } from '@playwright/test';

/** Starts a local service on a free port and waits for the address that it prints. */
function startService(): Promise<{ address: string; process: ChildProcess }> {
  const child = spawn(process.execPath, ['--import', 'tsx', 'local-service/main.ts'], {
    env: { ...process.env, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  return new Promise((resolve, reject) => {
    let printed = '';
    child.stdout.on('data', (chunk) => {
      printed += chunk;
      const address = printed.match(/http:\/\/localhost:\d+/)?.[0];
      if (address) resolve({ address, process: child });
    });
    child.once('exit', (code) => reject(new Error(`The local service ended with ${code}: ${printed}`)));
  });
}

export type LogEntry = { n: number; kind: string; name: string; user: string | null; input: unknown; status: number };

/** The local service's calls with which a test plays fate. */
export class Control {
  constructor(readonly address: string) {}

  async get<T>(path: string): Promise<T> {
    return (await fetch(`${this.address}/control/${path}`)).json() as Promise<T>;
  }

  async post<T>(path: string, body: object = {}): Promise<T> {
    const response = await fetch(`${this.address}/control/${path}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
    if (!response.ok) throw new Error(`/control/${path}: ${response.status} ${await response.text()}`);
    return response.json() as Promise<T>;
  }

  log(after = 0): Promise<LogEntry[]> {
    return this.get(`log?after=${after}`);
  }
}

export const test = base.extend<{ control: Control }, { service: string }>({
  service: [
    // biome-ignore lint/correctness/noEmptyPattern: the runner reads the wanted fixtures from this pattern
    async ({}, use) => {
      const { address, process: child } = await startService();
      await use(address);
      child.kill();
    },
    { scope: 'worker' },
  ],
  baseURL: async ({ service }, use) => use(service),
  control: async ({ service }, use) => {
    const control = new Control(service);
    await control.post('reset');
    await use(control);
  },
});

/** A second person: a browser context of their own. */
export async function anotherPerson(
  browser: Browser,
  baseURL: string,
  options: BrowserContextOptions = {},
): Promise<Page> {
  const context = await browser.newContext({
    baseURL,
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    ...options,
  });
  return context.newPage();
}

export { expect } from '@playwright/test';
