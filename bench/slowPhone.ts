import type { Browser, Locator } from '@playwright/test';
import { pause } from '@/lib/clock';
import type { TestService } from '@testing/startService';
import { createApp } from '../e2e/support/app';
import { drag } from '../e2e/support/drag';
import { PHONE } from '../e2e/support/phone';
import { installWhenAtRest, installWhenDrawn } from './inPage/watchers';

const SLOWDOWN = 4;
const FINGER_DOWN_MS = 80;
const ANY_LETTER = /\p{L}/u;

export type SlowPhone = Awaited<ReturnType<typeof startSlowPhone>>;

/** The processor is slow only while something is timed, and a tap or a scroll is timed only once the app is at rest. */
export async function startSlowPhone(
  browser: Browser,
  service: TestService,
  urls: { app: string; service: string },
) {
  const page = await browser.newPage({ ...PHONE, baseURL: urls.app });
  // tsx wraps named functions in a helper, also those that are sent to the page.
  await page.addInitScript('globalThis.__name = (named) => named');
  await page.addInitScript(installWhenDrawn);
  await page.addInitScript(installWhenAtRest);
  const app = createApp(page, service, urls.service);
  await app.close();
  const devtools = await page.context().newCDPSession(page);

  const rest = () => page.evaluate(() => whenAtRest());

  async function slowly<Result>(action: () => Promise<Result>): Promise<Result> {
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
    try {
      return await action();
    } finally {
      await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    }
  }

  /** Starts the app at the route, untimed, and lets it come to rest with the text on the screen. */
  async function visit(route: string, text: RegExp) {
    await app.open(route);
    await page.waitForFunction((expected) => expected.test(document.body.innerText), text);
    await rest();
  }

  /** Milliseconds from starting the app at the route until the text is on the screen. */
  async function timeStart(route = '/', text = ANY_LETTER): Promise<number> {
    await app.close();
    const watcher = await page.addInitScript(
      ({ source, flags }) => {
        Object.assign(window, { drawnAt: whenDrawn((shown) => new RegExp(source, flags).test(shown)) });
      },
      { source: text.source, flags: text.flags },
    );
    const duration = await slowly(async () => {
      await app.open(route);
      return withinLimit(page.evaluate<number>('drawnAt'));
    });
    await watcher.dispose();
    return duration;
  }

  /** Milliseconds from lifting the finger until the text is on the screen; without one, until any text changes. */
  async function timeTap(target: Locator, text?: RegExp): Promise<number> {
    await target.scrollIntoViewIfNeeded();
    await rest();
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
    return slowly(async () => {
      await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [touch] });
      await pause(FINGER_DOWN_MS);
      await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
      return withinLimit(timing.evaluate(({ duration }) => duration));
    });
  }

  /** Milliseconds from pressing the key until the frame with its effect is drawn. */
  async function timeKey(field: Locator, key: string): Promise<number> {
    await field.focus();
    await rest();
    const timing = await page.evaluateHandle(() => {
      const duration = new Promise<number>((resolve) => {
        const afterFrame = (pressedAt: number) =>
          scheduler.postTask(() => resolve(performance.now() - pressedAt), { priority: 'user-blocking' });
        const onKey = ({ timeStamp }: Event) =>
          addEventListener('input', () => requestAnimationFrame(() => afterFrame(timeStamp)), { once: true });
        addEventListener('keydown', onKey, { capture: true, once: true });
      });
      return { duration };
    });
    return slowly(async () => {
      await page.keyboard.press(key);
      return withinLimit(timing.evaluate(({ duration }) => duration));
    });
  }

  /** The longest task while the action runs. A browser tells only of those over 50 ms; without any it is 0. */
  async function longestTask(action: () => Promise<unknown>): Promise<number> {
    await rest();
    const durations = await page.evaluateHandle(() => {
      const seen = [0];
      const observer = new PerformanceObserver((tasks) =>
        seen.push(...tasks.getEntries().map(({ duration }) => duration)),
      );
      observer.observe({ type: 'longtask' });
      return seen;
    });
    await slowly(() => action().then(rest));
    return durations.evaluate((seen) => Math.max(...seen));
  }

  /** Down and up again. `moving` is anything that scrolls along; it proves that the screen did. */
  async function scroll(moving: Locator) {
    const before = await moving.boundingBox();
    await drag(page, { fromY: 700, toY: 300 });
    if ((await moving.boundingBox())?.y === before?.y) throw new Error('The screen did not scroll');
    await drag(page, { fromY: 300, toY: 700 });
  }

  /** Closes the app. Gives the function that closes it again and puts the disk back as it is now. */
  async function saveDisk() {
    const openDisk = async () => {
      await app.close();
      return app.load<typeof import('./inPage/disk')>('bench/inPage/disk');
    };
    const saved = await (await openDisk()).evaluate(({ readDisk }) => readDisk());
    return async () => (await openDisk()).evaluate(({ replaceDisk }, entries) => replaceDisk(entries), saved);
  }

  return {
    page,
    app,
    service,
    button: (name: string | RegExp) => page.getByRole('button', { name, exact: true }).first(),
    rest,
    slowly,
    visit,
    timeStart,
    timeTap,
    timeKey,
    longestTask,
    scroll,
    saveDisk,
  };
}

function withinLimit(timing: Promise<number>): Promise<number> {
  return new Promise((resolve, reject) => {
    setTimeout(() => reject(new Error('The expected text was not drawn within 30 s')), 30_000).unref();
    timing.then(resolve, reject);
  });
}
