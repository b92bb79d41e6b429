import type { BrowserContextOptions } from '@playwright/test';

/** The browser as a mid-range Android phone in Moscow. */
export const PHONE = {
  viewport: { width: 412, height: 915 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
  locale: 'ru-RU',
  timezoneId: 'Europe/Moscow',
  colorScheme: 'dark',
} satisfies BrowserContextOptions;

/** The smallest phone that every screen is made for. */
export const SMALL_VIEWPORT = { width: 360, height: 720 };
