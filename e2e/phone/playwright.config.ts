import { join } from 'node:path';
import { defineConfig } from '@playwright/test';
import journeys from '../../playwright.config';
import { BUILD_DIR } from '../../scripts/paths';

// Walks share the journeys' runner and time zone, but start no browser.
export default defineConfig({
  ...journeys,
  testDir: '.',
  testMatch: /\.walk\.ts$/,
  outputDir: join(BUILD_DIR, 'walk-failures'),
  use: {},
});
