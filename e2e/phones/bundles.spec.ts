import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { expect, test } from '../fixtures';
import { serviceSettings } from './serviceSettings';

test.describe.configure({ timeout: 120_000 });

const signIn = ['see', 'Sign in', 'tap', 'Sign in', 'see', 'Maya Lindqvist', 'see', 'Apartment Lease 2026'];
const signOut = ['tap', 'Settings', 'tap', 'Sign Out'];
const services = [
  'Analytics.logEvent',
  'Crashlytics.setUserId',
  'RNSentry.setUser',
  'Braze',
  'FBSettings.initializeSDK',
  'LogRocket',
];
const openDocument = ['tap', 'Apartment Lease 2026', 'see', '[web page]'];

async function walk(platform: string, service: string, steps: string[], settings = {}) {
  const start = ['--import', 'tsx', 'e2e/phones/start.ts', platform, '--service', service];
  const env = { ...process.env, ...settings };
  return (await promisify(execFile)(process.execPath, [...start, ...steps], { env, maxBuffer: 1 << 26 })).stdout;
}

for (const platform of ['android', 'ios']) {
  test(`the ${platform} bundle starts, signs in and out, shows Home and opens a document`, async ({ service }) => {
    const screen = await walk(platform, service, [...signIn, ...signOut, ...signIn, ...openDocument]);
    expect(screen.trim()).toBe('[web page]');
  });

  test(`the ${platform} bundle tells the outside services that its build names, and no token`, async ({ service }) => {
    const told = await walk(platform, service, [...signIn, ...signOut, ...signIn, ...openDocument], serviceSettings);
    for (const name of services) expect(told).toContain(name);
    expect(told).not.toMatch(/eyJ|Bearer|\$2[ab]\$|(code|token)=/);
  });
}
