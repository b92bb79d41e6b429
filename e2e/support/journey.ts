import { test as base, expect, type BrowserContext, type ConsoleMessage, type Page } from '@playwright/test';
import { resetPhone } from '@/platform/memoryPhone';
import { startService, type TestService } from '@testing/startService';
import { unlistedKeys, type WrittenKeys } from '@testing/unlistedKeys';
import { buildFolder } from '../../scripts/paths';
import { serveBuild } from '../../scripts/serveBuild';
import { createApp, type App } from './app';
import { startBackEnd } from './backEnd';

interface Journey {
  /** When the journey begins, for phone and service alike. Change it with `test.use({ now })`. */
  now: string;
  service: TestService;
  app: App;
  /** A second phone on the same service, for another member. Its errors count as well. */
  otherPhone: { app: App; page: Page };
  /** A journey that ends with any is red. One that provokes an error takes it out: `consoleErrors.splice(0)`. */
  consoleErrors: string[];
  /** A journey that has written a key which `memberStores` doesn't list is red. */
  writtenKeys: WrittenKeys;
}

interface Worker {
  urls: { app: string; service: string };
}

/** The browser logs every refused or lost request, which journeys bring about on purpose. */
const isFailedRequestTo = (url: string, message: ConsoleMessage) =>
  message.text().startsWith('Failed to load resource') && message.location().url.startsWith(`${url}/`);

function collectErrors(phone: BrowserContext, errors: string[], serviceUrl: string) {
  phone.on('weberror', (event) => errors.push(event.error().stack || String(event.error())));
  phone.on('console', (message) => {
    if (message.type() !== 'error' || isFailedRequestTo(serviceUrl, message)) return;
    errors.push(`${message.text()} (${message.location().url})`);
  });
}

/** Runs in the page. The console is the one way out of it that a restart cannot overtake. */
function reportWrittenKeys() {
  const { put } = IDBObjectStore.prototype;
  IDBObjectStore.prototype.put = function (value, key) {
    console.debug(`written keys ${String(key)}`);
    return put.call(this, value, key);
  };
  const { setItem } = Storage.prototype;
  Storage.prototype.setItem = function (key, value) {
    console.debug(`written secrets ${key}`);
    setItem.call(this, key, value);
  };
}

export const test = base.extend<Journey, Worker>({
  urls: [
    // eslint-disable-next-line no-empty-pattern -- Playwright reads what a fixture needs from this pattern.
    async ({}, provide) => {
      const backEnd = await startBackEnd();
      const site = await serveBuild(buildFolder('web'), backEnd.url);
      await provide({ app: site.url, service: backEnd.url });
      site.close();
      await backEnd.close();
    },
    { scope: 'worker' },
  ],
  baseURL: ({ urls }, provide) => provide(urls.app),
  now: ['2026-03-11T09:30:00+03:00', { option: true }],

  service: [
    async ({ context, now }, provide) => {
      resetPhone();
      await context.clock.install({ time: now });
      const service = startService({ now });
      await provide(service);
      expect(service.takeViolations(), 'requests outside the contract').toEqual([]);
    },
    { auto: true },
  ],

  consoleErrors: [
    async ({ context, urls }, provide) => {
      const errors: string[] = [];
      collectErrors(context, errors, urls.service);
      await provide(errors);
      expect(errors, 'errors in the console').toEqual([]);
    },
    { auto: true },
  ],

  writtenKeys: [
    async ({ context }, provide) => {
      const written: WrittenKeys = { keys: new Set(), secrets: new Set() };
      context.on('console', (message) => {
        const [, place, key = ''] = /^written (keys|secrets) (.*)/.exec(message.text()) ?? [];
        if (place) written[place as keyof WrittenKeys].add(key);
      });
      await context.addInitScript(reportWrittenKeys);
      await provide(written);
      expect(unlistedKeys(written), 'stored keys').toEqual([]);
    },
    { auto: true },
  ],

  app: ({ page, service, urls }, provide) => provide(createApp(page, service, urls.service)),

  otherPhone: async ({ browser, now, service, urls, consoleErrors }, provide) => {
    const phone = await browser.newContext();
    collectErrors(phone, consoleErrors, urls.service);
    await phone.clock.install({ time: now });
    const page = await phone.newPage();
    await provide({ page, app: createApp(page, service, urls.service) });
    await phone.close();
  },
});

export { expect };
