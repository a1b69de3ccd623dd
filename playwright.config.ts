import { defineConfig } from '@playwright/test';

export default defineConfig<{ isPlain: boolean }>({
  testDir: 'e2e',
  fullyParallel: true,
  workers: process.env.CI ? 4 : 3,
  timeout: 60_000,
  // A journey may be quicker than any person where the machine is busy. The list names what needed another try.
  retries: process.env.CI ? 1 : 0,
  expect: { timeout: 10_000 },
  reporter: [['list']],
  projects: [
    { name: 'journeys' },
    // Some of them again, with a service that promises no more than it must.
    { name: 'plain', grep: /@plain/, use: { isPlain: true } },
  ],
  use: {
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    permissions: ['clipboard-read', 'clipboard-write'],
    launchOptions: { executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium-headless-shell' },
    // The pages themselves are kept as they were: pictures of every frame would take more of the machine than the app does.
    trace: { mode: 'retain-on-failure', screenshots: false },
  },
});
