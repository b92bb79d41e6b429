// Renders the icons and the splash picture from assets/brand/mark.svg: npx tsx scripts/brandPictures.ts
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { ensureChromium } from './chromium';
import { ROOT } from './paths';

const FOLDER = join(ROOT, 'assets/brand');
const NIGHT = '#000102';

/** `share` is the part of the picture's width that the mark takes. Android tints the white ones itself. */
const PICTURES = [
  { name: 'icon', size: 512, share: 0.72, background: NIGHT },
  // A launcher may crop all but the middle 61 %.
  { name: 'adaptive-icon', size: 432, share: 0.5 },
  { name: 'monochrome-icon', size: 432, share: 0.5, white: true },
  { name: 'notification-icon', size: 96, share: 0.92, white: true },
  { name: 'splash', size: 640, share: 1 },
  { name: 'favicon', size: 48, share: 0.88, background: NIGHT },
];

async function render() {
  const mark = readFileSync(join(FOLDER, 'mark.svg'), 'utf8');
  const browser = await chromium.launch({ executablePath: await ensureChromium() });
  const page = await browser.newPage();
  for (const { name, size, share, background = 'none', white } of PICTURES) {
    await page.setViewportSize({ width: size, height: size });
    await page.setContent(`<style>
      body { margin: 0; height: 100vh; display: grid; place-items: center; background: ${background} }
      svg { width: ${share * size}px; filter: ${white ? 'brightness(0) invert(1)' : 'none'} }
    </style>${mark}`);
    await page.screenshot({ path: join(FOLDER, `${name}.png`), omitBackground: true });
  }
  await browser.close();
}

void render();
