/*
 * Serves the map pages' files by name: the library's script and styles, the drawn style as JSON,
 * and a logo. An asset is read or drawn when first asked for, then kept in `read` while the
 * process runs.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { drawMapStyle } from './mapStyle';

const library = (name: string) => () => readFileSync(require.resolve(`maplibre-gl/dist/${name}`));

/** All that the map pages ask for. */
const ASSETS: Record<string, { type: string; read: () => Uint8Array }> = {
  'maplibre.js': { type: 'text/javascript; charset=utf-8', read: library('maplibre-gl.js') },
  'maplibre.css': { type: 'text/css; charset=utf-8', read: library('maplibre-gl.css') },
  'styles/liberty': { type: 'application/json', read: () => Buffer.from(JSON.stringify(drawMapStyle())) },
  'ozon-logo.png': { type: 'image/png', read: () => readFileSync(join(__dirname, 'ozon-logo.png')) },
};

const read = new Map<string, Uint8Array>();

export function readMapAsset(name: string): { type: string; content: Uint8Array } | null {
  // Without the own-key check, a name such as `toString` would find an inherited member.
  if (!Object.hasOwn(ASSETS, name)) return null;
  const { type, read: readAsset } = ASSETS[name]!;
  const content = read.get(name) ?? readAsset();
  read.set(name, content);
  return { type, content };
}
