// What every command needs first. Only Node's own modules: nothing is installed yet when this runs.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));
export const webBuild = join(root, 'build/web');

/** Expo asks the internet for versions and prompts for choices unless told not to. */
export const quietExpo = { EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', CI: '1', EXPO_NO_DOTENV: '1' };

export function stop(message) {
  console.error(`\n${message}\n`);
  process.exit(1);
}

/** Runs a command to its end; stops everything with a clear line when it fails. */
export function run(title, command, args, { env = {}, quiet = false } = {}) {
  const started = Date.now();
  console.log(`• ${title}`);
  const result = spawnSync(command, args, {
    cwd: root,
    env: { ...process.env, ...env },
    stdio: quiet ? 'pipe' : 'inherit',
    encoding: 'utf8',
    maxBuffer: 1 << 28,
  });
  if (result.error || result.status !== 0) {
    if (quiet) console.error(`${result.stdout ?? ''}${result.stderr ?? ''}`);
    stop(`${title}: failed${result.error ? ` (${result.error.message})` : ''}.`);
  }
  console.log(`  done in ${((Date.now() - started) / 1000).toFixed(1)} s`);
}

export const bin = (name) => join(root, 'node_modules/.bin', name);

function hashOf(paths) {
  const hash = createHash('sha1');
  const visit = (path) => {
    if (!existsSync(path)) return;
    if (statSync(path).isDirectory()) {
      for (const name of readdirSync(path).sort()) if (name !== 'node_modules') visit(join(path, name));
      return;
    }
    hash.update(relative(root, path)).update(readFileSync(path));
  };
  for (const path of paths) visit(join(root, path));
  return hash.digest('hex');
}

/** Does the work only when its inputs differ from those of the last success. */
function whenChanged(stamp, inputs, work) {
  const hash = hashOf(inputs);
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === hash) return;
  work();
  mkdirSync(dirname(stamp), { recursive: true });
  writeFileSync(stamp, hash);
}

export function install() {
  whenChanged(join(root, 'node_modules/.installed'), ['package-lock.json'], () =>
    run('Installing packages (a minute or so, once)', 'npm', ['ci', '--ignore-scripts'], { quiet: true }),
  );
}

function buildViewerPage() {
  whenChanged(
    join(root, 'build/.viewer-page'),
    [
      'viewer-page',
      'src/viewer-bridge',
      'src/xfdf',
      'src/platform/base64.ts',
      'src/platform/pageTextChannel.ts',
      'src/ui/theme',
      'package-lock.json',
    ],
    () => run('Building the viewer page', process.execPath, ['viewer-page/build.mjs'], { quiet: true }),
  );
}

/** The pages that the app carries inside it. */
export function buildPages() {
  buildViewerPage();
  whenChanged(join(root, 'build/.comment-editor'), ['src/comments/editor', 'package-lock.json'], () =>
    run('Building the comment editor', process.execPath, ['src/comments/editor/page/build.mjs'], { quiet: true }),
  );
}

/** What a page holds, its visitors can read: secrets of a phone build stay out of the browser's. */
const noSecrets = () =>
  Object.fromEntries(
    Object.keys(process.env)
      .filter((name) => name.startsWith('TAVIX_SECRET_'))
      .map((name) => [name, '']),
  );

export function buildWeb() {
  buildPages();
  const inputs = [
    'src',
    'public',
    'index.ts',
    'app.config.ts',
    'babel.config.js',
    'metro.config.js',
    'package-lock.json',
  ];
  whenChanged(join(webBuild, '.built-from'), inputs, () => {
    // Built aside and moved into place, so that a service that is running never serves half a build.
    const fresh = `${webBuild}.${process.pid}`;
    run('Building the app', bin('expo'), ['export', '--platform', 'web', '--output-dir', fresh], {
      env: { ...quietExpo, ...noSecrets() },
      quiet: true,
    });
    rmSync(webBuild, { recursive: true, force: true });
    renameSync(fresh, webBuild);
  });
}

export function exportPhones() {
  const folder = join(root, 'build/phones');
  run(
    'Bundling for Android and iOS',
    bin('expo'),
    ['export', '--platform', 'android', '--platform', 'ios', '--output-dir', folder],
    {
      env: quietExpo,
      quiet: true,
    },
  );
  rmSync(folder, { recursive: true, force: true });
}

const onPath = (name) => spawnSync('sh', ['-c', `command -v ${name}`], { encoding: 'utf8' }).stdout.trim();

/** A Chromium for the journeys, the one without windows first since it is the lightest: from the setting, from the PATH, or from Debian's packages where we may install them. */
export function findChromium() {
  const look = () =>
    process.env.CHROMIUM ||
    ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome'].map(onPath).find(Boolean);
  const found = look();
  if (found) return found;
  if (process.getuid?.() === 0 && onPath('apt-get')) {
    run(
      'Installing Chromium',
      'sh',
      ['-c', 'apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y chromium-headless-shell'],
      {
        quiet: true,
      },
    );
    const installed = look();
    if (installed) return installed;
  }
  return stop('The journeys need a Chromium: install it, or name it in the setting CHROMIUM.');
}

/** Starts something that goes on running, and ends it with this process. */
export function keepRunning(command, args, env = {}) {
  const child = spawn(command, args, { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } });
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => child.kill(signal));
  // What runs beside it ends too, and leaves its port free.
  process.on('exit', () => child.kill());
  child.on('exit', (code) => process.exit(code ?? 0));
  return child;
}
