// Renders the lettering on the local service's map markers: npx tsx scripts/mapLogo.ts
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { ensureChromium } from './chromium';
import { ROOT } from './paths';

const FOLDER = join(ROOT, 'service/world/supply/map');

async function render() {
  const browser = await chromium.launch({ executablePath: await ensureChromium() });
  const page = await browser.newPage({ viewport: { width: 192, height: 56 } });
  const svg = readFileSync(join(FOLDER, 'ozon-logo.svg'), 'utf8');
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${svg}`);
  await page.screenshot({ path: join(FOLDER, 'ozon-logo.png'), omitBackground: true });
  await browser.close();
}

void render();
