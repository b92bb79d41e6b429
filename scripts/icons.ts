/**
 * Adds Material Design icons to the app's own table: `npx tsx scripts/icons.ts fire cart-outline`.
 * An icon font would make every start pay for seven thousand icons; the table holds only those we draw.
 */
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import * as mdi from '@mdi/js';

const TABLE = join(__dirname, '../src/ui/iconPaths.ts');
const LOCK = `${TABLE}.lock`;
const LOCK_WAIT_MS = 10_000;
const allPaths = new Map<string, unknown>(Object.entries(mdi));

function pathOf(name: string) {
  if (!/^[a-z][a-z0-9]*(-[a-z0-9]+)*$/.test(name)) return undefined;
  return allPaths.get(`mdi-${name}`.replace(/-(.)/g, (_, first: string) => first.toUpperCase()));
}

function namesInTable(): string[] {
  const table = existsSync(TABLE) ? readFileSync(TABLE, 'utf8') : '';
  return table.match(/(?<=^ {2}')[a-z0-9-]+/gm) ?? [];
}

function tableOf(names: string[]): string {
  return `// Written by scripts/icons.ts. Material Design Icons by Pictogrammers, Apache License 2.0.
// prettier-ignore
export const iconPaths = {
${names.map((name) => `  '${name}': '${pathOf(name)}',`).join('\n')}
};
`;
}

/** Two runs at once would each write the table without the other's icons. */
async function takeLock() {
  for (let waitedMs = 0; waitedMs < LOCK_WAIT_MS; waitedMs += 50) {
    // A recursive mkdir names the folder only to the caller that created it.
    if (mkdirSync(LOCK, { recursive: true })) return;
    await sleep(50);
  }
  throw new Error(`${LOCK} is still there. Remove it if no other run is at work.`);
}

async function addIcons(wanted: string[]) {
  const unknown = wanted.filter((name) => !pathOf(name));
  if (unknown.length) throw new Error(`No such icon: ${unknown.join(', ')}. Nothing was added.`);

  await takeLock();
  try {
    const names = [...new Set([...namesInTable(), ...wanted])].sort();
    // Renamed into place, so that a running bundler never reads half a table.
    const draft = join(LOCK, 'draft');
    writeFileSync(draft, tableOf(names));
    renameSync(draft, TABLE);
    console.log(`${names.length} icons in src/ui/iconPaths.ts`);
  } finally {
    rmSync(LOCK, { recursive: true });
  }
}

addIcons(process.argv.slice(2)).catch((error: Error) => {
  console.error(error.message);
  process.exitCode = 1;
});
