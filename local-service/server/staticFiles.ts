import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { dirname, extname, join, normalize, sep } from 'node:path';
import { pipeline } from 'node:stream';
import type { Settings } from '../settings';
import { urlOf } from './http';

const types: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

const sizeOf = async (path: string) => {
  const found = await stat(path).catch(() => null);
  return found?.isFile() ? { size: found.size, version: `"${found.size}-${found.mtimeMs}"` } : null;
};

/** Invalid URL encoding leads to the app's start page, like every unknown path. */
function decodePath(path: string) {
  try {
    return decodeURIComponent(path);
  } catch {
    return '/';
  }
}

/** Serves the web app. Unknown paths get its start page, because the app does its own routing. */
export async function sendStaticFile(
  { webFolder: folder, viewerPage }: Settings,
  message: IncomingMessage,
  response: ServerResponse,
) {
  const pathname = decodePath(urlOf(message).pathname);
  const viewerEngine = /^\/(viewer-engine\.\w+\.wasm)$/.exec(pathname)?.[1];
  const viewerFile =
    pathname === '/viewer-page.html' ? viewerPage : viewerEngine && join(dirname(viewerPage), viewerEngine);
  const wanted = viewerFile || normalize(join(folder, pathname));
  const isInside = wanted === viewerFile || wanted.startsWith(folder + sep);
  const exact = isInside ? await sizeOf(wanted) : null;
  // Only pages fall back to the app. Missing scripts and images are a 404.
  const path = exact ? wanted : join(folder, 'index.html');
  const file = exact ?? (types[extname(pathname)] && extname(pathname) !== '.html' ? null : await sizeOf(path));
  if (!file) {
    response.statusCode = 404;
    return response.end('Not found. Has the web app been built?');
  }
  const isNamedByContent = /[.-][0-9a-f]{20,}\./.test(pathname);
  response.setHeader('Content-Type', types[extname(path)] ?? 'application/octet-stream');
  // The sandboxed viewer has a different origin.
  if (viewerEngine) response.setHeader('Access-Control-Allow-Origin', '*');
  response.setHeader('ETag', file.version);
  response.setHeader('Cache-Control', isNamedByContent ? 'public, max-age=31536000, immutable' : 'no-cache');
  if (message.headers['if-none-match'] === file.version) {
    response.statusCode = 304;
    return response.end();
  }
  response.setHeader('Content-Length', file.size);
  if (message.method === 'HEAD') return response.end();
  // Ignore the error: the client has disconnected, or the file is being built again.
  return pipeline(createReadStream(path), response, () => {});
}
