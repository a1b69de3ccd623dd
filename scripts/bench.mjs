/*
 * Installs and builds first, then starts the benchmark with this command's arguments.
 */
import { buildWeb, findChromium, install, keepRunning } from './toolbox.mjs';

await install();
await buildWeb();
keepRunning(process.execPath, ['--import', 'tsx', 'bench/run.ts', ...process.argv.slice(2)], {
  CHROMIUM: await findChromium(),
});
