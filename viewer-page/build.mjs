// Builds the viewer page twice. The app's version is a single HTML file, because a page at a `file:` URL can't load
// other files. The web version loads PDFium from a separate file, so that browsers can cache the compiled code.
import { createHash } from 'node:crypto';
import { mkdir, readFile, stat, writeFile } from 'node:fs/promises';
import { dirname, join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { gzipSync } from 'node:zlib';
import { build } from 'esbuild';

const here = dirname(fileURLToPath(import.meta.url));
const root = resolve(here, '..');
const folder = join(root, 'build');
const output = join(folder, 'viewer-page.html');
const isDevelopment = process.argv.includes('--development');

async function bundle(entry, alias) {
  const result = await build({
    entryPoints: [join(here, 'src', entry)],
    bundle: true,
    alias,
    write: false,
    format: 'iife',
    platform: 'browser',
    target: ['es2022', 'safari16.4'],
    minify: !isDevelopment,
    sourcemap: isDevelopment && 'inline',
    jsx: 'automatic',
    jsxImportSource: 'preact',
    tsconfig: join(here, 'tsconfig.json'),
    loader: { '.svg': 'text', '.css': 'text', '.ttf': 'base64', '.woff2': 'base64' },
    define: { 'process.env.NODE_ENV': '"production"', global: 'globalThis' },
    // PDFium's loader imports Node's modules only when it runs in Node.
    external: ['module', 'fs', 'path', 'url', 'crypto'],
    logLevel: 'warning',
  });
  return result.outputFiles[0].text;
}

/** Documents and images are sent by the app. Only the web version fetches anything: PDFium. */
const policyFor = (engine) =>
  [
    "default-src 'none'",
    "script-src 'unsafe-inline' 'unsafe-eval' blob:",
    'worker-src blob:',
    "style-src 'unsafe-inline'",
    'img-src blob: data:',
    'font-src data:',
    `connect-src data: blob:${engine ? ' http: https:' : ''}`,
  ].join('; ');

// A `</script` inside a string would close the element.
const inline = (script) => script.replaceAll('</script', '<\\/script');

const document = ({ page, packages, engine }) => `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no, viewport-fit=cover">
<meta http-equiv="Content-Security-Policy" content="${policyFor(engine)}">
<title>Document</title>
${engine ? `<script>(compileEngine = () => (compiledEngine = WebAssembly.compileStreaming(fetch('${engine}'))))()</script>` : ''}
</head>
<body>
<div id="viewer"></div>
<script>${inline(page)}</script>
${Object.entries(packages)
  .map(([name, content]) => `<script type="application/octet-stream" id="${name}">${content}</script>`)
  .join('\n')}
</body>
</html>
`;

const packed = (bytes) => gzipSync(bytes, { level: 9 }).toString('base64');

async function buildViewerPage() {
  const [page, worker, library, wasm] = await Promise.all([
    bundle('main.ts'),
    bundle('engine/worker/main.ts', { '@cantoo/pdf-lib': join(here, 'src/engine/worker/pdfLibrary/unpacked.js') }),
    bundle('engine/worker/pdfLibrary/main.ts'),
    readFile(join(root, 'node_modules/@embedpdf/pdfium/dist/pdfium.wasm')),
  ]);
  const packages = { 'engine-worker': inline(worker), 'pdf-library': packed(library) };
  const engine = `viewer-engine.${createHash('sha1').update(wasm).digest('hex')}.wasm`;
  await mkdir(folder, { recursive: true });
  await Promise.all([
    writeFile(output, document({ page, packages: { ...packages, 'engine-wasm': packed(wasm) } })),
    writeFile(join(folder, 'viewer-page-online.html'), document({ page, packages, engine })),
    writeFile(join(folder, engine), wasm),
  ]);
  return output;
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const started = Date.now();
  const path = await buildViewerPage();
  const { size } = await stat(path);
  console.log(`${path}  ${(size / 1e6).toFixed(2)} MB  ${Date.now() - started} ms`);
}
