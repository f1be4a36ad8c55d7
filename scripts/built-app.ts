/*
 * Serves a built app over plain Node HTTP. `compress` writes a Brotli copy beside each text-like
 * file, and the handler from `builtApp` sends that copy to browsers that accept it. Without the
 * first step the handler still works and sends the files as they are.
 */
import { createReadStream, existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, normalize, resolve, sep } from 'node:path';
import { brotliCompressSync } from 'node:zlib';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.woff2': 'font/woff2',
  '.json': 'application/json',
  '.wasm': 'application/wasm',
};
const COMPRESSED = new Set(['.html', '.js', '.mjs', '.css', '.svg', '.json', '.wasm']);

/** Compresses the files of a build once, as a host of static files does. */
export function compress(folder: string): void {
  // The names are listed before the first copy is written, and `.br` is not in `COMPRESSED`, so a
  // second run compresses no copies.
  for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
    const file = join(folder, name);
    if (COMPRESSED.has(extname(name))) writeFileSync(`${file}.br`, brotliCompressSync(readFileSync(file)));
  }
}

/** Serves a build; every path that is no file gets the page. */
export function builtApp(folder: string) {
  const base = resolve(folder);
  return (request: IncomingMessage, response: ServerResponse): void => {
    const path = (request.url ?? '/').split('?', 1)[0]!;
    let file = normalize(join(base, path));
    // The separator counts: `/srv/dist-old` begins with `/srv/dist` but lies outside it. A route
    // such as `/lessons` has no extension and gets the page.
    if (!file.startsWith(base + sep) || !extname(file) || !existsSync(file)) file = join(base, 'index.html');
    const type = extname(file);
    // A missing header becomes the text "undefined", which holds no "br", so the plain file goes
    // out. The content type above still comes from the name without `.br`.
    const brotli = existsSync(`${file}.br`) && String(request.headers['accept-encoding']).includes('br');
    response.writeHead(200, {
      'content-type': TYPES[type] ?? 'application/octet-stream',
      'cache-control': path.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
      ...(brotli ? { 'content-encoding': 'br' } : {}),
    });
    createReadStream(brotli ? `${file}.br` : file).pipe(response);
  };
}
