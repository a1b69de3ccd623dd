/*
 * Drives the notification centre, invitations, prompts and push messages in real pages against the
 * local service. `control.post` creates events or makes a coming request fail, and `signInAt`
 * gives API clients that prepare data without a page. The pages then show the result, and
 * `control.log` tells which requests really reached the service. Order matters throughout: a page
 * must be subscribed before a live event is sent, and a failure must be set up before the action
 * that runs into it.
 */
import type { Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { DocumentSteps, shared, sharedId } from './documentSteps';
import { type Control, expect, test } from './fixtures';
import { setHidden } from './homeSteps';
import { daniel, henrik, leo, maya, sofia, walter } from './people';
import { expectHome, signIn, start, startAs } from './signIn';

/**
 * A plain string matches part of the accessible name, so a tab is still found when a counter is
 * added to its label.
 */
const tab = (page: Page, name: string) => page.getByRole('tab', { name });
/**
 * Several screens can each have a Back button in the page, and this takes the last one in document
 * order.
 */
const back = (page: Page) => page.getByRole('button', { name: 'Back', exact: true }).last();

async function openCentre(page: Page, tabName: string) {
  await page.getByRole('button', { name: /^Notifications/ }).click();
  await tab(page, tabName).click();
}

/** Waits until the app is subscribed to notifications. */
const untilTold = (control: Control, email: string) =>
  expect.poll(() => control.subscriptionsOf(email)).toContain('newNotification');

test('owners see access requests at once, and accepted users can comment', { tag: '@plain' }, async ({
  page,
  openBrowser,
  control,
}) => {
  // Triples the timeout, as two browsers sign in and reload here.
  test.slow();
  const asking = await openBrowser();
  await Promise.all([startAs(page, maya, 'Maya Lindqvist'), startAs(asking, sofia, 'Castell Legal')]);
  // The request must not be sent before this subscription exists, or the owner's page could miss
  // the live message that is expected below.
  await untilTold(control, maya);
  await tab(asking, 'Shared with me').click();
  const document = new DocumentSteps(asking);
  await document.open(shared);
  await document.chooseToolbar('Annotate');
  await document.chooseTool('Comment');
  await asking.getByRole('button', { name: 'Request comment access' }).click();
  await asking.getByRole('button', { name: 'Send', exact: true }).click();
  await expect(page.getByText(/Sofia Castell request access to document/)).toBeVisible();

  await openCentre(page, 'Requests');
  const request = page.getByRole('button', { name: /Sofia Castell requested for Comment permission/ });
  await expect(request).toHaveCount(1);
  // The new request is expected at the top of the list. Accepting a different entry would leave
  // `request` at a count of 1.
  await page.getByRole('button', { name: 'Accept' }).first().click();
  await expect(page.getByText('Request has been accepted')).toBeVisible();
  await expect(request).toHaveCount(0);
  await page.reload();
  await openCentre(page, 'Requests');
  // Waiting for another request first proves that the list has loaded. Without it, the count of 0
  // below would also pass on a list that is still empty.
  await expect(page.getByText('Walter Brandt requested')).toBeVisible();
  await expect(request).toHaveCount(0);

  await asking.reload();
  await tab(asking, 'Shared with me').click();
  await document.open(shared);
  await document.chooseToolbar('Annotate');
  await document.chooseTool('Comment');
  // Before the approval, the Comment tool led to a request for access. Now a click on the page
  // must open the comment dialog.
  await asking.mouse.click(180, 560);
  await expect(asking.getByRole('dialog', { name: 'New comment' })).toBeVisible();
});

test('a double tap accepts only one access request', async ({ page, control, service }) => {
  const [{ _id }] = await (await signInAt(service, maya)).ownDocuments();
  const request = `mutation { requestAccessDocument(input: { documentId: "${_id}", documentRole: VIEWER }) { message } }`;
  for (const person of [walter, leo]) await (await signInAt(service, person)).get(request);
  // Start with transitions enabled, because only then does the app ignore the second tap of a double tap.
  await page.goto('/');
  await signIn(page, maya);
  await expectHome(page, 'Maya Lindqvist');
  await openCentre(page, 'Requests');
  const accept = page.getByRole('button', { name: 'Accept' });
  await expect(accept).toHaveCount(3);
  // The position is measured once, so both taps hit the same point even if the list moves up after
  // the first. A locator would look for the button again and wait until it is ready, which a real
  // double tap doesn't do.
  const { x = 0, y = 0 } = (await accept.first().boundingBox()) ?? {};
  for (const _tap of [1, 2]) await page.touchscreen.tap(x + 20, y + 20);
  await expect(page.getByText('Request has been accepted')).toBeVisible();
  // One accepted request leaves 3 - 1 = 2 buttons. If the second tap reached the next entry, 1
  // would be left.
  await expect(accept).toHaveCount(2);
  // The log also reveals a second request that the page doesn't show, such as one for the same
  // entry.
  expect((await control.log()).filter(({ name }) => name === 'acceptRequestAccessDocument')).toHaveLength(1);
});

test('notifications load page by page, even after a failed request, and stay read', async ({ page, control }) => {
  test.slow();
  await startAs(page, maya, 'Maya Lindqvist');
  await untilTold(control, maya);
  await openCentre(page, 'General');
  const entity = { id: 'x', name: 'Plan' };
  const told = [2, 9, 50, 202, 219, 300, 999].map((actionType) => ({ actionType, actor: { name: 'Ana' }, entity }));
  await control.post('notify', { email: maya, count: 5, records: told });
  await expect(tab(page, 'General')).toContainText('9+');
  await page
    .getByRole('button', { name: /Ana shared Plan with you/ })
    .first()
    .waitFor();

  await page.reload();
  // Set up after the reload and before the tab opens, so that loading the list fails and the app
  // offers to try again.
  await control.post('next', { name: 'notifications', code: 'internal_error', statusCode: 400 });
  await openCentre(page, 'General');
  await page.getByRole('button', { name: 'Try again' }).click();
  const list = page.getByText('Ana shared Plan with you.', { exact: false }).first();
  // Wheel events go to whatever is under the mouse, so the pointer must rest on the list before
  // the scrolling below.
  await list.hover();
  // This second failure is meant for a later page of the list, which loads while scrolling.
  await control.post('next', { name: 'notifications', code: 'internal_error', statusCode: 400 });
  // The seeded notifications are the oldest.
  const oldest = page.getByRole('button', { name: /Sofia Castell shared/ });
  // Each round scrolls up and then down again, so the end of the list is reached anew and the app
  // gets another chance to load after the failure. The short timeout of 500 ms keeps the rounds
  // quick, and `toPass` repeats them until the oldest entry shows.
  await expect(async () => {
    await page.mouse.wheel(0, -2000);
    await page.mouse.wheel(0, 20_000);
    await expect(oldest).toBeVisible({ timeout: 500 });
  }).toPass();

  await page.getByRole('button', { name: 'Mark all as read' }).click();
  await expect(page.getByRole('button', { name: 'Mark as read' })).toHaveCount(0);
  await page.reload();
  await openCentre(page, 'General');
  // A loaded entry must be visible before the absence of "Mark as read" means anything.
  await expect(page.getByRole('button', { name: /Ana shared Plan with you/ }).first()).toBeVisible();
  await expect(page.getByRole('button', { name: 'Mark as read' })).toHaveCount(0);
});

test('tapping a notification about a Zurava opens its teams', async ({ page, control }) => {
  await startAs(page, daniel, 'Harbor & Pine');
  const harbor = { name: 'Harbor & Pine', data: { orgUrl: 'harbor-pine' } };
  // `records` takes a single record here, whereas the paging test passes a list.
  await control.post('notify', { email: daniel, records: { actionType: 210, actor: { name: 'Ana' }, target: harbor } });
  await openCentre(page, 'General');
  await page.getByRole('button', { name: /Ana / }).first().click();
  await expect(tab(page, 'Teams')).toHaveAttribute('aria-selected', 'true');
  // This team shows that the tap led to the Zurava named in the record's `target`, and not just to
  // some Teams tab.
  await expect(page.getByText('Facade Studies', { exact: true })).toBeVisible();
});

test('users accept an invitation, or reject all future ones', async ({ page, control }) => {
  await startAs(page, henrik, 'Henrik Aalto');
  await openCentre(page, 'Invites');
  await page.getByRole('button', { name: 'Accept' }).click();
  await expect(page.getByText('Request has been accepted')).toBeVisible();
  await back(page).click();
  await page.getByText('Henrik Aalto', { exact: true }).first().click();
  await expect(page.getByText('Harbor & Pine')).toBeVisible();

  await control.post('invite', { email: henrik, orgUrl: 'castell-legal' });
  await page.reload();
  await openCentre(page, 'Invites');
  await page.getByRole('button', { name: 'Reject', exact: true }).click();
  // Ticking this box extends the rejection from this one invitation to all later ones.
  await page.getByRole('checkbox', { name: /future invites/ }).click();
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(page.getByText('No invites yet')).toBeVisible();
  // `Control.post` throws on an error status, so the service must answer this call with success.
  // The invitation still must not appear after the reload.
  await control.post('invite', { email: henrik, orgUrl: 'castell-legal' });
  await page.reload();
  await openCentre(page, 'Invites');
  await expect(page.getByText('No invites yet')).toBeVisible();
});

test('the app asks for the notification permission once, after a comment with a mention', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open(shared);
  await document.chooseToolbar('Annotate');
  await document.chooseTool('Comment');
  await page.mouse.click(180, 560);
  await expect(page.getByRole('dialog', { name: 'New comment' })).toBeVisible();
  // The editor lives in an iframe, and `keyboard.type` sends keys to whatever has the focus.
  // Typing any earlier could lose the first letters.
  await expect(
    page.locator('iframe[title^="Comment or add others"]').contentFrame().getByRole('textbox'),
  ).toBeFocused();
  await page.keyboard.type('Look @tom');
  await page.getByRole('button', { name: 'Mention Tomás Herrera' }).click();
  await page.getByRole('button', { name: 'Comment', exact: true }).click();
  await document.leave();
  await expect(page.getByText('Stay informed with us')).toBeVisible();
  // Going back must leave the prompt answerable, because the next step still presses its "Maybe
  // later" button.
  await page.goBack();
  await page.getByRole('button', { name: 'Maybe later' }).click();
  await expect(page.getByText('Stay informed with us')).toBeHidden();
  await openCentre(page, 'General');
  // Waiting for this entry makes sure that the centre has loaded before the second prompt is
  // checked to be absent.
  await expect(page.getByText(/also commented in/)).toBeVisible();
  await expect(page.getByText("Don't miss a beat")).toBeHidden();
  await page.goBack();
  await expectHome(page, 'Maya Lindqvist');
});

