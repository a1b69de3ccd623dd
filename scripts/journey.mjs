// Runs some journeys with the current sources. Playwright gets all arguments.
import { bin, buildWeb, exportPhones, findChromium, install, run, runJourneys } from './toolbox.mjs';

const given = process.argv.slice(2);
await findChromium();
await install();
// With `--ui`, Playwright would open its window instead of printing the list.
const listing = ['test', '--list', ...given.filter((argument) => argument !== '--ui')];
const chosen = await run('Finding the journeys', bin('playwright'), listing, { quiet: true });
await buildWeb();
if (chosen.includes('phones/')) await exportPhones();
await runJourneys(given);
