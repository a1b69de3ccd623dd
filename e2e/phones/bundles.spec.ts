import { execFile } from 'node:child_process';
import { cpSync, mkdirSync } from 'node:fs';
import { dirname } from 'node:path';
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
const openDocument = ['tap', 'Apartment Lease 2026', 'see', 'Page 1 of 3'];
const back = ['tap', 'Back', 'see', 'Upload'];

const makeFolder = ['tap', 'New Folder', 'type', 'Plans', 'see', '[Plans]', 'tap', 'Create'];
const seeFolder = ['see', 'More actions for folder Plans'];

/** Escaped wherever it is part of an address, and nowhere else. */
const title = 'Übung 50 % #1 – Plan';
const upload = (file: string) => ['choose', file, 'tap', 'Upload', 'tap', 'Upload file'];
const openUploaded = ['see', `More actions for ${title}`, 'tap', title, 'see', 'Page 1 of 2'];
const download = ['tap', 'More', 'tap', 'Download', 'find', 'Übung 50 _ _1 – Plan.pdf'];

async function walk(platform: string, service: string, steps: string[], settings = {}) {
  const start = ['--import', 'tsx', 'e2e/phones/start.ts', platform, '--service', service];
  const env = { ...process.env, ...settings };
  return (
    await promisify(execFile)(process.execPath, [...start, ...steps], { env, maxBuffer: 1 << 26, timeout: 115_000 })
  ).stdout;
}

for (const platform of ['android', 'ios']) {
  test(`the ${platform} bundle signs in and out, uploads a file, opens it and hands it out`, async ({
    service,
  }, testInfo) => {
    const file = testInfo.outputPath(`${title}.pdf`);
    mkdirSync(dirname(file), { recursive: true });
    cpSync('e2e/documents/commented-cropped-turned.pdf', file);
    const ownFile = [...makeFolder, ...seeFolder, ...upload(file), ...openUploaded, ...download, ...back];
    const shown = ['see', 'Page 1 of 2'];
    const fromOutside = ['share', file, ...shown, ...back, 'open', file, ...shown];
    await walk(platform, service, [...signIn, ...signOut, ...signIn, ...ownFile, ...fromOutside]);
  });

  test(`the ${platform} bundle tells the outside services that its build names, and no token`, async ({ service }) => {
    const told = await walk(platform, service, [...signIn, ...signOut, ...signIn, ...openDocument], serviceSettings);
    for (const name of services) expect(told).toContain(name);
    expect(told).not.toMatch(/eyJ|Bearer|\$2[ab]\$|(code|token)=/);
  });
}
