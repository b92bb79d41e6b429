import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

/** One picture for each flavour, named after it; `scripts/supplyPictures.ts` draws them. */
const FOLDER = join(__dirname, '../../pictures');
const SMALL = join(FOLDER, 'small');

/** File names by flavour. They change with the picture, so a phone may keep what it has loaded. */
let names: Map<string, string> | undefined;

function pictureNames() {
  names ??= new Map(
    readdirSync(SMALL).map((file) => {
      const hash = createHash('sha256').update(readFileSync(join(FOLDER, file)));
      return [file.replace('.webp', ''), `supply_${hash.digest('hex').slice(0, 16)}.webp`];
    }),
  );
  return names;
}

export const pictureOf = (flavorId: string): string | undefined => pictureNames().get(flavorId);

export function readSupplyPicture(name: string, size: 'full' | 'small'): Uint8Array | null {
  const [flavorId] = [...pictureNames()].find(([, each]) => each === name) ?? [];
  return flavorId ? readFileSync(join(size === 'full' ? FOLDER : SMALL, `${flavorId}.webp`)) : null;
}
