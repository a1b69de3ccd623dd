// Runs all checks and tests.
import { check } from './check.mjs';
import { buildWeb, exportPhones, findChromium, runJourneys } from './toolbox.mjs';

// Check this first, because the script stops if there is no Chromium.
await findChromium();
await check(buildWeb, exportPhones);
await runJourneys();
console.log('\nEverything holds.');
