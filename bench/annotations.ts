/*
 * Times how long a document takes to open, how soon one user's strokes reach another user's
 * screen, and how a document with thousands of stored annotations behaves. Real browser windows do
 * the work, while bulk annotations are sent over a socket, bypassing the browser. The steps build
 * on each other: the strokes count on exactly three annotations in the shared document, so they
 * run before it is filled. Times taken inside the page are subtracted from times taken here, so
 * both sides must share one clock.
 */
import type { Page } from '@playwright/test';
import { DocumentSteps, shared, sharedId } from '../e2e/documentSteps';
import { ingrid, maya } from '../e2e/people';
import { startAs } from '../e2e/signIn';
import { signInAt } from '../local-service/testing/TestApp';
import { type Bench, inMs, spread, type Tools } from './tools';

/**
 * The labels of the report spell out these four numbers, so change them together.
 */
const OPENINGS = 10;
const STROKES = 200;
const STORED = 5000;
const FEW = 50;
/** Latency of each request in ms, similar to a mobile network. */
const DELAY = 150;
/**
 * The name finds the document in the list and the ID addresses it on the socket, so both must
 * belong to the same document.
 */
const emptier = { name: 'Exhibition Catalogue – Proofs', id: '65f0a1b2c3d4000000000045' };

async function openWindow({ openPage }: Tools, email: string, workspace: string) {
  const page = await openPage();
  await startAs(page, email, workspace);
  return new DocumentSteps(page);
}

/** Resolves to the time at which the document shows at least `count` matching elements. */
const whenShown = ({ frame }: DocumentSteps, selector: string, count = 1): Promise<number> =>
  frame.locator('body').evaluate(
    (body, [wanted, least]) =>
      new Promise<number>((resolve) => {
        // Looks at once and then before each repaint, so the time is exact to about one frame.
        const look = () => {
          if (body.querySelectorAll(wanted).length >= least) resolve(Date.now());
          else requestAnimationFrame(look);
        };
        look();
      }),
    [selector, count] as const,
  );

/**
 * Resolves to the time of the viewer's event for the first rendered page, which is more exact than Playwright's
 * polling.
 */
const whenOpened = (page: Page): Promise<number> =>
  page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        // Messages without an event get an empty object, because `in` throws on undefined.
        window.addEventListener(
          'message',
          ({ data }) => 'onDocumentLoaded' in (data.event ?? {}) && resolve(Date.now()),
        );
      }),
  );

async function timeOpening(steps: DocumentSteps, count: number, name = shared) {
  // Starts listening before the tap and is awaited after it. Otherwise, a fast opening could send
  // its event unheard.
  const opened = whenOpened(steps.page);
  const started = Date.now();
  await steps.page.getByText(name, { exact: true }).first().click();
  const page = (await opened) - started;
  const all = (await whenShown(steps, '[data-annotation]', count)) - started;
  await steps.expectOpen();
  return { page, all };
}

/** Opens the document from the list several times. */
async function timeOpenings(steps: DocumentSteps) {
  const times: number[] = [];
  for (let round = 0; round < OPENINGS; round += 1) {
    times.push((await timeOpening(steps, 3)).page);
    await steps.leave();
  }
  return spread(times);
}

async function delayRequests({ page }: DocumentSteps, latency: number) {
  // A latency of 0 lifts the delay again; -1 leaves the throughput unlimited.
  const network = await page.context().newCDPSession(page);
  const unlimited = { offline: false, downloadThroughput: -1, uploadThroughput: -1 };
  await network.send('Network.emulateNetworkConditions', { ...unlimited, latency });
}

/** Measures the time from the end of a stroke until the other user sees it. */
async function timeStrokes(mine: DocumentSteps, theirs: DocumentSteps, countBefore: number) {
  const { mouse } = mine.page;
  const times: number[] = [];
  // Use lines, because freehand strokes in quick succession are merged into one annotation.
  await mine.chooseToolbar('Draw');
  await mine.chooseTool('Line');
  for (let stroke = 1; stroke <= STROKES; stroke += 1) {
    // Waits for a total, not for a particular stroke: with 3 annotations before, the first stroke
    // needs 4 and the last 203.
    const seen = whenShown(theirs, '[data-annotation]', countBefore + stroke);
    // Lays the lines out in a grid so that they don't touch. Stroke 1 starts at (54, 420), stroke
    // 20 at (40, 440), and each line is only 10 wide and 12 high.
    const [x, y] = [40 + (stroke % 20) * 14, 420 + Math.floor(stroke / 20) * 20];
    await mouse.move(x, y);
    await mouse.down();
    await mouse.move(x + 10, y + 12, { steps: 4 });
    const lifted = Date.now();
    await mouse.up();
    times.push((await seen) - lifted);
  }
  return spread(times);
}

