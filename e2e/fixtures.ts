import { type BrowserContext, type BrowserContextOptions, test as base, type Page } from '@playwright/test';
import { Control, startService } from './localService';

/** Opens another browser, for a second user or device. */
export type OpenBrowser = (options?: BrowserContextOptions) => Promise<Page>;

export const test = base.extend<{ control: Control; isPlain: boolean; openBrowser: OpenBrowser }, { service: string }>({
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
    },
    { auto: true },
  ],
  openBrowser: async ({ browser, baseURL }, use) => {
    const contexts: BrowserContext[] = [];
    await use(async (options = {}) => {
      const phone = { viewport: { width: 375, height: 812 }, hasTouch: true };
      const context = await browser.newContext({ baseURL, ...phone, ...options });
      contexts.push(context);
      return context.newPage();
    });
    // The runner would keep them open for all further tests of the worker, whose log and planned faults they would
    // disturb.
    await Promise.all(contexts.map((context) => context.close()));
  },
});

export { expect } from '@playwright/test';
export { Control } from './localService';
