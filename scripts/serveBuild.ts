import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';
import { SERVICE_PLACEHOLDER } from './exportApp';

/** A page of the app's origin, and so with the app's storage, on which the app does not start. */
export const EMPTY_PAGE = '/__empty';

/** The editor's address carries the day's meals. Node's own limit is 16 KB, at which a reload there is refused. */
export const LONGEST_ADDRESS_BYTES = 512 * 1024;

const CONTENT_TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
};

/** Serves a web build on a free port, with the service's address in place of the placeholder. */
export async function serveBuild(folder: string, serviceUrl: string) {
  const files = new Map<string, Buffer>([
    [EMPTY_PAGE, Buffer.from('<!doctype html><link rel="icon" href="data:,">')],
  ]);

  function read(path: string): Buffer {
    const content = readFileSync(join(folder, path));
    return extname(path) === '.js'
      ? Buffer.from(String(content).replaceAll(SERVICE_PLACEHOLDER, serviceUrl))
      : content;
  }

  const server = createServer({ maxHeaderSize: LONGEST_ADDRESS_BYTES }, (request, response) => {
    const { pathname } = new URL(request.url ?? '/', 'http://app');
    const isRoute = request.headers['sec-fetch-mode'] === 'navigate' && pathname !== EMPTY_PAGE;
    const path = isRoute ? '/index.html' : pathname;
    try {
      const content = files.get(path) ?? read(path);
      files.set(path, content);
      const type = CONTENT_TYPES[extname(path) || '.html'] ?? 'application/octet-stream';
      // The names of these files change with their content.
      const cache = path.startsWith('/_expo/static/') ? 'public, max-age=31536000, immutable' : 'no-cache';
      response.writeHead(200, { 'Content-Type': type, 'Cache-Control': cache }).end(content);
    } catch {
      response.writeHead(404).end();
    }
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');

  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    close: () => server.close().closeAllConnections(),
  };
}
