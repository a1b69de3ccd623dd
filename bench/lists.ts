/*
 * Measures what live changes cost a page that lists many documents, how smoothly that list
 * scrolls, and how long a rename takes to reach a screen. Changes are made through a separate API
 * client of the same user, so the page learns of them only through its live updates. Each
 * measurement therefore waits for the subscription first. Comparing 500 with 5,000 documents shows
 * whether the cost of a change grows with the list.
 */
import { expect, type Page } from '@playwright/test';
import { IconGlyphMap } from '@/ui/icons/iconGlyphMap';
import type { Control } from '../e2e/localService';
import { maya } from '../e2e/people';
import { startAs } from '../e2e/signIn';
import { signInAt } from '../local-service/testing/TestApp';
import { type Bench, inMs, median, spread, type Tools } from './tools';

/**
 * The report's label spells this number out, so change both together.
 */
const RENAMES = 200;
const ROUNDS = 20;
const RENAME = 'mutation ($input: RenameDocumentInput!) { renameDocument(input: $input) { statusCode } }';
const STAR = 'mutation ($input: StarDocumentInput!) { starDocument(input: $input) { statusCode } }';
const COPY = 'mutation ($input: DuplicateDocumentInput!) { duplicateDocument(input: $input) { _id } }';

/**
 * Returns a function that reads the page's CPU time so far, in ms. Chromium counts in seconds from
 * the start, so only the difference between two readings tells what a change cost. Readings of
 * 1.600 and 1.625 s mean 25 ms.
 */
async function workDone(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  return async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    const value = (name: string) => metrics.find((metric) => metric.name === name)?.value ?? 0;
    return (value('ScriptDuration') + value('LayoutDuration') + value('RecalcStyleDuration')) * 1000;
  };
}

/** Waits for the live updates. Changes made earlier would appear only after a reload. */
const untilUpdatesRun = (control: Control, email: string) =>
  expect.poll(() => control.subscriptionsOf(email)).toContain('updateDocumentInfo');

/** Signs in a user with many documents and loads the complete list, as if scrolled to its end. */
export async function openWithDocuments({ openPage, control }: Tools, count: number) {
  const email = `archivist.${count}@fernhill.example`;
  const { _id: personId } = await control.post<{ _id: string }>('people', {
    name: `Archivist ${count}`,
    email,
    documents: count,
    paymentType: 'PREMIUM',
  });
  const page = await openPage();
  // Must be in place before signing in, because the first list query already has to ask for all
  // documents. Requests without this quantity pass unchanged.
  await page.route('**/graphql', async (route) => {
    const body = route
      .request()
      .postData()
      ?.replace(/"minimumQuantity":\d+/, `"minimumQuantity":${count}`);
    await route.continue({ postData: body });
  });
  await startAs(page, email, `Archivist ${count}`);
  await page
    .getByRole('button', { name: /More actions|Actions/ })
    .first()
    .waitFor();
  await untilUpdatesRun(control, email);
  return { page, email, personId };
}

