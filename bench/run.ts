// Usage: npm run bench [name …]. Prints measurements, but checks nothing.

import { annotationsBench } from './annotations';
import { cloudBench } from './cloud';
import { linksBench } from './links';
import { listsBench } from './lists';
import { notificationsBench } from './notifications';
import { pagesBench } from './pages';
import { sharingBench } from './sharing';
import { startBench } from './start';
import { type Bench, withTools } from './tools';
import { uploadBench } from './upload';
import { viewerBench } from './viewer';

/**
 * The keys are the names accepted on the command line. Their order here decides the order of the
 * runs, whatever the order of the arguments.
 */
const benches: Record<string, Bench> = {
  start: startBench,
  lists: listsBench,
  upload: uploadBench,
  viewer: viewerBench,
  annotations: annotationsBench,
  pages: pagesBench,
  notifications: notificationsBench,
  sharing: sharingBench,
  links: linksBench,
  cloud: cloudBench,
};

async function run(wanted: string[]) {
  for (const [name, bench] of Object.entries(benches)) {
    // Awaited one by one, so that benchmarks don't slow each other down. Each gets its own service
    // and browser.
    if (wanted.length === 0 || wanted.includes(name)) await withTools(bench);
  }
}

// A failing benchmark ends the run with code 1, and those after it don't start.
run(process.argv.slice(2)).then(
  () => process.exit(0),
  (error) => {
    console.error(error);
    process.exit(1);
  },
);
