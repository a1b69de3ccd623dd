/*
 * Tests what can stand between the user and the documents: updates, maintenance, lost connections,
 * sessions that can't be verified, and lost team membership. It also covers settings that outlive
 * a sign-out, keyboard focus, and a clock that is set back. The tests change the service's
 * configuration or plan faults through `control`, then reload or reconnect the page so that the
 * app reads the new state. Some watch the page from inside and leave a mark in `sessionStorage`,
 * because a message that shows only briefly would escape a check from outside.
 */
import type { Page } from '@playwright/test';
import { DocumentSteps } from './documentSteps';
import { pdfFile } from './files';
import { type Control, expect, test } from './fixtures';
import { button, openTab, share } from './homeSteps';
import { clara, daniel, maya } from './people';
import { saveSession } from './savedSession';
import { expectHome, signIn, signOut, start, startAs, startLiveAs } from './signIn';

const ofMaya = 'Maya Lindqvist';
const startAsMaya = (page: Page) => startAs(page, maya, ofMaya);

const signInButton = (page: Page) => page.getByRole('button', { name: 'Sign in', exact: true });

interface Release {
  version: string;
  isForced?: boolean;
  releasedAt?: number;
}

/**
 * Describes the same release for both platforms. The two update flags are always opposites, so a
 * release is either offered or required. The app learns of it when it next reads the
 * configuration, which is why the tests reload or reconnect afterwards.
 */
async function announce(control: Control, { version, isForced = false, releasedAt = Date.now() }: Release) {
  const release = {
    app_version: version,
    released_timestamp: releasedAt,
    optional_update: !isForced,
    force_update: isForced,
  };
  await control.post('config', { key: 'version_info', value: { android: release, ios: release } });
}

const maintain = (control: Control, showMaintenanceModal: boolean) =>
  control.post('config', { key: 'maintenance_info', value: { showMaintenanceModal } });

/**
 * Waits for the message, so that the app has noticed the loss before a test goes online again. The
 * caller has to restore the connection.
 */
const loseConnection = async (page: Page) => {
  await page.context().setOffline(true);
  await expect(page.getByText('Connection lost')).toBeVisible();
};

test('a reload shows Home at once, never the sign-in screen', async ({ page }) => {
  await startAsMaya(page);
  // Added after the first start, so only the reload is watched. The script runs before the app's
  // own code and looks at the page in each frame. The mark is kept in `sessionStorage`, which
  // survives reloads in the same tab.
  await page.addInitScript(() => {
    const look = () => {
      if (document.body?.textContent.includes('New to Tavix?')) sessionStorage.setItem('flash', 'seen');
      requestAnimationFrame(look);
    };
    look();
  });
  await page.reload();
  await expectHome(page, ofMaya);
  expect(await page.evaluate(() => sessionStorage.getItem('flash'))).toBeNull();
});

test('a required update blocks the app until it is no longer required', async ({ page, control }) => {
  await startAsMaya(page);
  await announce(control, { version: '3.16.0', isForced: true });
  await page.reload();
  await expect(page.getByText('App update is required to continue using Tavix')).toBeVisible();
  await expect(page.getByText(ofMaya)).toHaveCount(0);
  // Going back in the browser's history must not lead past the block.
  await page.goBack();
  await expect(page.getByText('Update Required')).toBeVisible();

  // Starts waiting before the click, because the popup could open before a later call listens for
  // it.
  const store = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'Update' }).click();
  await expect((await store).getByRole('heading')).toHaveText('Play Store');

  // Still marked as required, but with a lower version, which must not block. Reconnecting is
  // enough for the app to notice, without a reload.
  await announce(control, { version: '3.15.9', isForced: true });
  await loseConnection(page);
  await page.context().setOffline(false);
  await expectHome(page, ofMaya);
});

