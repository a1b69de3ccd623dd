/*
 * Checks that a device catches up with changes made elsewhere: by the same user on a tablet, by a
 * colleague, or by the service itself. The tests usually cut the live connections of a user with a
 * drop, change something on one side, let the connections return and then look at the other side.
 * The order matters, because a change made before the drop could arrive as an ordinary live update
 * and prove nothing. The Dropbox test also reads the synced file with readWithPdfjs, so that its
 * result doesn't depend on what the app displays.
 */
import type { Page, WebSocketRoute } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { DocumentSteps } from './documentSteps';
import { expect, type OpenBrowser, test } from './fixtures';
import { button, chooseFor, connectDrive, openTab } from './homeSteps';
import { clara, daniel, maya } from './people';
import { readWithPdfjs } from './readWithPdfjs';
import { startAs } from './signIn';

/**
 * The exact match keeps an item from being confused with another whose name merely contains the
 * same words.
 */
const choose = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true }).click();

/** Opens a second device of the same user. */
async function openTablet(openBrowser: OpenBrowser, email: string, workspace: string) {
  // The tablet runs in a browser of its own, so it learns about changes through the service and
  // not through storage shared with the first page.
  const tablet = await openBrowser({ viewport: { width: 1024, height: 768 } });
  await startAs(tablet, email, workspace);
  return tablet;
}