/** Measures the time until the notes panel shows its first entry. */
async function timeNotes({ button, page }: DocumentSteps) {
  // Runs until a text such as "01/01/2027, " appears, which is how an entry's date begins. Closing
  // the panel isn't counted.
  const started = Date.now();
  await button('Notes').click();
  await page
    .getByRole('dialog', { name: 'Notes' })
    .getByText(/^\d\d\/\d\d\/\d{4}, /)
    .first()
    .waitFor();
  const time = Date.now() - started;
  await page.keyboard.press('Escape');
  return time;
}

async function store(service: string, count: number, roomId = sharedId) {
  const socket = await (await signInAt(service, maya)).connect();
  const stored = Array.from({ length: count }, (_, index) => {
    // Squares of 8 points stand 11 apart, in 70 rows of 50. After 3,500 the places repeat, so
    // number 3,500 covers number 0. Even numbers go to page 0 and odd ones to page 1.
    const [x, y] = [20 + (index % 50) * 11, 20 + (Math.floor(index / 50) % 70) * 11];
    const name = `stored-${index}`;
    const facts = `name="${name}" page="${index % 2}" title="${maya}" date="D:20270101000000Z"`;
    const annotation = `<square ${facts} color="#2A7DE1" width="1" rect="${x},${y},${x + 8},${y + 8}"/>`;
    const xfdf = `<xfdf xmlns="http://ns.adobe.com/xfdf/"><add>${annotation}</add></xfdf>`;
    return socket.emitWithAck('annotationChanged', { roomId, annotationId: name, xfdf });
  });
  // Sends everything without waiting in between, but disconnects only once the service has
  // acknowledged each annotation.
  await Promise.all(stored);
  socket.disconnect();
}

export const annotationsBench: Bench = async (tools) => {
  const mine = await openWindow(tools, maya, 'Maya Lindqvist');
  const opening = await timeOpenings(mine);
  await delayRequests(mine, DELAY);
  const lateOpening = await timeOpenings(mine);
  // Ends the delay and leaves the document open, as the strokes need it.
  await delayRequests(mine, 0);
  await timeOpening(mine, 3);

  const theirs = await openWindow(tools, ingrid, 'Harbor & Pine');
  await theirs.page.getByRole('tab', { name: 'Shared with me' }).click();
  await timeOpening(theirs, 3);
  const stroke = await timeStrokes(mine, theirs, 3);
  await theirs.page.close();

  // Leaves before storing, so that the next opening loads the annotations instead of receiving
  // them live.
  await mine.leave();
  await store(tools.service, STORED);
  // Half of the stored annotations lie on each page, so it waits for 2,500, not 5,000.
  const full = await timeOpening(mine, STORED / 2);
  const manyNotes = await timeNotes(mine);
  await mine.leave();
  await store(tools.service, FEW, emptier.id);
  await timeOpening(mine, FEW / 2, emptier.name);
  const fewNotes = await timeNotes(mine);
  tools.report('Marks', {
    'from the tap to the first page, median of 10': opening.median,
    'from the tap to the first page, worst': opening.worst,
    [`the same with ${DELAY} ms for each request, median`]: lateOpening.median,
    [`the same with ${DELAY} ms for each request, worst`]: lateOpening.worst,
    "from a finished stroke to the other's screen, median of 200": stroke.median,
    "from a finished stroke to the other's screen, worst": stroke.worst,
    'first page of a document with 5,000 stored annotations': inMs(full.page),
    'the same with all annotations in place': inMs(full.all),
    'the notes of 5,000 annotations, against those of 50': `${inMs(manyNotes)}, ${(manyNotes / fewNotes).toFixed(1)} times as long`,
  });
};
