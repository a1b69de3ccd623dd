/*
 * Compares the app's notifications with plain requests in two ways: how long the bell takes to
 * show the start of a long list, and how long a burst of new ones takes to reach the counter on a
 * tab. `control` creates the records before the page signs in, so the list is long from the first
 * opening. The page and `app` belong to the same user and get the same data. The second part
 * relies on the list that the last round of the first part left open.
 */
import type { Page } from '@playwright/test';
import { maya } from '../e2e/people';
import { startAs } from '../e2e/signIn';
import { signInAt } from '../local-service/testing/TestApp';
import { type Bench, compared, median, timeOf } from './tools';

const RECORDS = 1000;
const BURST = 100;
const ROUNDS = 10;
const START = 4000;
const FIRST = `query ($input: GetNotificationsInput!) {
  notifications(input: $input) { cursor hasNextPage notifications { _id actor { name } entity { name } createdAt } }
}`;
const FOLLOW = 'subscription ($input: NewNotificationInput!) { newNotification(input: $input) { _id } }';

/**
 * Measures the time from the tap on the bell to the first notification. Uses the page's clock, to leave out
 * Playwright's own delay.
 */
async function timeOpening(page: Page) {
  const bell = page.getByRole('button', { name: /^Notifications/ });
  await bell.waitFor();
  // Wait until the app has started, which another benchmark measures.
  await page.waitForTimeout(START);
  // Not awaited yet, so that the page gets the listener before the click. Awaiting here would
  // block forever, as the promise needs the tap.
  const drawn = page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        let pressed = 0;
        const notePress = () => {
          pressed = performance.now();
        };
        addEventListener('pointerdown', notePress, { capture: true, once: true });
        const look = () => {
          // `pressed` is 0 until the tap, so text that is already in the document can't end the
          // measurement.
          const isDrawn = pressed && document.body.textContent.includes('Ana shared Plan');
          if (isDrawn) resolve(performance.now() - pressed);
          else requestAnimationFrame(look);
        };
        look();
      }),
  );
  await bell.click();
  return drawn;
}

export const notificationsBench: Bench = async ({ openPage, service, control, report }) => {
  // The names must give the text that `timeOpening` looks for.
  const share = { actionType: 2, actor: { name: 'Ana' }, entity: { id: 'x', name: 'Plan' } };
  await control.post('notify', { email: maya, count: RECORDS, records: share });
  const page = await openPage();
  await startAs(page, maya, 'Maya Lindqvist');
  const app = await signInAt(service, maya);

  const [opened, asked]: number[][] = [[], []];
  for (let round = 0; round < ROUNDS; round += 1) {
    // Without a reload, the cached notifications would appear immediately.
    await page.reload();
    opened.push(await timeOpening(page));
    asked.push(await timeOf(() => app.get(FIRST, { input: { cursor: '', tab: 'GENERAL' } })));
  }

  // Subscribed before the burst is sent, or the first events could be missed and the loop below
  // would never end.
  const heard = await app.subscribe(FOLLOW, { input: { userId: app.id } });
  const invites = page.getByRole('tab', { name: 'Invites' });
  const invitation = { ...share, actionType: 201, target: { id: app.id } };
  let bare = 0;
  const counted = await timeOf(async () => {
    const started = performance.now();
    const arrival = (async () => {
      // The timer gives the event loop a turn in which messages can arrive.
      while (heard.length < BURST) await new Promise((resolve) => setTimeout(resolve));
      bare = performance.now() - started;
    })();
    await control.post('notify', { email: maya, count: BURST, records: invitation });
    // Waits for the slower of the two, so `counted` is never less than `bare`.
    await Promise.all([arrival, invites.getByText('9+').waitFor()]);
  });
  await app.close();
  await page.context().close();
  report('Notifications', {
    'bell to first page of 1,000 / plain request': compared(median(opened), median(asked)),
    '100 at once until counted / bare subscription': compared(counted, bare),
  });
};
