// Starts the app with hot reload, and on another port the local service, which restarts after changes.
import { bin, buildPages, install, keepRunning, quietExpo } from './toolbox.mjs';

await install();
await buildPages();
const servicePort = process.env.PORT ?? '8300';
const appPort = String(Number(servicePort) + 1);
keepRunning(bin('tsx'), ['watch', '--clear-screen=false', 'local-service/main.ts'], { PORT: servicePort });
keepRunning(bin('expo'), ['start', '--web', '--localhost', '--port', appPort], {
  ...quietExpo,
  CI: '',
  EXPO_PUBLIC_SERVICE: `http://localhost:${servicePort}`,
});
console.log(`The app, with hot reload: http://localhost:${appPort}`);
