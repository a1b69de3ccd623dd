// Everything that must hold before a change lands.
import { check } from './check.mjs';
import { bin, buildWeb, exportPhones, findChromium, run } from './toolbox.mjs';

// First, since it may have to stop everything.
const chromium = findChromium();
check();
buildWeb();
exportPhones();
run('Journeys in the browser, starts on phones', bin('playwright'), ['test'], { env: { CHROMIUM: chromium } });
console.log('\nEverything holds.');