test('a dismissed update offer returns only with the next release', async ({ page, control }) => {
  const offer = page.getByText('Yay! Our app update is here');
  await announce(control, { version: '3.15.9' });
  await startAsMaya(page);
  await expect(offer).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).last().click();
  await expect(offer).toBeHidden();

  // The dismissal must outlast both a sign-out and a reload.
  await signOut(page);
  await signIn(page, maya);
  await expectHome(page, ofMaya);
  await page.reload();
  await expectHome(page, ofMaya);
  await expect(offer).toBeHidden();

  // Compared as text, 3.15.10 would sort before 3.15.9, so this also covers versions whose parts
  // have more than one digit.
  await announce(control, { version: '3.15.10' });
  await page.reload();
  await expect(offer).toBeVisible();
});

test('the maintenance notice appears and disappears without a restart', async ({ page, control }) => {
  const notice = page.getByText('Tavix is undergoing a brief scheduled maintenance');
  await start(page);
  await expect(signInButton(page)).toBeVisible();
  await maintain(control, true);
  await expect(notice).toBeVisible();
  // Reconnects while the maintenance is still on, to check that the notice doesn't vanish together
  // with the message about the connection.
  await loseConnection(page);
  await page.context().setOffline(false);
  await expect(page.getByText('Connection lost')).toBeHidden();
  await expect(notice).toBeVisible();
  await maintain(control, false);
  await expect(notice).toBeHidden();
});

test('Home reloads the documents when the app reconnects', async ({ page, control }) => {
  await startAsMaya(page);
  await expect(page.getByText('Apartment Lease 2026')).toBeVisible();
  // Remembers the last entry of the log, so that the first load of the documents can't satisfy the
  // check below.
  const last = (await control.log()).at(-1)?.n ?? 0;
  await loseConnection(page);
  await page.context().setOffline(false);
  await expect(page.getByText('Connection lost')).toBeHidden();
  await expect.poll(async () => (await control.log(last)).map(({ name }) => name)).toContain('getDocuments');
});

test('nothing is reported about reloads that the user has not started', async ({ page, control }) => {
  await startAs(page, daniel, 'Harbor & Pine');
  await expect(page.getByText('No folders here')).toBeVisible();
  // Reacts to each change of the page, so even a message that is quickly removed leaves its mark.
  // It lasts only as long as the page isn't reloaded.
  await page.evaluate(() => {
    new MutationObserver(() => {
      if (/Please try again|not responding/.test(document.body.textContent)) sessionStorage.setItem('report', 'seen');
    }).observe(document.body, { childList: true, subtree: true });
  });
  const failed: string[] = [];
  // Answers all further operations with 502 and records their names. None of them reaches the
  // service.
  await page.route('**/graphql', (route) => {
    failed.push(route.request().postDataJSON().operationName);
    return route.fulfill({ status: 502, body: 'Bad gateway' });
  });
  // The new membership makes the app reload the workspace by itself. Reconnecting below causes the
  // second kind of reload.
  await control.post('member', { email: daniel, orgUrl: 'harbor-pine', team: 'Design Studio' });
  await expect.poll(() => failed).toContain('getOrganizationByUrl');
  await loseConnection(page);
  await page.context().setOffline(false);
  await expect.poll(() => failed).toContain('getOrganizationDocuments');
  // Messages appear shortly after the response.
  await page.waitForTimeout(500);
  expect(await page.evaluate(() => sessionStorage.getItem('report'))).toBeNull();
});

