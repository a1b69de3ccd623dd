import { pathToFileURL } from 'node:url';
import { bin, buildPages, install, run } from './toolbox.mjs';

export function check() {
  install();
  buildPages();
  run('Lint and format', bin('biome'), ['ci', '--error-on-warnings', '.']);
  run('Import directions and cycles', bin('depcruise'), [
    'src',
    'viewer-page/src',
    'local-service',
    '--config',
    '.dependency-cruiser.cjs',
    '--output-type',
    'err',
  ]);
  run('Types: phone', bin('tsc'), ['--noEmit', '-p', 'tsconfig.json']);
  run('Types: browser', bin('tsc'), ['--noEmit', '-p', 'tsconfig.web.json']);
  run('Types: service and journeys', bin('tsc'), ['--noEmit', '-p', 'tsconfig.node.json']);
  run('Types: viewer page', bin('tsc'), ['--noEmit', '-p', 'viewer-page/tsconfig.json']);
  run('Unit tests', bin('jest'), []);
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) check();
