import { buildWeb, findChromium, install, keepRunning } from './toolbox.mjs';

install();
buildWeb();
keepRunning(process.execPath, ['--import', 'tsx', 'bench/run.ts', ...process.argv.slice(2)], {
  CHROMIUM: findChromium(),
});
