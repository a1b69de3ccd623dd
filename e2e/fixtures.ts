import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  test as base,
  type Page,
} from '@playwright/test';
import { Control, startService } from './localService';

/**
 * Browser contexts of second users. The runner would keep them open for all further tests of the worker, whose log and
 * planned faults they would disturb.
 */
const contexts: BrowserContext[] = [];

export const test = base.extend<{ control: Control; isPlain: boolean }, { service: string }>({
  /** Runs the test with all limitations of real backends. */
  isPlain: [false, { option: true }],
  service: [
    // biome-ignore lint/correctness/noEmptyPattern: the runner reads the wanted fixtures from this pattern
    async ({}, use) => {
      const { url, process: child } = await startService();
      await use(url);
      child.kill();
    },
    { scope: 'worker' },
  ],
  baseURL: async ({ service }, use) => use(service),
  // Runs before every test, because the previous one may have left planned faults.
  control: [
    async ({ service, isPlain }, use) => {
      const control = new Control(service);
      await control.post('reset');
      if (isPlain) await control.post('plain');
      await use(control);
      await Promise.all(contexts.splice(0).map((context) => context.close()));
    },
    { auto: true },
  ],
});

/** Opens a page for a second user, in a separate browser context. */
export async function secondUser(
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
  contexts.push(context);
  return context.newPage();
}

export { expect } from '@playwright/test';
export { Control } from './localService';
