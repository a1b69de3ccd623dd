// Runs all checks and tests.
import { check } from './check.mjs';
import { bin, buildWeb, exportPhones, findChromium, run } from './toolbox.mjs';

// Check this first, because the script stops if there is no Chromium.
const chromium = findChromium();
check();
buildWeb();
exportPhones();
run('Journeys in the browser, starts on phones', bin('playwright'), ['test'], { env: { CHROMIUM: chromium } });
console.log('\nEverything holds.');
