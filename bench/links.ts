/*
 * Opens the same document in two ways, by link and from the list, in alternating rounds of one
 * browser. Alternating spreads a gradual slowdown of the machine over both. An untimed opening
 * comes first, because the service's log of it reveals the document's ID that the link needs.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { DocumentSteps } from '../e2e/documentSteps';
import { maya } from '../e2e/people';
import { startAs } from '../e2e/signIn';
import { type Bench, spread } from './tools';

const ROUNDS = 10;
const name = 'Lisbon Itinerary';

/** Compares opening a document by link in a new tab with reloading the home page and tapping the document. */
export const linksBench: Bench = async ({ service, control, report }) => {
  // Use a persistent profile. Incognito windows would compile all scripts again in each tab.
  const profile = mkdtempSync(join(tmpdir(), 'profile-'));
  const browser = await chromium.launchPersistentContext(profile, {
    executablePath: process.env.CHROMIUM,
    baseURL: service,
    viewport: { width: 375, height: 812 },
    hasTouch: true,
  });
  const page = await browser.newPage();
  await startAs(page, maya, 'Maya Lindqvist');
  await new DocumentSteps(page).open(name);
  // Takes the latest entry, which belongs to the opening just made.
  const asked = (await control.log()).findLast((entry) => entry.name === 'document')?.input;
  const { documentId } = asked as { documentId: string };

  const [byLink, byTap]: number[][] = [[], []];
  for (let round = 0; round < ROUNDS; round += 1) {
    const tab = await browser.newPage();
    let started = performance.now();
    // Returns as soon as the navigation is committed, so that the wait for the open document
    // covers the loading.
    await tab.goto(`/viewer/${documentId}?transitions=off`, { waitUntil: 'commit' });
    await new DocumentSteps(tab).expectOpen();
    byLink.push(performance.now() - started);
    await tab.close();

    started = performance.now();
    await page.reload({ waitUntil: 'commit' });
    await new DocumentSteps(page).open(name);
    byTap.push(performance.now() - started);
  }
  // Close the browser first, because it still uses the profile folder.
  await browser.close();
  rmSync(profile, { recursive: true, force: true });
  // The ratio compares totals, so slow rounds count in full, unlike in the medians. Totals of 6 s
  // and 8 s give 0.75: the link is faster.
  const sum = (times: number[]) => times.reduce((total, time) => total + time, 0);
  report('Links', {
    'link in a new tab to the first page, median': spread(byLink).median,
    'reload of home and a tap to the first page, median': spread(byTap).median,
    'the former / the latter': (sum(byLink) / sum(byTap)).toFixed(2),
  });
};
