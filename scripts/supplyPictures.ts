// Draws the packages of the local service's supplies, one for each flavour: npx tsx scripts/supplyPictures.ts
import { rmSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium, type Page } from '@playwright/test';
import { PROGRAMMES, type Item } from '../service/world/supply/programmes';
import { ensureChromium } from './chromium';
import { ROOT } from './paths';

const FOLDER = join(ROOT, 'service/pictures');
const FULL = { width: 512, height: 600 };
const SMALL = { width: 192, height: 225 };

/** A package's colour and the sign on its label, in a box of 100 by 100. */
const FLAVORS: Record<string, { color: string; sign: string }> = {
  'Без вкуса': {
    color: '#8E9AA0',
    sign: '<path d="M6 78Q30 72 50 26q20 46 44 52z"/><path d="M24 88h52" stroke-width="7"/>',
  },
  Шоколад: {
    color: '#7B4A31',
    sign: '<g transform="rotate(-14 50 50)"><rect x="12" y="12" width="35" height="35" rx="6"/><rect x="53" y="12" width="35" height="35" rx="6"/><rect x="12" y="53" width="35" height="35" rx="6"/><rect x="53" y="53" width="35" height="35" rx="6"/></g>',
  },
  Ваниль: {
    color: '#C79A45',
    sign: `${[0, 72, 144, 216, 288].map((turn) => `<ellipse cx="50" cy="25" rx="15" ry="22" transform="rotate(${turn} 50 50)"/>`).join('')}<circle cx="50" cy="50" r="9" class="gap"/>`,
  },
  Клубника: {
    color: '#C4485A',
    sign: '<path d="M50 94C24 80 10 58 14 42c3-12 20-16 36-9 16-7 33-3 36 9 4 16-10 38-36 52z"/><path d="M28 22q14-2 22 8 8-10 22-8-6-10-16-10l-6-8-6 8q-10 0-16 10z"/><g class="gap"><circle cx="36" cy="50" r="3.5"/><circle cx="64" cy="50" r="3.5"/><circle cx="50" cy="62" r="3.5"/><circle cx="42" cy="76" r="3.5"/><circle cx="58" cy="76" r="3.5"/></g>',
  },
  Печенье: {
    color: '#A9773F',
    sign: '<circle cx="50" cy="50" r="42"/><g class="gap"><circle cx="36" cy="36" r="7"/><circle cx="63" cy="32" r="5"/><circle cx="68" cy="58" r="7.5"/><circle cx="42" cy="66" r="6"/></g>',
  },
  Апельсин: {
    color: '#D27A2C',
    sign: `<circle cx="50" cy="50" r="43"/><circle cx="50" cy="50" r="34" class="gap"/>${[0, 60, 120, 180, 240, 300].map((turn) => `<path d="M50 46L37 23q13-8 26 0z" transform="rotate(${turn} 50 50)"/>`).join('')}`,
  },
  Вишня: {
    color: '#9B2C45',
    sign: '<circle cx="28" cy="72" r="20"/><circle cx="72" cy="66" r="20"/><path d="M30 54Q40 26 66 10Q62 30 70 48" fill="none" stroke-width="6"/>',
  },
  Банан: {
    color: '#C2A02E',
    sign: '<path d="M78 8q8 0 8 8 8 34-16 56-22 20-50 14-8-4-4-10 30-6 44-26 12-18 12-38 0-4 6-4z"/>',
  },
};

/** Outlines in a drawing of 512 by 600, each with the place of its label. */
const PACKAGES = {
  pouch: {
    outline:
      'M112 62h288q10 0 10 10l-6 34q24 190 10 412-2 26-28 26H126q-26 0-28-26-14-222 10-412l-6-34q0-10 10-10z',
    details: '<path d="M106 106h300M107 118h298" class="seam"/>',
    label: { top: 262, bottom: 544 },
  },
  jar: {
    outline: 'M136 168q0-26 26-26h188q26 0 26 26v336q0 40-40 40H176q-40 0-40-40z',
    details:
      '<path d="M150 84q0-12 12-12h188q12 0 12 12v58H150z" class="lid"/><path d="M172 88v46M200 88v46M228 88v46M256 88v46M284 88v46M312 88v46M340 88v46" class="seam"/>',
    label: { top: 292, bottom: 470 },
  },
  bar: {
    outline:
      'M164 70l12 10 12-10 12 10 12-10 12 10 12-10 12 10 8-6 8 6 12-10 12 10 12-10 12 10 12-10 12 10 12-10v472l-12-10-12 10-12-10-12 10-12-10-12 10-12-10-8 6-8-6-12 10-12-10-12 10-12-10-12 10-12-10-12 10z',
    details: '<path d="M164 104h184M164 508h184" class="seam"/>',
    label: { top: 262, bottom: 486 },
  },
};