test('a notice covers the app until the server can verify the session', async ({ page, control }) => {
  const notice = page.getByText('Internal Server Error');
  await startAs(page, clara, 'Harbor & Pine');
  // Wait until the app has checked the session. Otherwise, that check would use up the planned fault.
  await expect.poll(async () => (await control.log()).some(({ name }) => name === 'verifyToken')).toBe(true);
  // Plans the failures, triggers them, and expects the notice to come and go. It goes once the
  // planned failures are used up and a check succeeds, so `times` must match the requests that
  // `act` causes.
  const failWhile = async (times: number, act: () => Promise<unknown>) => {
    await control.post('next', { name: 'verifyToken', code: 'internal_server_error', statusCode: 500, times });
    await act();
    await expect(notice).toBeVisible();
    await expect(notice).toBeHidden();
  };
  await failWhile(1, () => page.reload());
  await expectHome(page, 'Harbor & Pine');
  // An operation of the same name chooses a workspace for the file. If it fails, the session is checked.
  const file = await pdfFile('Handed over.pdf');
  // Two failures are needed: one for the operation that chooses the workspace, and one for the
  // check of the session that follows it.
  await failWhile(2, () => share(page, file));
  await expect(page.getByText(/^Document has been saved/)).toBeVisible();
});

test('a document that reloads after an outage keeps its page and its tool with its colour', async ({ page }) => {
  // Simulates a slow device, on which the document opens before the viewer's size is known.
  await page.addInitScript(() => {
    // Only frames get the slow observer, so the app around the viewer keeps its normal speed. Each
    // report of a size arrives one second late.
    if (window === window.top) return;
    window.ResizeObserver = class extends ResizeObserver {
      constructor(tell: ResizeObserverCallback) {
        super((...sizes) => setTimeout(() => tell(...sizes), 1000));
      }
    };
  });
  await startAsMaya(page);
  const document = new DocumentSteps(page);
  await document.open('Lisbon Itinerary');
  await document.chooseToolbar('Draw');
  await document.chooseTool('Rectangle');
  // `chooseTool` leaves a tool alone that is already pressed, so this extra click is what brings
  // up its colours.
  await document.button('Rectangle').click();
  await document.button('Teal').click();
  // The wheel acts on what is under the mouse, so the pointer has to be over the document first.
  await page.mouse.move(180, 400);
  await page.mouse.wheel(0, 600);
  const pageStatus = document.frame.getByRole('status', { name: /^Page 2 of/ });
  await expect(pageStatus).toBeVisible();
  await loseConnection(page);
  await page.context().setOffline(false);
  await page.getByRole('button', { name: 'Reload' }).click();
  await document.expectOpen();
  await expect(pageStatus).toBeVisible();
  await document.button('Rectangle').click();
  await expect(document.button('Teal')).toHaveAttribute('aria-pressed', 'true');
  await document.leave();
  await expectHome(page, ofMaya);
});

test('users who are removed from a team see a message and leave its documents', async ({ page, control }) => {
  await startLiveAs(page, control, daniel, 'Harbor & Pine');
  await page.getByText('Teams', { exact: true }).click();
  // The id of the user is taken from the logged sign-in. If there is no such entry, the next line
  // throws and the test ends here.
  const { input } = (await control.log()).find(({ name }) => name === 'userLogin') ?? {};
  const { userId } = input as { userId: string };
  const lose = (id: string) =>
    control.post('emit', {
      email: daniel,
      event: 'updateTeam',
      payload: { type: 'REMOVE_MEMBER', userId: id, teamName: 'Joinery' },
    });
  // The first event concerns another user and must have no effect. Two events are sent, but only
  // one message may appear.
  await lose('somebody else');
  await lose(userId);
  await expect(page.getByText('You were removed from Joinery team.')).toHaveCount(1);
  await page.getByRole('button', { name: 'Ok' }).click();
  await expect(page.getByText('My Documents', { exact: true })).toBeVisible();
});

test('language and stylus settings are kept after a sign-out', async ({ page }) => {
  await startAsMaya(page);
  await openTab(page, 'Settings');
  await page.getByRole('button', { name: 'Change' }).click();
  await page.getByText('Français').click();
  await page.getByText('Stylus settings').click();
  await page.getByRole('switch', { name: 'Stylus as Pen' }).click();
  await expect(page.getByText('Stylus settings updated').first()).toBeVisible();
  await page.getByText('Stylus only').click();
  await page.goBack();

  await signOut(page);
  // After the reload, the settings can't come from the memory of the page, and the sign-out has
  // already ended the session.
  await page.reload();
  await signIn(page, maya);
  await openTab(page, 'Settings');
  await expect(page.getByText('Français')).toBeVisible();
  await page.getByText('Stylus settings').click();
  await expect(page.getByRole('switch', { name: 'Stylus as Pen' })).toBeChecked();
});

