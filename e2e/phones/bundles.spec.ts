import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { expect, test } from '../fixtures';

const signIn = ['see', 'Sign in', 'tap', 'Sign in', 'see', 'Maya Lindqvist', 'see', 'Apartment Lease 2026'];
const signOut = ['tap', 'Settings', 'tap', 'Sign Out'];
const openDocument = ['tap', 'Apartment Lease 2026', 'see', '[web page]'];

for (const platform of ['android', 'ios']) {
  test(`the ${platform} bundle starts, signs in and out, shows Home and opens a document`, async ({ service }) => {
    const start = ['--import', 'tsx', 'e2e/phones/start.ts', platform, '--service', service];
    const steps = [...signIn, ...signOut, ...signIn, ...openDocument];
    const { stdout } = await promisify(execFile)(process.execPath, [...start, ...steps]);
    expect(stdout.trim()).toBe('[web page]');
  });
}
