import { expect, type Page } from '@playwright/test';
import type { TestFile } from './files';

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });

export const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();

/** Chooses an action from the menu of a document or, with the prefix "folder", of a folder. */
export async function chooseFor(page: Page, item: string, action: string) {
  await button(page, `More actions for ${item}`).click();
  await button(page, action).click();
}

export async function copyLink(page: Page, document: string): Promise<string> {
  // Wait until the toast of the previous copy has disappeared.
  await expect(page.getByText('Link copied!')).toBeHidden();
  await chooseFor(page, document, 'Copy link');
  await expect(page.getByText('Link copied!')).toBeVisible();
  return readClipboard(page);
}

export const readClipboard = (page: Page) => page.evaluate(() => navigator.clipboard.readText());

export async function upload(page: Page, files: TestFile[]) {
  await button(page, 'Upload').click();
  const chooser = page.waitForEvent('filechooser');
  await page.getByText('Upload file', { exact: true }).click();
  await (await chooser).setFiles(files);
}

/** Starts an import and presses the given button on the provider's consent page. */
export async function connectDrive(page: Page, drive: 'Google Drive' | 'Dropbox', answer: string) {
  await button(page, 'Upload').click();
  const opened = page.waitForEvent('popup');
  await page.getByText(`Import ${drive} file`, { exact: true }).click();
  await (await opened).getByRole('button', { name: answer }).click();
}

/** Simulates a deep link that the phone's operating system passes to the running app. */
export const openLink = (page: Page, link: string) => page.evaluate((link) => window.postMessage({ link }), link);

/** Simulates a file that another app shares with this one. */
export const share = (page: Page, { name, mimeType: type, buffer }: TestFile) =>
  page.evaluate(
    ({ name, type, bytes }) => window.postMessage({ file: new File([new Uint8Array(bytes)], name, { type }) }),
    { name, type, bytes: [...buffer] },
  );

/** Waits until a file from another app is being uploaded. The app holds a web lock during that time. */
export async function expectSending(page: Page) {
  const locks = () => page.evaluate(async () => (await navigator.locks.query()).held?.map(({ name }) => name));
  await expect.poll(locks, { timeout: 30_000 }).toContain('tavix-background-upload');
}

/** Simulates switching to another app or tab, or back. */
export async function setHidden(page: Page, isHidden: boolean) {
  const change = (state: string) => {
    Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  };
  await Promise.all(page.frames().map((frame) => frame.evaluate(change, isHidden ? 'hidden' : 'visible')));
}

/**
 * Kills the app without a warning, as phones do, and starts it again with everything it has stored. No event handler of
 * the app runs, and no timer or request finishes. Returns the new page. The old one is closed, so its `DocumentSteps`,
 * routes and init scripts are gone, too.
 */
export async function killAndRestart(page: Page): Promise<Page> {
  const context = page.context();
  const browser = await context.newCDPSession(page);
  // Identifies the tab that stands for the phone, and holds the settings of its URL, such as the platform.
  const tab = await page.evaluate(() => ({ ...sessionStorage }));
  const crashed = page.waitForEvent('crash');
  // Rejected, because the page can't respond any more.
  browser.send('Page.crash').catch(() => {});
  await crashed;
  await page.close();

  const restarted = await context.newPage();
  const restoring = await restarted.addInitScript((stored) => {
    if (window === window.top) Object.assign(sessionStorage, stored);
  }, tab);
  await restarted.goto('/');
  await restoring.dispose();
  return restarted;
}

/**
 * Like `killAndRestart`, but the app is in the background by then. It learns that it goes there, and is killed before
 * anything asynchronous that it starts then can finish. To give it time, use `setHidden`, wait, and use `killAndRestart`.
 */
export async function killInBackgroundAndRestart(page: Page): Promise<Page> {
  await setHidden(page, true);
  return killAndRestart(page);
}
