import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { maya } from '../e2e/people';
import { startAs } from '../e2e/signIn';
import { timeSavedFile } from './savedFile';
import { type Bench, spread } from './tools';

const RELOADS = 10;

function compressedSize(folder: string): number {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith('.js'))
    .reduce((sum, name) => sum + gzipSync(readFileSync(join(folder, name))).length, 0);
}

export const startBench: Bench = async (tools) => {
  const { openPage, report } = tools;
  const page = await openPage();
  await startAs(page, maya, 'Maya Lindqvist');
  const reloads: number[] = [];
  for (let round = 0; round < RELOADS; round += 1) {
    const started = Date.now();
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
    'scripts of the app, compressed': `${(compressedSize('build/web') / 1e6).toFixed(2)} MB`,
    'saved file to the changed screen, median': saved.median,
    'saved file to the changed screen, worst': saved.worst,
  });
};
