import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { expect, test } from '../fixtures';

/** The whole list of steps that start.ts takes; resolves to what stands on the screen at the end. */
async function walkOnPhone(platform: string, service: string, ...steps: string[]) {
  const { stdout } = await promisify(execFile)(process.execPath, [
    '--import',
    'tsx',
    'e2e/phones/start.ts',
    platform,
    '--service',
    service,
    ...steps,
  ]);
  return stdout;
}

for (const platform of ['android', 'ios']) {
  test(`the ${platform} bundle starts, signs in and shows Home`, async ({ service }) => {
    const screen = await walkOnPhone(
      platform,
      service,
      'see',
      'Sign in',
      'tap',
      'Sign in',
      'see',
      'Apartment Lease 2026',
    );
    expect(screen).toContain('Maya Lindqvist');
    // Marks what lies under the system's bar.
    expect(screen).not.toContain('!');
  });
}