function packageOf({ food }: Item) {
  if (food === 'creatine') return PACKAGES.jar;
  return food === 'protein_bar' ? PACKAGES.bar : PACKAGES.pouch;
}

function draw(item: Item, flavor: string): string {
  const { outline, details, label } = packageOf(item);
  const look = FLAVORS[flavor];
  if (!look) throw new Error(`How does «${flavor}» look?`);
  const words = item.title.replace(/ (без вкуса|со вкусом|моногидрат)$/, '').split(' ');
  const name = words.pop() ?? '';
  const middle = (label.top + label.bottom) / 2;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 600">
    <style>
      .sign { fill: #f7f1e4; stroke: #f7f1e4; stroke-width: 0; stroke-linecap: round }
      .gap { fill: ${look.color} }
      .seam { fill: none; stroke: #000; stroke-opacity: .13; stroke-width: 3 }
      .lid { fill: #2a2b2e }
      text { font: 600 34px Roboto, sans-serif; fill: #2a2b2e; text-anchor: middle }
      .kind { font-size: 23px; font-weight: 500; fill-opacity: .7 }
    </style>
    <defs>
      <linearGradient id="round"><stop stop-opacity=".2"/><stop offset=".16" stop-opacity="0"/>
        <stop offset=".3" stop-color="#fff" stop-opacity=".2"/><stop offset=".46" stop-color="#fff" stop-opacity="0"/>
        <stop offset=".8" stop-opacity="0"/><stop offset="1" stop-opacity=".26"/></linearGradient>
      <clipPath id="body"><path d="${outline}"/></clipPath>
    </defs>
    <g clip-path="url(#body)">
      <path fill="#e9e0cd" d="M0 0h512v600H0z"/>
      <path fill="${look.color}" d="M0 ${label.top}h512v${label.bottom - label.top}H0z"/>
    </g>
    ${details}
    <text x="256" y="${label.top - 66}" class="kind">${words.join(' ')}</text>
    <text x="256" y="${label.top - 32}">${name[0]?.toUpperCase()}${name.slice(1)}</text>
    <g class="sign" transform="translate(196 ${middle - 60}) scale(1.2)">${look.sign}</g>
    <path fill="url(#round)" d="${outline}"/>
  </svg>`;
}

/** Runs in the page. */
async function encode({ svg, width, height }: { svg: string; width: number; height: number }) {
  const picture = new Image();
  picture.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
  await picture.decode();
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext('2d')!.drawImage(picture, 0, 0, width, height);
  const blob = await canvas.convertToBlob({ type: 'image/webp', quality: 0.82 });
  return [...new Uint8Array(await blob.arrayBuffer())];
}

async function save(page: Page, path: string, svg: string, size: typeof FULL) {
  writeFileSync(path, Buffer.from(await page.evaluate(encode, { svg, ...size })));
}

async function render() {
  rmSync(FOLDER, { recursive: true, force: true });
  mkdirSync(join(FOLDER, 'small'), { recursive: true });
  const browser = await chromium.launch({ executablePath: await ensureChromium() });
  const page = await browser.newPage();
  for (const item of PROGRAMMES.flatMap(({ items }) => items)) {
    for (const [id, flavor] of Object.entries(item.flavors)) {
      const svg = draw(item, flavor);
      await save(page, join(FOLDER, `${id}.webp`), svg, FULL);
      await save(page, join(FOLDER, 'small', `${id}.webp`), svg, SMALL);
    }
  }
  await browser.close();
}

void render();
