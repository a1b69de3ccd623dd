// Runs some journeys with the current sources. Playwright gets all arguments except `--plain`.
import { bin, buildWeb, exportPhones, findChromium, install, run, runJourneys } from './toolbox.mjs';

const given = process.argv.slice(2).filter((argument) => argument !== '--plain');
// Playwright rejects unknown options, so its configuration reads this one from the environment.
if (process.argv.includes('--plain')) process.env.PLAIN = '1';
await findChromium();
await install();
// With `--ui`, Playwright would open its window instead of printing the list.
const listing = ['test', '--list', ...given.filter((argument) => argument !== '--ui')];
const chosen = await run('Finding the journeys', bin('playwright'), listing, { quiet: true });
await buildWeb();
if (chosen.includes('phones/')) await exportPhones();
await runJourneys(given);
