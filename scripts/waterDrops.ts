// Renders the eight levels of assets/ui/water-drop/drop.svg: npx tsx scripts/waterDrops.ts
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { ensureChromium } from './chromium';
import { palettePng } from './palettePng';
import { ROOT } from './paths';

const FOLDER = join(ROOT, 'assets/ui/water-drop');
const SIZE = 512;
const PERCENTS = [0, 15, 30, 45, 60, 75, 90, 100];

/** Where the water's surface lies in the drawing. Empty and full, its waves are outside the drop. */
function surfaceY(percent: number): number {
  if (percent === 0) return 132;
  return percent === 100 ? -4 : 125 - percent * 1.08;
}

/** Runs in the page: the drawing's red, green, blue and alpha bytes. */
async function rasterize({ svg, size }: { svg: string; size: number }) {
  const picture = new Image();
  picture.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
  await picture.decode();
  const canvas = new OffscreenCanvas(size, size).getContext('2d');
  if (!canvas) throw new Error('The browser gave no canvas');
  canvas.drawImage(picture, 0, 0, size, size);
  return new Uint8Array(canvas.getImageData(0, 0, size, size).data);
}

async function render() {
  const drop = readFileSync(join(FOLDER, 'drop.svg'), 'utf8');
  const browser = await chromium.launch({ executablePath: await ensureChromium() });
  const page = await browser.newPage();
  for (const percent of PERCENTS) {
    const svg = drop.replace('id="water"', `transform="translate(0 ${surfaceY(percent)})"`);
    const pixels = await page.evaluate(rasterize, { svg, size: SIZE });
    const name = `water-drop_${String(percent).padStart(3, '0')}_true-alpha_${SIZE}.png`;
    writeFileSync(join(FOLDER, name), palettePng(Buffer.from(pixels), SIZE));
  }
  await browser.close();
}

void render();
