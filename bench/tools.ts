import { type Browser, type BrowserContextOptions, chromium, type Page } from '@playwright/test';
import { Control, startService } from '../e2e/localService';

export interface Tools {
  /** Address of a local service of this run's own. */
  service: string;
  control: Control;
  browser: Browser;
  openPage(options?: BrowserContextOptions): Promise<Page>;
  report(title: string, figures: Record<string, string | number>): void;
}

export type Bench = (tools: Tools) => Promise<void>;

export async function withTools(work: (tools: Tools) => Promise<void>) {
  const { address, process: child } = await startService();
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  const openPage = async (options: BrowserContextOptions = {}) =>
    (
      await browser.newContext({ baseURL: address, viewport: { width: 375, height: 812 }, hasTouch: true, ...options })
    ).newPage();
  const report = (title: string, figures: Record<string, string | number>) => {
    console.log(`\n${title}`);
    for (const [name, figure] of Object.entries(figures)) console.log(`  ${name.padEnd(52)} ${figure}`);
  };
  try {
    await work({ service: address, control: new Control(address), browser, openPage, report });
  } finally {
    await browser.close();
    child.kill();
  }
}

export const inMs = (milliseconds: number) => `${Math.round(milliseconds)} ms`;

export function spread(times: number[]) {
  const sorted = [...times].sort((a, b) => a - b);
  return { median: inMs(sorted[Math.floor(sorted.length / 2)]), worst: inMs(sorted[sorted.length - 1]) };
}
