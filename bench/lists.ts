import type { Page } from '@playwright/test';
import type { Control } from '../e2e/localService';
import { startAs } from '../e2e/signIn';
import { signInAt } from '../local-service/testing/TestApp';
import { type Bench, inMs, spread, type Tools } from './tools';

const RENAMES = 200;
const RENAME = 'mutation ($input: RenameDocumentInput!) { renameDocument(input: $input) { statusCode } }';
const FIRST = `query ($input: GetPersonalWorkspaceDocumentsInput!) {
  getDocuments(input: $input) { documents { _id name } }
}`;

async function workDone(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  return async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    const value = (name: string) => metrics.find((metric) => metric.name === name)?.value ?? 0;
    return (value('ScriptDuration') + value('LayoutDuration') + value('RecalcStyleDuration')) * 1000;
  };
}

/** What is renamed before live updates run shows only with the next load. */
async function untilUpdatesRun(page: Page, control: Control, email: string) {
  type Connections = { email: string; subscriptions: string[] }[];
  const isFollowing = (connections: Connections) =>
    connections.some((one) => one.email === email && one.subscriptions.includes('updateDocumentInfo'));
  while (!isFollowing(await control.get<Connections>('connections'))) await page.waitForTimeout(50);
}

/** Somebody whose whole list lies in the app, as after scrolling to its end. */
async function openWithDocuments({ openPage, control }: Tools, count: number) {
  const email = `archivist.${count}@fernhill.example`;
  await control.post('people', { name: `Archivist ${count}`, email, documents: count, paymentType: 'PREMIUM' });
  const page = await openPage();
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
  await untilUpdatesRun(page, control, email);
  return { page, email };
}

/** The script, style and layout work of the page from one rename by the service to the changed row. */
async function costOfRename(tools: Tools, count: number) {
  const { page, email } = await openWithDocuments(tools, count);
  const app = await signInAt(tools.service, email);
  const { getDocuments } = await app.get<{ getDocuments: { documents: { _id: string }[] } }>(FIRST, {
    input: { tab: 'MY_DOCUMENT', query: { minimumQuantity: 1 } },
  });
  const work = await workDone(page);
  const costs: number[] = [];
  for (let round = 0; round < 20; round += 1) {
    const newDocumentName = `Renamed ${count} ${round}.pdf`;
    const before = await work();
    await app.get(RENAME, { input: { documentId: getDocuments.documents[0]._id, newDocumentName } });
    await page.getByText(`Renamed ${count} ${round}`, { exact: true }).waitFor();
    costs.push((await work()) - before);
  }
  return { page, cost: costs.sort((a, b) => a - b)[10] };
}

async function droppedFrames(page: Page) {
  const box = { x: 180, y: 500 };
  await page.mouse.move(box.x, box.y);
  // As text: compiled functions call a helper that the page doesn't have.
  await page.evaluate(`
    window.drawnAt = [];
    requestAnimationFrame(function count(time) {
      window.drawnAt.push(time);
      requestAnimationFrame(count);
    });
  `);
  for (let step = 0; step < 200; step += 1) {
    await page.mouse.wheel(0, 400);
    await page.waitForTimeout(16);
  }
  return page.evaluate(() => {
    const { drawnAt } = window as unknown as { drawnAt: number[] };
    const gaps = drawnAt.slice(1).map((time, index) => time - drawnAt[index]);
    return {
      drawn: drawnAt.length,
      dropped: gaps.reduce((sum, gap) => sum + Math.max(0, Math.round(gap / 16.7) - 1), 0),
    };
  });
}

async function renameToOtherScreen({ openPage, service, control }: Tools) {
  const email = 'maya.lindqvist@fernhill.example';
  const page = await openPage();
  await startAs(page, email, 'Maya Lindqvist');
  await untilUpdatesRun(page, control, email);
  const app = await signInAt(service, email);
  const { getDocuments } = await app.get<{ getDocuments: { documents: { _id: string }[] } }>(FIRST, {
    input: { tab: 'MY_DOCUMENT', query: { minimumQuantity: 1 } },
  });
  const times: number[] = [];
  for (let round = 0; round < RENAMES; round += 1) {
    const started = Date.now();
    const input = { documentId: getDocuments.documents[0]._id, newDocumentName: `Version ${round}.pdf` };
    await app.get(RENAME, { input });
    await page.getByText(`Version ${round}`, { exact: true }).waitFor();
    times.push(Date.now() - started);
  }
  return spread(times);
}

export const listsBench: Bench = async (tools) => {
  const few = await costOfRename(tools, 500);
  await few.page.close();
  const many = await costOfRename(tools, 5000);
  const { drawn, dropped } = await droppedFrames(many.page);
  await many.page.close();
  const rename = await renameToOtherScreen(tools);
  tools.report('Lists', {
    'one rename with 500 documents (script and layout)': inMs(few.cost),
    'one rename with 5,000 documents': inMs(many.cost),
    'frames drawn / dropped while scrolling 5,000 documents': `${drawn} / ${dropped}`,
    'from a rename to the other screen, median of 200': rename.median,
    'from a rename to the other screen, worst': rename.worst,
  });
};
