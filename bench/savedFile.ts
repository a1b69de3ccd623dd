/*
 * Starts the Expo development server on a free port, connects it to the given service, and
 * rewrites the label of one button in several rounds. Each round is timed from the write until a
 * browser page shows the new text. This changes a real source file in the working folder, so its
 * content is read once at the start and written back at the end.
 */
import { spawn } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import type { Tools } from './tools';

const FILE = 'src/session/ComponentSignIn.tsx';
const LABEL = "label={t('componentSignIn.btnSignIn')}";
const ROUNDS = 8;

const findFreePort = () =>
  new Promise<number>((resolve, reject) => {
    // Port 0 lets the system choose. The server is closed before the promise resolves, so that
    // Expo can take the port.
    const server = createServer().once('error', reject);
    server.listen(0, () => {
      const { port } = server.address() as { port: number };
      server.close(() => resolve(port));
    });
  });

/** Edits a source file while the app runs with hot reload. Returns the times until the screen shows each change. */
export async function timeSavedFile({ openPage, service }: Tools) {
  const port = await findFreePort();
  const developing = spawn('node_modules/.bin/expo', ['start', '--web', '--port', String(port)], {
    stdio: 'ignore',
    env: { ...process.env, CI: '', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', EXPO_PUBLIC_SERVICE: service },
  });
  const source = readFileSync(FILE, 'utf8');
  // Without the label, `replace` would change nothing and the first round would wait for a text
  // that never comes.
  if (!source.includes(LABEL)) throw new Error(`${FILE} has no longer what this bench changes`);
  const restore = () => writeFileSync(FILE, source);
  // Restore the file even if the benchmark is interrupted.
  process.on('exit', restore);
  // A signal alone would end the process without the `exit` event, and so without `restore`.
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => process.exit(1));
  try {
    const page = await openPage({ baseURL: `http://localhost:${port}` });
    const open = () => page.goto('/').catch(() => undefined);
    // `open` gives undefined while the server refuses connections, so this tries again until it
    // answers.
    while (!(await open())) await page.waitForTimeout(500);
    await page.getByRole('button', { name: 'Sign in', exact: true }).waitFor({ timeout: 180_000 });
    const times: number[] = [];
    for (let round = 1; round <= ROUNDS; round += 1) {
      const started = Date.now();
      // Starts from the original text each time, so the label is found again. The number keeps the
      // text of the previous round from ending the wait.
      writeFileSync(FILE, source.replace(LABEL, `label="Change ${round}"`));
      await page.getByRole('button', { name: `Change ${round}` }).waitFor();
      times.push(Date.now() - started);
    }
    return times;
  } finally {
    restore();
    developing.kill();
  }
}
