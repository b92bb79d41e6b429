import { join } from 'node:path';
import { defineConfig } from '@playwright/test';
import { PHONE } from './e2e/support/phone';
import { findChromium } from './scripts/chromium';
import { BUILD_DIR } from './scripts/paths';

// The service runs in the test's process and must agree with the browser on what day it is.
process.env.TZ = PHONE.timezoneId;

export default defineConfig({
  testDir: 'e2e',
  // Git ignores *.local.ts: scripts for looking at a screen, which run only when named.
  testMatch: process.env.WITH_THROWAWAYS ? /\.(journey|local)\.ts$/ : /\.journey\.ts$/,
  outputDir: join(BUILD_DIR, 'failures'),
  fullyParallel: true,
  timeout: 120_000,
  // For busy machines; a step that succeeds doesn't wait for it.
  expect: { timeout: 20_000 },
  reporter: 'list',
  use: {
    ...PHONE,
    // A tap must not land beside what is still on its way in a sheet.
    contextOptions: { reducedMotion: 'reduce' },
    actionTimeout: 15_000,
    screenshot: 'only-on-failure',
    launchOptions: { executablePath: findChromium() },
  },
});