test.describe('changes made on another device', { tag: '@plain' }, () => {
  test('a link that was restricted there stays restricted when its permission is changed here', async ({
    page,
    openBrowser,
    control,
  }) => {
    const tablet = await openTablet(openBrowser, maya, 'Maya Lindqvist');
    await startAs(page, maya, 'Maya Lindqvist');
    const document = new DocumentSteps(tablet);
    await document.open('Book Club Notes');
    await document.button('Share').click();
    await button(tablet, 'Share by link').click();
    await chooseFor(page, 'Book Club Notes', 'Share');
    await button(page, 'Share by link').click();
    await button(page, /^Who can open/).click();
    await choose(page, 'Anyone with the link');
    await button(page, /^Permission/).click();
    await choose(page, 'Can Edit');
    await expect(button(tablet, 'Permission: Can Edit')).toBeVisible();

    // Ten minutes outlast the test, so the tablet gets no live updates until the drop with 0 ends
    // this. It still shows the link as open to anyone when its permission is changed below, and
    // must not send that outdated choice along.
    await control.post('drop', { email: maya, forMs: 600_000 });
    await button(page, /^Who can open/).click();
    await choose(page, 'Restricted');
    // The restriction must have been stored before the tablet makes its own change. Otherwise the
    // two requests could overtake each other.
    await expect(page.getByText('Updating')).toHaveCount(0);
    await button(tablet, 'Permission: Can Edit').click();
    await choose(tablet, 'Can View');
    await expect(button(tablet, 'Who can open: Restricted')).toBeVisible();
    // After a reload, the page can't rely on what it remembers of its own change.
    await page.reload();
    await chooseFor(page, 'Book Club Notes', 'Share');
    await button(page, 'Share by link').click();
    await expect(button(page, 'Who can open: Restricted')).toBeVisible();
    // Opening the link again reveals the permission, which must be the one chosen on the tablet.
    // So neither change has undone the other.
    await button(page, /^Who can open/).click();
    await choose(page, 'Anyone with the link');
    await expect(button(page, 'Permission: Can View')).toBeVisible();
    await control.post('drop', { email: maya, forMs: 0 });
    await expect(button(tablet, 'Who can open: Anyone with the link')).toBeVisible();
  });

  test('stars, names and bookmarks appear in the open document, also after the device was offline', async ({
    page,
    openBrowser,
    control,
  }) => {
    const tablet = await openTablet(openBrowser, maya, 'Maya Lindqvist');
    const theirs = new DocumentSteps(tablet);
    await theirs.open('Book Club Notes');
    await startAs(page, maya, 'Maya Lindqvist');
    await chooseFor(page, 'Book Club Notes', 'Star');
    await theirs.button('More').click();
    await expect(button(tablet, 'Unstar')).toBeVisible();
    await tablet.keyboard.press('Escape');

    // The tablet misses the next three changes: the star, the name and the bookmark. It has to
    // fetch them once the connection is back, while its document stays open.
    await control.post('drop', { email: maya, forMs: 600_000 });
    await chooseFor(page, 'Book Club Notes', 'Unstar');
    await chooseFor(page, 'Book Club Notes', 'Rename');
    await page.getByRole('textbox').fill('Reading List');
    await button(page, 'Save').click();
    const mine = new DocumentSteps(page);
    await mine.open('Reading List');
    await mine.button('Bookmark this page').click();
    await page.getByRole('textbox').fill('Budget');
    await button(page, 'Bookmark').click();
    await expect(page.getByText('Page 1 bookmarked')).toBeVisible();
    await control.post('drop', { email: maya, forMs: 0 });
    await expect(theirs.button('Remove bookmark')).toBeVisible({ timeout: 20_000 });
    await theirs.button('More').click();
    await expect(button(tablet, 'Star')).toBeVisible();
    await button(tablet, 'Rename').click();
    await expect(tablet.getByRole('textbox')).toHaveValue('Reading List');
  });

  test('a file synced to Dropbox there is loaded before a sync here', async ({ page, openBrowser, control }) => {
    // Triples the time limit, as the test syncs three times and opens the document on two devices.
    test.slow();
    await startAs(page, maya, 'Maya Lindqvist');
    await connectDrive(page, 'Dropbox', maya);
    await page.getByRole('checkbox', { name: 'Conference Programme.pdf' }).click();
    await button(page, 'Select').click();
    const mine = new DocumentSteps(page);
    await mine.open('Conference Programme');
    const tablet = await openTablet(openBrowser, maya, 'Maya Lindqvist');
    const theirs = new DocumentSteps(tablet);
    const consent = tablet.waitForEvent('popup');
    await tablet.getByText('Conference Programme', { exact: true }).first().click();
    await (await consent).getByRole('button', { name: maya }).click();
    await theirs.expectOpen();
    const sync = async (document: DocumentSteps) => {
      await document.button('More').click();
      await button(document.page, 'Sync').click();
    };
    const isSynced = (device: Page) =>
      expect(device.getByText('Your file has been synced to Dropbox')).toBeVisible({ timeout: 20_000 });

    // Both devices now draw without hearing from each other. The first one syncs its rectangle,
    // which leaves the tablet with an ellipse of its own and an outdated idea of the file in
    // Dropbox.
    await control.post('drop', { email: maya, forMs: 600_000 });
    await mine.chooseToolbar('Draw');
    await mine.draw('Rectangle', [60, 500], [90, 520]);
    await sync(mine);
    await isSynced(page);
    await theirs.chooseToolbar('Draw');
    await theirs.draw('Ellipse', [400, 500], [450, 540]);
    await control.post('drop', { email: maya, forMs: 0 });
    // The tablet's own ellipse and the rectangle from the other device. Waiting for both ensures
    // that the annotations have been merged before the sync.
    await theirs.expectAnnotationCount(2);
    // This first attempt must stop with a question instead of replacing the newer file. Only after
    // loading that file does the second attempt go through.
    await sync(theirs);
    await expect(tablet.getByText('maybe by you on another device')).toBeVisible();
    await button(tablet, 'Load').click();
    await theirs.expectOpen();
    await sync(theirs);
    await isSynced(tablet);

    await mine.leave();
    // Listens before the document is opened again, because the download starts with it. The
    // response contains the file as Dropbox has it.
    const inDropbox = page.waitForResponse(/files\/download/);
    await mine.open('Conference Programme');
    const [{ colorAt }] = await readWithPdfjs(await (await inDropbox).body());
    // Looks for red at five places, one point apart, since the exact position of a thin line may
    // vary a little. For x = 96, these are the points 94 to 98, which colorAt reads from pixels
    // 188 to 196.
    const hasLineNear = (x: number, y: number) =>
      [-2, -1, 0, 1, 2].some((distance) => {
        const [red, green] = colorAt(x + distance, y);
        return red > 200 && green < 100;
      });
    expect([hasLineNear(96, 634), hasLineNear(226, 265)]).toEqual([true, true]);
  });
});

