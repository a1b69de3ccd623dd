import { buildWeb, install, keepRunning } from './toolbox.mjs';

install();
buildWeb();
keepRunning(process.execPath, ['--import', 'tsx', 'local-service/main.ts']);