/** Returns the median CPU time (script, style and layout) from a change on the server until the list shows it. */
async function costsOfChanges(tools: Tools, count: number) {
  const { page, email, personId } = await openWithDocuments(tools, count);
  const app = await signInAt(tools.service, email);
  const [{ _id: documentId }] = await app.ownDocuments();
  const work = await workDone(page);
  // Rounds run one after the other, and each change resolves only when the page shows it. The
  // second reading thus includes the work of displaying it.
  const costOf = async (change: (round: number) => Promise<unknown>) => {
    const costs: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      const before = await work();
      await change(round);
      costs.push((await work()) - before);
    }
    return median(costs);
  };
  // Matches exactly, and each name contains its round, so an earlier change can't end the wait too
  // soon.
  const showsName = (name: string) => page.getByText(name, { exact: true }).waitFor();

  const rename = await costOf(async (round) => {
    await app.get(RENAME, { input: { documentId, newDocumentName: `Renamed ${count} ${round}.pdf` } });
    await showsName(`Renamed ${count} ${round}`);
  });
  // Icons are characters of a font, so the star is found as text.
  const starIcon = page.getByText(String.fromCodePoint(IconGlyphMap['basic-starred']));
  const star = await costOf(async (round) => {
    await app.get(STAR, { input: { documentId } });
    // The same mutation sets and removes the star in turn: even rounds wait for it to appear, odd
    // ones for it to vanish. The list must start without a star.
    await starIcon.waitFor({ state: round % 2 === 0 ? 'attached' : 'detached' });
  });
  // Each round adds a copy, so the list is 20 documents longer at the end.
  const arrival = await costOf(async (round) => {
    const newDocumentData = {
      destinationId: personId,
      destinationType: 'PERSONAL',
      documentName: `Arrived ${count} ${round}.pdf`,
    };
    await app.get(COPY, { input: { documentId, newDocumentData } });
    await showsName(`Arrived ${count} ${round}`);
  });
  return { page, rename, star, arrival };
}

async function droppedFrames(page: Page) {
  const box = { x: 180, y: 500 };
  await page.mouse.move(box.x, box.y);
  // Records the time of each frame on `window`, where the second `evaluate` finds it after
  // scrolling.
  await page.evaluate(() => {
    const drawnAt: number[] = [];
    Object.assign(window, { drawnAt });
    const count = (time: number) => {
      drawnAt.push(time);
      requestAnimationFrame(count);
    };
    requestAnimationFrame(count);
  });
  for (let step = 0; step < 200; step += 1) {
    await page.mouse.wheel(0, 400);
    await page.waitForTimeout(16);
  }
  return page.evaluate(() => {
    const { drawnAt } = window as unknown as { drawnAt: number[] };
    // At 60 frames per second, a frame takes about 16.7 ms. A gap of 50 ms spans three, so two
    // were dropped. Shorter gaps than one frame count as none, not as negative.
    const gaps = drawnAt.slice(1).map((time, index) => time - drawnAt[index]);
    return {
      drawn: drawnAt.length,
      dropped: gaps.reduce((sum, gap) => sum + Math.max(0, Math.round(gap / 16.7) - 1), 0),
    };
  });
}

async function renameToOtherScreen({ openPage, service, control }: Tools) {
  const page = await openPage();
  await startAs(page, maya, 'Maya Lindqvist');
  await untilUpdatesRun(control, maya);
  const app = await signInAt(service, maya);
  const [{ _id: documentId }] = await app.ownDocuments();
  const times: number[] = [];
  for (let round = 0; round < RENAMES; round += 1) {
    // Includes the rename request itself, not just the way of the update to the page.
    const started = Date.now();
    const input = { documentId, newDocumentName: `Version ${round}.pdf` };
    await app.get(RENAME, { input });
    await page.getByText(`Version ${round}`, { exact: true }).waitFor();
    times.push(Date.now() - started);
  }
  return spread(times);
}

export const listsBench: Bench = async (tools) => {
  const few = await costsOfChanges(tools, 500);
  // Closes the small list so that it can't compete with the large one, whose page stays open for
  // scrolling.
  await few.page.close();
  const many = await costsOfChanges(tools, 5000);
  const { drawn, dropped } = await droppedFrames(many.page);
  await many.page.close();
  const rename = await renameToOtherScreen(tools);
  tools.report('Lists', {
    'one rename with 500 / 5,000 documents': `${inMs(few.rename)} / ${inMs(many.rename)}`,
    'one star with 500 / 5,000 documents': `${inMs(few.star)} / ${inMs(many.star)}`,
    'one arriving document with 500 / 5,000 documents': `${inMs(few.arrival)} / ${inMs(many.arrival)}`,
    'frames drawn / dropped while scrolling 5,000 documents': `${drawn} / ${dropped}`,
    'from a rename to the other screen, median of 200': rename.median,
    'from a rename to the other screen, worst': rename.worst,
  });
};
