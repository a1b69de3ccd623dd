// Helpers for all scripts. Import only Node's own modules here, because packages may not be installed yet.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { text } from 'node:stream/consumers';
import { fileURLToPath } from 'node:url';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));
const webBuild = join(root, 'build/web');

/** Keeps Expo from checking versions online, from prompting, and from reading .env. */
export const quietExpo = { EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', CI: '1', EXPO_NO_DOTENV: '1' };

export function stop(message) {
  console.error(`\n${message}\n`);
  process.exit(1);
}

/**
 * Runs a command and stops the script if it fails. With `quiet`, prints its output only then, so that several commands
 * can run side by side. Resolves to that output.
 */
export async function run(title, command, args, { env = {}, quiet = false } = {}) {
  const started = Date.now();
  console.log(`• ${title}`);
  const child = spawn(command, args, {
    cwd: root,
    env: { ...process.env, ...env },
    stdio: quiet ? ['ignore', 'pipe', 'pipe'] : 'inherit',
  });
  const end = () => child.kill();
  process.on('exit', end);
  const ended = new Promise((resolve) => child.once('error', resolve).once('close', resolve));
  const [stdout, stderr, result] = await Promise.all([quiet && text(child.stdout), quiet && text(child.stderr), ended]);
  process.off('exit', end);
  if (result !== 0) {
    if (quiet) console.error(stdout + stderr);
    stop(`${title}: failed${result instanceof Error ? ` (${result.message})` : ''}.`);
  }
  console.log(`  ${title}: done in ${((Date.now() - started) / 1000).toFixed(1)} s`);
  return stdout;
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

/** Runs `work` only if the input files have changed since the last success. */
async function whenChanged(stamp, inputs, work) {
  const hash = hashOf(inputs);
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === hash) return;
  await work();
  mkdirSync(dirname(stamp), { recursive: true });
  writeFileSync(stamp, hash);
}

export function install() {
  return whenChanged(join(root, 'node_modules/.installed'), ['package-lock.json'], () =>
    run('Installing packages (a minute or so, once)', 'npm', ['ci', '--ignore-scripts'], { quiet: true }),
  );
}

const viewerPageSources = [
  'viewer-page',
  'src/viewer-bridge',
  'src/xfdf',
  'src/platform',
  'src/ui/theme',
  'stubs',
  'package-lock.json',
];
const commentEditorSources = ['src/comments/editor', 'package-lock.json'];

export const pageSources = [...viewerPageSources, ...commentEditorSources];

/** Builds the web pages that are bundled with the app: the viewer and the comment editor. */
export async function buildPages() {
  await whenChanged(join(root, 'build/.viewer-page'), viewerPageSources, () =>
    run('Building the viewer page', process.execPath, ['viewer-page/build.mjs'], { quiet: true }),
  );
  await whenChanged(join(root, 'build/.comment-editor'), commentEditorSources, () =>
    run('Building the comment editor', process.execPath, ['src/comments/editor/page/build.mjs'], { quiet: true }),
  );
}

/** Removes secrets from the environment, because everyone can read the scripts of a web page. */
const noSecrets = () =>
  Object.fromEntries(
    Object.keys(process.env)
      .filter((name) => name.startsWith('TAVIX_SECRET_'))
      .map((name) => [name, '']),
  );

const bundleSources = [
  'src',
  'index.ts',
  'app.config.ts',
  'native',
  'babel.config.js',
  'metro.config.js',
  'package-lock.json',
];

export async function buildWeb() {
  await buildPages();
  await whenChanged(join(webBuild, '.built-from'), ['public', ...bundleSources], async () => {
    // Build into a temporary folder, so that a running service never serves an incomplete build.
    const fresh = `${webBuild}.${process.pid}`;
    await run('Building the app', bin('expo'), ['export', '--platform', 'web', '--output-dir', fresh], {
      env: { ...quietExpo, ...noSecrets(), TAVIX_BROWSER_BUILD: '1' },
      quiet: true,
    });
    rmSync(webBuild, { recursive: true, force: true });
    renameSync(fresh, webBuild);
  });
}

/** Returns undefined if there is no Hermes compiler for this operating system. */
function findHermes() {
  const system = process.platform === 'linux' ? `linux-${process.arch}` : process.platform;
  const folder = { 'linux-x64': 'linux64-bin', darwin: 'osx-bin', win32: 'win64-bin' }[system];
  return folder && join(root, 'node_modules/hermes-compiler/hermesc', folder, 'hermesc');
}

/** Bundles the app like the native projects do: not minified, then compiled by Hermes. */
export async function exportPhones() {
  await buildPages();
  const folder = join(root, 'build/phones');
  const platforms = ['android', 'ios'];
  await whenChanged(join(folder, '.built-from'), [...bundleSources, ...pageSources], async () => {
    rmSync(folder, { recursive: true, force: true });
    const choice = platforms.flatMap((platform) => ['--platform', platform]);
    const form = ['--no-minify', '--no-bytecode', '--output-dir', folder];
    // Release builds need an https service, whose links open the app. The tests redirect its requests to a local
    // service.
    const options = { env: { ...quietExpo, EXPO_PUBLIC_SERVICE: 'https://localhost' }, quiet: true };
    const [native] = await Promise.all([
      run('Reading the native settings', bin('expo'), ['config', '--type', 'introspect', '--json'], options),
      run('Bundling for Android and iOS', bin('expo'), ['export', ...choice, ...form], options),
    ]);
    writeFileSync(join(folder, 'config.json'), native);
    const hermes = findHermes();
    if (!hermes) return console.log("• Not compiled: the phones' engine has no compiler for this machine");
    const compile = (platform) => {
      const scripts = join(folder, '_expo/static/js', platform);
      const options = ['-w', '-O0', '-emit-binary', '-out', join(folder, `${platform}.hbc`)];
      return run(`Compiling for ${platform}`, hermes, [...options, join(scripts, readdirSync(scripts)[0])], {
        quiet: true,
      });
    };
    await Promise.all(platforms.map(compile));
  });
}

const onPath = (name) => spawnSync('sh', ['-c', `command -v ${name}`], { encoding: 'utf8' }).stdout.trim();

/**
 * Returns the path of a Chromium: from the setting CHROMIUM, from the PATH, or newly installed with apt. Prefers the
 * headless shell, which uses the least memory.
 */
export async function findChromium() {
  const look = () =>
    process.env.CHROMIUM ||
    ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome'].map(onPath).find(Boolean);
  const found = look();
  if (found) return found;
  if (process.getuid?.() === 0 && onPath('apt-get')) {
    await run(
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

/** Runs the journeys that these arguments of Playwright choose, or all. */
export async function runJourneys(choice = []) {
  const env = { CHROMIUM: await findChromium() };
  await run('Journeys in the browser, starts on phones', bin('playwright'), ['test', ...choice], { env });
}

/** Starts a background process that ends together with this one. */
export function keepRunning(command, args, env = {}) {
  const child = spawn(command, args, { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } });
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => child.kill(signal));
  // If one background process ends, stop the others, too, to free their ports.
  process.on('exit', () => child.kill());
  child.on('exit', (code) => process.exit(code ?? 0));
  return child;
}