test('the app asks for a rating after the first annotation, on one device only', async ({
  page,
  openBrowser,
  control,
}) => {
  test.slow();
  await startAs(page, walter, 'Walter Brandt');
  const document = new DocumentSteps(page);
  // Takes the steps as a parameter, so that the same annotation can be made in both browsers.
  const annotateAndLeave = async (steps: DocumentSteps) => {
    await steps.open('Book Club Notes');
    await steps.chooseToolbar('Draw');
    await steps.draw('Rectangle', [100, 400], [160, 450]);
    await steps.leave();
  };
  await annotateAndLeave(document);
  await expect(page.getByText('Enjoying Tavix?')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).last().click();
  await expect(page.getByText('Enjoying Tavix?')).toBeHidden();

  // A second browser for the same user, so the prompt can stay away here only if the answer is
  // known beyond the first one.
  const tablet = await openBrowser({ viewport: { width: 820, height: 1180 } });
  await startAs(tablet, walter, 'Walter Brandt');
  await annotateAndLeave(new DocumentSteps(tablet));
  // Home must be showing before the prompt's absence counts, or the check could pass while the
  // document is still closing.
  await expectHome(tablet, 'Walter Brandt');
  await expect(tablet.getByText('Enjoying Tavix?')).toBeHidden();
  const answers = (await control.log()).filter(({ name }) => name === 'updateMobileFeedbackModalStatus');
  // `toEqual` fixes both the number and the order of the entries: `OPEN` for the prompt that
  // appeared, then `HIDE` for closing it. A prompt on the tablet would add more entries and fail
  // here.
  expect(answers.map(({ input }) => input)).toEqual([
    { input: { isRateLater: false, status: 'OPEN' } },
    { input: { isRateLater: true, status: 'HIDE' } },
  ]);
});

