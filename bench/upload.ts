/*
 * Compares uploads through the app's screen with the same uploads as plain requests, once for many
 * small files and once for a single large one. The files lie in a temporary folder, because the
 * browser's file chooser is given paths. During the large upload, a timer also records the highest
 * script memory of the page. The folder is removed even if a measurement fails.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { pdfFile } from '../e2e/files';
import { maya } from '../e2e/people';
import { startAs } from '../e2e/signIn';
import { signInAt } from '../local-service/testing/TestApp';
import { type Bench, inMs, timeOf } from './tools';

const SMALL_FILES = 100;
const LARGE_FILE_BYTES = 190 * 1024 * 1024;

async function timeUploads(page: Page, paths: string[]) {
  await page.getByRole('button', { name: 'Upload', exact: true }).click();
  // Listens before the click that opens the chooser, or the event could be missed. It is awaited
  // only after the clock has started.
  const chooser = page.waitForEvent('filechooser');
  await page.getByText('Upload file', { exact: true }).click();
  const started = Date.now();
  await (await chooser).setFiles(paths);
  // Faster than a locator, which would poll only twice a second and compute the names of all buttons each time.
  const isDone = (text: string) => document.body.textContent?.includes(text);
  // Checks for "100 completed" after the small files and "1 completed" after the large one. The
  // first text doesn't contain the second, so what remains of the first upload can't end the
  // second wait.
  await page.waitForFunction(isDone, `${paths.length} completed`, { polling: 50, timeout: 600_000 });
  return Date.now() - started;
}

export const uploadBench: Bench = async ({ openPage, service, report }) => {
  const folder = mkdtempSync(join(tmpdir(), 'uploads-'));
  const keep = (name: string, content: Buffer) => {
    writeFileSync(join(folder, name), content);
    return join(folder, name);
  };
  try {
    const small = await pdfFile('small.pdf', { extraBytes: 50_000 });
    const large = await pdfFile('large.pdf', { extraBytes: LARGE_FILE_BYTES });
    const app = await signInAt(service, maya);
    // The plain uploads run strictly one after another, so this is the sum of 100 single uploads.
    const plainSmall = await timeOf(async () => {
      for (let index = 0; index < SMALL_FILES; index += 1) {
        await app.upload(new Uint8Array(small.buffer), `plain ${index}.pdf`);
      }
    });
    const plainLarge = await timeOf(() => app.upload(new Uint8Array(large.buffer), 'plain large.pdf'));

    const page = await openPage();
    await startAs(page, maya, 'Maya Lindqvist');
    const paths = Array.from({ length: SMALL_FILES }, (_, index) => keep(`small ${index}.pdf`, small.buffer));
    const queued = await timeUploads(page, paths);

    // The DevTools protocol gives the size of the script heap from outside, without code running
    // in the page.
    const session = await page.context().newCDPSession(page);
    let highest = 0;
    const watch = setInterval(async () => {
      // A failed reading counts as 0, which leaves the maximum as it is and keeps the timer from
      // causing an unhandled rejection.
      const { usedSize } = await session.send('Runtime.getHeapUsage').catch(() => ({ usedSize: 0 }));
      // A peak between two readings, 200 ms apart, can be missed.
      highest = Math.max(highest, usedSize);
    }, 200);
    const queuedLarge = await timeUploads(page, [keep('large.pdf', large.buffer)]);
    clearInterval(watch);
    report('Uploads', {
      [`${SMALL_FILES} small files, by the app / by plain requests`]: `${inMs(queued)} / ${inMs(plainSmall)}`,
      'one of 190 MB, by the app / by a plain request': `${inMs(queuedLarge)} / ${inMs(plainLarge)}`,
      'highest script memory of the page meanwhile': `${Math.round(highest / 1e6)} MB`,
    });
  } finally {
    rmSync(folder, { recursive: true });
  }
};
