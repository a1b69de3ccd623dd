// npm run bench [name …]: prints figures, asserts nothing.
import { listsBench } from './lists';
import { startBench } from './start';
import { type Bench, withTools } from './tools';
import { uploadBench } from './upload';
import { viewerBench } from './viewer';

const benches: Record<string, Bench> = {
  start: startBench,
  lists: listsBench,
  upload: uploadBench,
  viewer: viewerBench,
};

const wanted = process.argv.slice(2);
for (const [name, bench] of Object.entries(benches)) {
  if (wanted.length && !wanted.includes(name)) continue;
  await withTools(bench);
}
process.exit(0);
