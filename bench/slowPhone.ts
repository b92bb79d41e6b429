import { chromium, type Locator } from '@playwright/test';
import { pause } from '@/lib/clock';
import { resetPhone } from '@/platform/memoryPhone';
import { startService } from '@testing/startService';
import { createApp } from '../e2e/support/app';
import { PHONE } from '../e2e/support/phone';
import { ensureChromium } from '../scripts/chromium';

const SLOWDOWN = 4;
const FINGER_DOWN_MS = 80;
const ANY_LETTER = /\p{L}/u;

declare global {
  /** In the page: resolves with the time at which the first frame that passes the test has been drawn. */
  function whenDrawn(test: (visibleText: string) => boolean): Promise<number>;
}

function installWhenDrawn() {
  globalThis.whenDrawn = (test) =>
    new Promise((resolve) => {
      let frame = 0;
      // Looking at every frame would make the slowed thread draw frames that the app never asked for.
      const changes = new MutationObserver(() => (frame ||= requestAnimationFrame(look)));
      changes.observe(document, { subtree: true, childList: true, characterData: true, attributes: true });

      function look() {
        frame = 0;
        if (!test(document.body?.innerText ?? '')) return;
        changes.disconnect();
        // The first task after this frame. A timer would queue behind the app's next work and further frames.
        resolve(scheduler.postTask(() => performance.now(), { priority: 'user-blocking' }));
      }
    });
}

export type SlowPhone = Awaited<ReturnType<typeof startSlowPhone>>;

/** A browser and a world of their own, so that no round pays for the one before it or gains by it. */
export async function startSlowPhone(urls: { app: string; service: string }) {
  resetPhone();
  const service = startService();
  const browser = await chromium.launch({ executablePath: await ensureChromium() });
  const page = await browser.newPage({ ...PHONE, baseURL: urls.app });
  // tsx wraps named functions in a helper, also those that are sent to the page.
  await page.addInitScript('globalThis.__name = (named) => named');
  await page.addInitScript(installWhenDrawn);
  const app = createApp(page, service, urls.service);
  await app.close();
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });

  return {
    page,
    app,
    service,
    end: () => browser.close(),

    /** Milliseconds from starting the app at the route until the text is on the screen. */
    async timeStart(route = '/', text = ANY_LETTER): Promise<number> {
      await app.close();
      const watcher = await page.addInitScript(
        ({ source, flags }) => {
          Object.assign(window, { drawnAt: whenDrawn((shown) => new RegExp(source, flags).test(shown)) });
        },
        { source: text.source, flags: text.flags },
      );
      await app.open(route);
      await watcher.dispose();
      return withinLimit(page.evaluate<number>('drawnAt'));
    },

    /** Milliseconds from lifting the finger until the text is on the screen; without one, until any text changes. */
    async timeTap(target: Locator, text?: RegExp): Promise<number> {
      await target.scrollIntoViewIfNeeded();
      const box = await target.boundingBox();
      if (!box) throw new Error('There is nothing to tap');
      const timing = await page.evaluateHandle((expected) => {
        const before = document.body?.innerText;
        const duration = new Promise<number>((resolve) => {
          const onLift = async ({ timeStamp }: Event) =>
            resolve((await whenDrawn((shown) => expected?.test(shown) ?? shown !== before)) - timeStamp);
          addEventListener('pointerup', onLift, { capture: true, once: true });
        });
        return { duration };
      }, text);
      // `target.tap()` would run Playwright's own checks in the page, on the measured time.
      const touch = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
      await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [touch] });
      await pause(FINGER_DOWN_MS);
      await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
      return withinLimit(timing.evaluate(({ duration }) => duration));
    },
  };
}

function withinLimit(timing: Promise<number>): Promise<number> {
  return new Promise((resolve, reject) => {
    setTimeout(() => reject(new Error('The expected text was not drawn within 30 s')), 30_000).unref();
    timing.then(resolve, reject);
  });
}