test('live updates return after the server has rejected them or closed their connection', async ({
  page,
  control,
  service,
}) => {
  const connections: WebSocketRoute[] = [];
  // Must be set up before the app starts, as connections that are already open aren't routed.
  // Messages still pass through to the server, but the test can now close a connection from
  // outside.
  await page.routeWebSocket(/graphql/, (connection) => {
    connection.connectToServer();
    connections.push(connection);
  });
  const colleague = await signInAt(service, maya);
  const addForm = (name: string) =>
    colleague.get(`mutation { createPDFForm(input: { _id: "1", formStaticPath: "${name}.pdf" }) { documentId } }`);
  // Rejects the first two subscriptions to the list. The form added next only appears if the app
  // keeps trying after that.
  await control.post('next', { name: 'updateDocumentList', code: 'internal_error', statusCode: 500, times: 2 });
  await startAs(page, maya, 'Maya Lindqvist');
  await expect(page.getByText('Book Club Notes', { exact: true })).toBeVisible();
  await addForm('Tax');
  await expect(page.getByText('Tax', { exact: true })).toBeVisible();

  // The client doesn't reconnect by itself after this code.
  await connections.at(-1)?.close({ code: 1011 });
  await addForm('Travel expenses');
  await expect(page.getByText('Travel expenses', { exact: true })).toBeVisible();
});

test('a team and a folder that were lost while the device was asleep are closed', async ({
  page,
  openBrowser,
  control,
}) => {
  const tablet = await openTablet(openBrowser, daniel, 'Harbor & Pine');
  await openTab(tablet, 'Teams');
  await expect(tablet.getByText('Facade Studies', { exact: true })).toBeVisible();
  // The user leaves the team during the interruption, so the tablet can't be told at that moment.
  // It has to notice the loss after it has connected again, and go back to a tab that still
  // exists.
  await control.post('drop', { email: daniel, forMs: 600_000 });
  await control.post('member', { email: daniel, orgUrl: 'harbor-pine', team: 'Design Studio' });
  await control.post('drop', { email: daniel });
  await expect(tablet.getByRole('tab', { name: 'My Documents' })).toHaveAttribute('aria-selected', 'true');
  await expect(tablet.getByRole('tab', { name: 'Teams' })).toBeHidden();
  await expect(tablet.getByText('Something went wrong')).toBeHidden();

  await openTab(tablet, 'Harbor & Pine');
  await button(tablet, 'Drawings').click();
  await expect(tablet.getByText('Site Survey North Plot', { exact: true })).toBeVisible();
  await startAs(page, clara, 'Harbor & Pine');
  await openTab(page, 'Harbor & Pine');
  // The same for a folder that is open on the tablet while a colleague deletes it. After the
  // message, the tablet must show the level above, where the other folders are.
  await control.post('drop', { email: daniel, forMs: 600_000 });
  await chooseFor(page, 'folder Drawings', 'Delete');
  await button(page, 'Delete').click();
  await expect(page.getByText('Folder has been deleted')).toBeVisible();
  await control.post('drop', { email: daniel });
  await expect(tablet.getByText('Drawings folder was deleted.')).toBeVisible({ timeout: 20_000 });
  await button(tablet, 'Ok').click();
  await expect(button(tablet, 'Contracts')).toBeVisible();
});
