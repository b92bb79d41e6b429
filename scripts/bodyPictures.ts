// Renders every drawing in assets/body as a lit relief into assets/images: npx tsx scripts/bodyPictures.ts
//
// A drawing's groups are its layers. The first is the outline, which is blown up to a rounded body. Each
// further one raises the surface by its `data-raise` (a groove, if negative), blurred by its `data-soften`.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium, type Page } from '@playwright/test';
import { ensureChromium } from './chromium';
import { ROOT } from './paths';
import { inflate, light, soften } from './relief';

const FOLDER = join(ROOT, 'assets/body');
const WIDTH = 887;
const HEIGHT = 1774;
/** A body is flatter than it is wide. */
const DEPTH = 0.85;

/** Runs in the page: how much of each pixel one layer covers, from 0 to 255. */
async function rasterize({ layer, width, height }: { layer: number; width: number; height: number }) {
  const svg = document.querySelector('svg')!.cloneNode(true) as SVGElement;
  const groups = [...svg.querySelectorAll<SVGElement>(':scope > g')];
  groups.forEach((group, index) => index !== layer && group.remove());
  const picture = new Image();
  picture.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(svg))}`;
  await picture.decode();
  const canvas = new OffscreenCanvas(width, height).getContext('2d')!;
  canvas.drawImage(picture, 0, 0, width, height);
  const coverage = new Uint8Array(canvas.getImageData(0, 0, width, height).data).filter(
    (_, at) => at % 4 === 3,
  );
  return {
    coverage,
    raise: Number(groups[layer]!.dataset.raise),
    radius: Number(groups[layer]!.dataset.soften),
  };
}

/** Runs in the page. */
async function encodeWebp({ pixels, width, height }: { pixels: Uint8Array; width: number; height: number }) {
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext('2d')!.putImageData(new ImageData(new Uint8ClampedArray(pixels), width), 0, 0);
  return new Uint8Array(
    await (await canvas.convertToBlob({ type: 'image/webp', quality: 0.94 })).arrayBuffer(),
  );
}

async function readLayer(page: Page, layer: number) {
  const { coverage, ...rest } = await page.evaluate(rasterize, { layer, width: WIDTH, height: HEIGHT });
  return { shape: new Float32Array(coverage).map((value) => value / 255), ...rest };
}

async function renderDrawing(page: Page, svg: string) {
  await page.setContent(svg);
  const outline = (await readLayer(page, 0)).shape;
  const heights = soften(inflate(outline, WIDTH), WIDTH, 2).map((height) => height * DEPTH);
  const layers = await page.locator('svg > g').count();
  for (let layer = 1; layer < layers; layer++) {
    const { shape, raise, radius } = await readLayer(page, layer);
    soften(shape, WIDTH, radius).forEach((share, at) => (heights[at]! += share * raise));
  }
  return page.evaluate(encodeWebp, { pixels: light(heights, outline, WIDTH), width: WIDTH, height: HEIGHT });
}

async function render() {
  const browser = await chromium.launch({ executablePath: await ensureChromium() });
  const page = await browser.newPage();
  for (const name of readdirSync(FOLDER).filter((file) => file.endsWith('.svg'))) {
    const picture = await renderDrawing(page, readFileSync(join(FOLDER, name), 'utf8'));
    writeFileSync(join(ROOT, 'assets/images', name.replace(/svg$/, 'webp')), picture);
  }
  await browser.close();
}

void render();
