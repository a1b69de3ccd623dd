import { startAs } from '../e2e/signIn';
import { signInAt } from '../local-service/testing/TestApp';
import { type Bench, inMs } from './tools';

const email = 'maya.lindqvist@fernhill.example';
const RECORDS = 1000;
const BURST = 100;
const ROUNDS = 10;
const FIRST = `query ($input: GetNotificationsInput!) {
  notifications(input: $input) { cursor hasNextPage notifications { _id actor { name } entity { name } createdAt } }
}`;
const FOLLOW = 'subscription ($input: NewNotificationInput!) { newNotification(input: $input) { _id } }';

const median = (times: number[]) => [...times].sort((a, b) => a - b)[Math.floor(times.length / 2)];

async function timed(work: () => Promise<unknown>) {
  const started = performance.now();
  await work();
  return performance.now() - started;
}

const compared = (app: number, bare: number) => `${inMs(app)} / ${inMs(bare)} = ${(app / bare).toFixed(1)}`;

export const notificationsBench: Bench = async ({ openPage, service, control, report }) => {
  const share = { actionType: 2, actor: { name: 'Ana' }, entity: { id: 'x', name: 'Plan' } };
  await control.post('notify', { email, count: RECORDS, records: share });
  const page = await openPage();
  await startAs(page, email, 'Maya Lindqvist');
  const app = await signInAt(service, email);

  const [opened, asked]: number[][] = [[], []];
  for (let round = 0; round < ROUNDS; round += 1) {
    // What the visit before has stored would show at once.
    await page.reload();
    const bell = page.getByRole('button', { name: /^Notifications/ });
    await bell.waitFor();
    opened.push(
      await timed(async () => {
        await bell.click();
        await page.getByText('Ana shared Plan').first().waitFor();
      }),
    );
    asked.push(await timed(() => app.get(FIRST, { input: { cursor: '', tab: 'GENERAL' } })));
  }

  const heard = await app.follow(FOLLOW, { input: { userId: app.id } });
  const invites = page.getByRole('tab', { name: 'Invites' });
  const invitation = { ...share, actionType: 201, target: { id: app.id } };
  let bare = 0;
  const counted = await timed(async () => {
    const started = performance.now();
    const arrival = (async () => {
      while (heard.length < BURST) await new Promise((resolve) => setTimeout(resolve));
      bare = performance.now() - started;
    })();
    await control.post('notify', { email, count: BURST, records: invitation });
    await Promise.all([arrival, invites.getByText('9+').waitFor()]);
  });
  await app.close();
  await page.context().close();
  report('Notifications', {
    'bell to first page of 1,000 / plain request': compared(median(opened), median(asked)),
    '100 at once until counted / bare subscription': compared(counted, bare),
  });
};
