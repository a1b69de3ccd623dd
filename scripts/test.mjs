// Runs all checks and tests.
import { check } from './check.mjs';
import { bin, buildWeb, exportPhones, findChromium, run } from './toolbox.mjs';

// Check this first, because the script stops if there is no Chromium.
const chromium = await findChromium();
await check(buildWeb, exportPhones);
await run('Journeys in the browser, starts on phones', bin('playwright'), ['test'], { env: { CHROMIUM: chromium } });
console.log('\nEverything holds.');