test.describe('on a French device', () => {
  test.use({ locale: 'fr-FR' });

  test('the app offers the language of the device only once', async ({ page }) => {
    await start(page);
    await expect(page.getByText('Do you want to use Tavix in Français?')).toBeVisible();
    await page.getByRole('button', { name: 'Continue in English' }).click();
    await signIn(page, maya);
    await openTab(page, 'Settings');
    await expect(page.getByText('English')).toBeVisible();
    // Installed before the reload, so that the timers of the new page follow the fake clock. Five
    // seconds then pass at once, in which a delayed offer would appear.
    await page.clock.install();
    await page.reload();
    await expectHome(page, ofMaya);
    await page.clock.fastForward(5000);
    await expect(page.getByText('Switch language')).toBeHidden();
  });
});

test('the Tab key never reaches the controls of a hidden tab', async ({ page }) => {
  await startAsMaya(page);
  await openTab(page, 'Settings');
  for (let stop = 0; stop < 4; stop += 1) {
    await page.keyboard.press('Tab');
    // Looks for a focused element inside anything that is hidden from assistive technology, after
    // each of the four presses.
    await expect(page.locator('[aria-hidden=true] :focus')).toHaveCount(0);
  }
});

test('the keyboard focus returns to its button after a transition, also in a low window', async ({ page }) => {
  await page.setViewportSize({ width: 667, height: 375 });
  await page.goto('/');
  await signIn(page, maya);
  await expectHome(page, ofMaya);
  const press = async (name: string) => {
    // What has just opened ignores presses for a moment, because they may belong to a double tap.
    await expect(page.getByTestId('heldTaps')).toHaveCount(0);
    // Uses focus and Enter instead of a click, so that the button really holds the keyboard focus
    // when the transition starts.
    await button(page, name).focus();
    await page.keyboard.press('Enter');
  };
  await press('Search');
  await expect(page.getByLabel('Search by folder or document name')).toBeFocused();
  await press('Back');
  await expect(button(page, 'Search')).toBeFocused();

  const menu = 'More actions for Lisbon Itinerary';
  await press(menu);
  await press('Delete');
  const question = page.getByRole('dialog', { name: /^Are you sure/ });
  // Searches within the question only, since another button of this name may be on the page.
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(question).toBeHidden();
  // The question was opened from the menu, which is closed by now, so the focus has to go back to
  // the button that opened the menu.
  await expect(button(page, menu)).toBeFocused();
});

test('the app still reacts to taps after the clock of the device was set back', async ({ page }) => {
  await page.addInitScript(() => {
    // Keeps the real function before it is replaced, or the replacement would call itself without
    // end.
    const { now } = Date;
    const openedAt = now();
    // The title of the page works as a switch. With "late", the time stands still at one hour, or
    // 3,600,000 ms, before the page was opened.
    Date.now = () => (document.title === 'late' ? openedAt - 3_600_000 : now());
  });
  await saveSession(page, maya);
  await page.goto('/');
  await expectHome(page, ofMaya);
  // The first round uses the real time, so whatever the app remembers about taps lies an hour
  // ahead of the clock in the second round. The menu must open in both.
  for (const title of ['', 'late']) {
    await page.evaluate((text) => {
      document.title = text;
    }, title);
    await button(page, 'More actions for Lisbon Itinerary').click();
    await expect(button(page, 'Delete')).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(button(page, 'Delete')).toBeHidden();
  }
  await openTab(page, 'Settings');
  await expect(page.getByText('Sign Out', { exact: true })).toBeVisible();
});
