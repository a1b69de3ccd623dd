/*
 * Measures how quickly the app starts and how quickly a developer sees a change. It reloads a
 * signed-in page until a known document appears, then has a source file changed under the
 * development server, and finally adds up the compressed scripts of the HTML page. The first
 * browser context is closed before the development server starts, so that it takes no time from
 * the second measurement.
 */
import { gzipSync } from 'node:zlib';
import { maya } from '../e2e/people';
import { startAs } from '../e2e/signIn';
import { timeSavedFile } from './savedFile';
import { type Bench, spread } from './tools';

const RELOADS = 10;

/** Returns the compressed size of the scripts in the HTML page. All others are loaded after the first documents. */
async function sizeOfFirstScripts(service: string) {
  const page = await (await fetch(service)).text();
  // The captured path may be relative, so it is resolved against the service's URL. `fetch`
  // returns the body already decompressed, therefore the size is computed by compressing it again.
  const sizes = [...page.matchAll(/<script src="([^"]+)"/g)].map(async ([, path]) => {
    const script = await (await fetch(new URL(path, service))).arrayBuffer();
    return gzipSync(new Uint8Array(script)).length;
  });
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
}

export const startBench: Bench = async (tools) => {
  const { openPage, report } = tools;
  const page = await openPage();
  await startAs(page, maya, 'Maya Lindqvist');
  const reloads: number[] = [];
  for (let round = 0; round < RELOADS; round += 1) {
    const started = Date.now();
    // Returns as soon as the new document replaces the old one. The wait on the next line
    // therefore can't find the text of the page before the reload.
    await page.reload({ waitUntil: 'commit' });
    await page.getByText('Lisbon Itinerary').waitFor();
    reloads.push(Date.now() - started);
  }
  await page.context().close();
  const { median, worst } = spread(reloads);
  const saved = spread(await timeSavedFile(tools));
  report('Start', {
    'reload to the first page of documents, median': median,
    'reload to the first page of documents, worst': worst,
    'scripts before the first documents, compressed': `${((await sizeOfFirstScripts(tools.service)) / 1e6).toFixed(2)} MB`,
    'saved file to the changed screen, median': saved.median,
    'saved file to the changed screen, worst': saved.worst,
  });
};