test('a push message opens its document, and asks before it closes another', async ({ page, control, service }) => {
  // Init scripts run before the page's own scripts on each navigation, so this must be registered
  // before `start`.
  await page.addInitScript(() => {
    // Test browsers can't grant this permission.
    Object.defineProperty(window, 'Notification', { value: { permission: 'granted' } });
  });
  const open = (data: object) => page.evaluate((push) => window.postMessage({ push }), data);
  await start(page);
  // Arrives while nobody is signed in. The sign-in that follows must still work.
  await open({ actionType: '200' });
  await startAs(page, maya, 'Maya Lindqvist');
  await page.evaluate(() => window.postMessage({ push: { actionType: '201' } }));
  await expect(tab(page, 'Invites')).toHaveAttribute('aria-selected', 'true');
  await back(page).click();

  const document = new DocumentSteps(page);
  await document.open(shared);
  // Cancelling must leave the open document in place, so the message's id doesn't have to belong
  // to a real document.
  await open({ actionType: '2', documentId: '0' });
  await page.getByRole('button', { name: 'Cancel' }).click();
  await document.expectOpen();

  const another = (await (await signInAt(service, maya)).ownDocuments(5)).find(({ _id }) => _id !== sharedId);
  await open({ actionType: '6', documentId: another?._id });
  await page.getByRole('button', { name: 'Confirm', exact: true }).click();
  // The annotation count tells the documents apart: the shared one has 3, as checked at the end,
  // and the other one has none.
  await document.expectAnnotationCount(0);
  await document.expectOpen();
  await document.leave();
  await expectHome(page, 'Maya Lindqvist');

  await control.post('expire', { email: maya, revoked: true });
  // Hiding the page and showing it again makes the app notice that its session has ended.
  for (const isHidden of [true, false]) await setHidden(page, isHidden);
  await expect(page.getByText('Still with us?')).toBeVisible();
  // The message arrives while the session prompt is open. The app must hold on to it and open the
  // document after "Continue".
  await open({ actionType: '2', documentId: sharedId });
  await page.getByRole('button', { name: 'Continue', exact: true }).click();
  await document.expectOpen();
  await document.expectAnnotationCount(3);
});
