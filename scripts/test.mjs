// Everything that must hold before a change lands.
import { check } from './check.mjs';
import { bin, buildWeb, exportPhones, findChromium, run } from './toolbox.mjs';

check();
buildWeb();
run('Journeys in the browser', bin('playwright'), ['test'], { env: { CHROMIUM: findChromium() } });
exportPhones();
console.log('\nEverything holds.');
