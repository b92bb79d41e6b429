import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { network } from '@/platform/http.memory';
import { emailOf } from '@service/world/accounts';
import type { TestService } from '@testing/startService';
import { BUILD_DIR } from '../../scripts/paths';
import { EMPTY_PAGE } from '../../scripts/serveBuild';
import { loadModule } from './loadModule';
import { PHONE } from './phone';

type SessionModule = typeof import('@/lib/session/authSessionService');
type StorageModule = typeof import('@/platform/keyValueStore');

export type App = ReturnType<typeof createApp>;

/** Runs in the page, also before the document has its root. */
function setRootFontSize(percent: number) {
  const apply = () => document.documentElement?.style.setProperty('font-size', `${percent}%`);
  apply();
  document.addEventListener('readystatechange', apply);
}

/** Runs in the page: how much more room the longest scroll area would need. */
function hiddenHeight() {
  const areas = [...document.querySelectorAll('*')].filter(
    (element) => element.checkVisibility() && /auto|scroll/.test(getComputedStyle(element).overflowY),
  );
  return Math.max(0, ...areas.map((area) => area.scrollHeight - area.clientHeight));
}

/** What a member can do to the phone and the app, beyond tapping and typing. */
export function createApp(page: Page, service: TestService, serviceUrl: string) {
  const close = async () => void (await page.goto(EMPTY_PAGE));

  async function load<Module>(path: string) {
    if (page.url() === 'about:blank') await close();
    return loadModule<Module>(page, path, serviceUrl);
  }

  const storage = () => load<StorageModule>('src/platform/keyValueStore');
  const store = async (key: string, value: string) =>
    (await storage()).evaluate(({ keyValueStore }, entry) => keyValueStore.set(entry.key, entry.value), {
      key,
      value,
    });

  async function setOnline(online: boolean) {
    network.online = online;
    await page.evaluate((event) => void dispatchEvent(new Event(event)), online ? 'online' : 'offline');
  }

  async function setVisibility(state: DocumentVisibilityState) {
    await page.evaluate((value) => {
      Object.defineProperty(document, 'visibilityState', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, state);
  }

  return {
    /** Starts the app afresh at that route. */
    open: async (route = '/') => void (await page.goto(route)),
    /** Kills the app; what it has stored stays. */
    close,
    load,
    store,
    stored: async (key: string) =>
      (await storage()).evaluate(({ keyValueStore }, key) => keyValueStore.get(key), key),

    /**
     * Leaves the app closed, past its welcome and the introduction to the progress, and signed in. `who` is an
     * account's name ("solo") or an address.
     */
    async signInAs(who: string) {
      const login = { email: emailOf(who), purpose: 'login' };
      await service.call(null, 'POST /auth/email/request-code', login);
      const { body } = await service.call(null, 'POST /auth/email/confirm-code', {
        ...login,
        code: service.code(who),
      });
      await close();
      await store('has_seen_welcome', 'true');
      await store('dorvak.progress_intro_seen.v1', '1');
      const session = await load<SessionModule>('src/lib/session/authSessionService');
      await session.evaluate(
        ({ applyLoggedInAccount }, { account, auth }) => applyLoggedInAccount(account, auth),
        body,
      );
      await close();
    },

    /** The service cannot be reached. The app's own files still load, as they do on a phone. */
    goOffline: () => setOnline(false),
    goOnline: () => setOnline(true),
    toBackground: () => setVisibility('hidden'),
    toForeground: () => setVisibility('visible'),

    /** Moves the clocks of phone and service; the app's timers that fall due meanwhile fire once. */
    async passTime(durationMs: number) {
      service.world.clock.set(new Date(service.world.clock.now() + durationMs).toISOString());
      await page.clock.fastForward(durationMs);
    },

    /** The phone's text size setting; it outlasts restarts. */
    async setTextSize(percent: number) {
      await page.addInitScript(setRootFontSize, percent);
      await page.evaluate(setRootFontSize, percent);
    },

    /** Saves BUILD_DIR/screenshots/<name>.png. With `whole`, the screen is made as tall as its content. */
    async screenshot(name: string, { whole = false } = {}) {
      const { width, height } = page.viewportSize() ?? PHONE.viewport;
      if (whole) await page.setViewportSize({ width, height: height + (await page.evaluate(hiddenHeight)) });
      await page.screenshot({ path: join(BUILD_DIR, 'screenshots', `${name}.png`), animations: 'disabled' });
      if (whole) await page.setViewportSize({ width, height });
    },
  };
}
