import { availableParallelism, totalmem } from 'node:os';
import { defineConfig } from '@playwright/test';

/** Each worker runs a browser, a service and the runner: more than one core's work, and up to this much memory. */
const [CORES_PER_WORKER, BYTES_PER_WORKER] = [4 / 3, 3e9];
const room = Math.min(availableParallelism() / CORES_PER_WORKER, totalmem() / BYTES_PER_WORKER);

/** Runs tests with a backend that lacks optional features. */
const plain = { name: 'plain', use: { isPlain: true } };

export default defineConfig<{ isPlain: boolean }>({
  testDir: 'e2e',
  fullyParallel: true,
  workers: Math.max(1, Math.floor(room)),
  timeout: 60_000,
  // On a busy machine, a test may act before the app is ready. The report lists tests that needed a retry.
  retries: process.env.CI ? 2 : 0,
  expect: { timeout: 10_000 },
  reporter: [['list']],
  projects: process.env.PLAIN
    ? [plain]
    : [
        // First, because these tests are the longest: at the end, most workers would wait for the last of them.
        { ...plain, grep: /@plain/ },
        { name: 'journeys' },
      ],
  use: {
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    permissions: ['clipboard-read', 'clipboard-write'],
    launchOptions: {
      executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium-headless-shell',
      // No optimizing compilers for scripts: pages close before their work pays off.
      args: ['--js-flags=--no-turbofan --no-maglev'],
    },
    // Recording every test would need 40 % more CPU. To see what a test did, run it with `--trace on`.
    trace: { mode: 'on-first-retry', screenshots: false },
  },
});
