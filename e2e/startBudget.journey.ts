import { readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { startScriptsOf } from '../scripts/exportApp';
import { BUILD_DIR, buildFolder } from '../scripts/paths';
import { expect, test } from './support/journey';

/**
 * Just above what the start takes. When one is passed, see in BUILD_DIR/start.txt what has joined the start, and
 * load it later (`lazyScreen`, `import()`). Raise a limit only for what Today's first drawing cannot do without.
 */
const LIMITS = { kilobytes: 1447, modules: 170, reads: 11 };

/** These grow with every area, by a few lines each. */
const ROUTES_AND_TABLES = /^\/src\/(app[/?]|ui\/iconPaths\.ts|lib\/memberStores\.ts)/;

interface Start {
  /** In the order of their ids. */
  modules: { id: number; bytes: number; hasRun: boolean }[];
  reads: string[];
}

type Factory = (...call: unknown[]) => unknown;

/** Runs in the page: `start` resolves with what the app has done when the stored day enters the document. */
function watchStart() {
  const seen: Start = { modules: [], reads: [] };

  let define: Factory;
  Object.defineProperty(window, '__d', {
    set: (metros: Factory) => (define = metros),
    get:
      () =>
      (factory: Factory, id: number, ...rest: unknown[]) => {
        const module = {
          id,
          bytes: new Blob([`__d(${factory},${id},${JSON.stringify(rest[0])});`]).size,
          hasRun: false,
        };
        seen.modules.push(module);
        define((...call: unknown[]) => ((module.hasRun = true), factory(...call)), id, ...rest);
      },
  });

  const { get } = IDBObjectStore.prototype;
  IDBObjectStore.prototype.get = function (key) {
    seen.reads.push(String(key));
    return get.call(this, key);
  };

  const start = new Promise((resolve) => {
    const changes = new MutationObserver(() => {
      if (!/сейчас/i.test(document.body?.textContent ?? '')) return;
      changes.disconnect();
      resolve(structuredClone(seen));
    });
    changes.observe(document, { subtree: true, childList: true });
  });
  Object.assign(window, { start });
}

test("the way to Today's stored day has not grown", async ({ app, page }) => {
  await app.signInAs('solo');
  await app.open();
  await expect(page.getByText(/сейчас/i).first()).toBeVisible();
  await expect.poll(() => app.stored('dorvak:known-family:v1')).toBeTruthy();
  await app.goOffline();
  // Or, on a busy machine, work that waits a second at most would begin before the drawing.
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 60_000);
  await page.addInitScript(watchStart);
  await app.open();
  const start = await page.evaluate<Start>('start');

  // A source map lists the files in the order of their ids.
  const scripts = startScriptsOf(buildFolder('web'));
  const files: string[] = JSON.parse(readFileSync(`${scripts.at(-1)}.map`, 'utf8')).sources;
  expect(start.modules.length, 'no further script has been needed').toBe(files.length);
  const modules = start.modules
    .sort((one, next) => one.id - next.id)
    .map((module, place) => ({ ...module, file: files[place] ?? '' }));

  const counted = modules.filter(({ file }) => !ROUTES_AND_TABLES.test(file));
  const ours = counted.filter(({ file }) => file.startsWith('/src/'));
  const bytesOf = (some: { bytes: number }[]) => some.reduce((sum, { bytes }) => sum + bytes, 0);
  const pageBytes = bytesOf(scripts.map((script) => ({ bytes: statSync(script).size })));
  const figures = {
    kilobytes: Math.round((pageBytes - bytesOf(modules) + bytesOf(counted)) / 1000),
    modules: ours.filter(({ hasRun }) => hasRun).length,
    reads: start.reads.length,
  };

  const lines = counted.map(
    ({ file, bytes, hasRun }) => `${hasRun ? 'run   ' : 'loaded'} ${bytes} ${file.replace('\0', '')}`,
  );
  writeFileSync(join(BUILD_DIR, 'start.txt'), [JSON.stringify(figures), ...start.reads, ...lines].join('\n'));
  expect.soft(figures.kilobytes, 'kB that the page loads').toBeLessThanOrEqual(LIMITS.kilobytes);
  expect.soft(figures.modules, 'our modules that have run').toBeLessThanOrEqual(LIMITS.modules);
  expect.soft(figures.reads, 'reads of the disk').toBeLessThanOrEqual(LIMITS.reads);
});
