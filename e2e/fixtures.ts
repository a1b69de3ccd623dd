import { type Browser, type BrowserContextOptions, test as base, type Page } from '@playwright/test';
import { Control, startService } from './localService';

export const test = base.extend<{ control: Control; isPlain: boolean }, { service: string }>({
  /** With a service that promises no more than it must. */
  isPlain: [false, { option: true }],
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
  // For every test, also one that plays no fate itself: the test before it may have.
  control: [
    async ({ service, isPlain }, use) => {
      const control = new Control(service);
      await control.post('reset');
      if (isPlain) await control.post('plain');
      await use(control);
    },
    { auto: true },
  ],
});

/** A second person: a browser context of their own. */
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
  return context.newPage();
}

export { expect } from '@playwright/test';
export { Control } from './localService';
