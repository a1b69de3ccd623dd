import { type Browser, type BrowserContextOptions, chromium, type Page } from '@playwright/test';
import { Control, startService } from '../e2e/localService';

export interface Tools {
  /** URL of a separate local service for this run. */
  service: string;
  control: Control;
  browser: Browser;
  openPage(options?: BrowserContextOptions): Promise<Page>;
  report(title: string, figures: Record<string, string | number>): void;
}

export type Bench = (tools: Tools) => Promise<void>;

/** esbuild wraps functions in calls of `__name`, even those that run in the page, where it doesn't exist. */
export const nameFunctions = 'globalThis.__name = (value) => value';

export async function withTools(work: (tools: Tools) => Promise<void>) {
  const { url, process: child } = await startService();
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  const openPage = async (options: BrowserContextOptions = {}) => {
    const phone = { baseURL: url, viewport: { width: 375, height: 812 }, hasTouch: true };
    const page = await (await browser.newContext({ ...phone, ...options })).newPage();
    await page.addInitScript(nameFunctions);
    return page;
  };
  const report = (title: string, figures: Record<string, string | number>) => {
    console.log(`\n${title}`);
    for (const [name, figure] of Object.entries(figures)) console.log(`  ${name.padEnd(52)} ${figure}`);
  };
  try {
    await work({ service: url, control: new Control(url), browser, openPage, report });
  } finally {
    await browser.close();
    child.kill();
  }
}

export async function timeOf(work: () => Promise<unknown>): Promise<number> {
  const started = performance.now();
  await work();
  return performance.now() - started;
}

/** NaN stands for a timeout and is sorted last. */
export const median = (times: number[]) =>
  [...times].sort((a, b) => (a || Infinity) - (b || Infinity))[Math.floor(times.length / 2)];

export const inMs = (milliseconds: number) => `${Math.round(milliseconds)} ms`;

export const spread = (times: number[]) => ({ median: inMs(median(times)), worst: inMs(Math.max(...times)) });

/** Formats the app's time, the time of plain requests, and their ratio. */
export const compared = (app: number, plain: number) =>
  `${inMs(app)} / ${inMs(plain)} = ${(app / Math.max(plain, 1)).toFixed(1)}`;
