/*
 * Prepares packages and pages, runs the checks concurrently, and starts the unit tests last. Other
 * scripts can import `check` and pass it more work.
 */
import { pathToFileURL } from 'node:url';
import { bin, buildPages, install, run } from './toolbox.mjs';

/** Each check uses one core, so they run side by side, together with other work that needs the packages and pages. */
export async function check(...others) {
  await install();
  await buildPages();
  const inspect = (title, command, ...args) => run(title, bin(command), args, { quiet: true });
  const folders = ['src', 'viewer-page/src', 'local-service'];
  const directions = ['--config', '.dependency-cruiser.cjs', '--output-type', 'err'];
  // `others` holds functions, not promises, so their work can't start before the packages and
  // pages are ready.
  await Promise.all([
    inspect('Lint and format', 'biome', 'ci', '--error-on-warnings', '.'),
    inspect('Import directions and cycles', 'depcruise', ...folders, ...directions),
    inspect('Types: phone', 'tsc', '--noEmit', '-p', 'tsconfig.json'),
    inspect('Types: browser', 'tsc', '--noEmit', '-p', 'tsconfig.web.json'),
    inspect('Types: service and journeys', 'tsc', '--noEmit', '-p', 'tsconfig.node.json'),
    inspect('Types: viewer page', 'tsc', '--noEmit', '-p', 'viewer-page/tsconfig.json'),
    ...others.map((work) => work()),
  ]);
  // Not reached if anything above rejects.
  await run('Unit tests', bin('jest'), []);
}

// Importing this module runs nothing; only starting Node with it does.
if (import.meta.url === pathToFileURL(process.argv[1]).href) await check();
