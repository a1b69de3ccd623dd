/*
 * Installs packages and builds the web app where inputs changed, then runs the local service.
 */
import { buildWeb, install, keepRunning } from './toolbox.mjs';

await install();
await buildWeb();
keepRunning(process.execPath, ['--import', 'tsx', 'local-service/main.ts']);
