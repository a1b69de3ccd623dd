// Everything that must hold before a change lands.
import { check } from './check.mjs';
import { bin, buildWeb, exportPhones, findChromium, run } from './toolbox.mjs';

// First, since it may have to stop everything.
const chromium = findChromium();
check();
buildWeb();
run('Journeys in the browser', bin('playwright'), ['test'], { env: { CHROMIUM: chromium } });
exportPhones();
console.log('\nEverything holds.');
