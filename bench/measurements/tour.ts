/*
 * Looks for leaks by touring the app's screens several times within one running page. After each
 * tour it takes a heap snapshot and counts the waiting timers, then sets the last figures beside
 * those of the third tour. The timer count comes from wrappers put into the page before the app
 * starts.
 */
import type { CDPSession } from '@playwright/test';
import { exampleOf, ROUTES } from '../../e2e/support/routes';
import type { Measurement } from '../createBench';
import type { SlowPhone } from '../slowPhone';

const TOURS = 5;
/** They are for a member who isn't signed in. */
const ELSEWHERE = ['/welcome', '/auth/email'];

/** Runs in the page, before the app. */
function countTimers() {
  // One set is enough, since a browser numbers timeouts and intervals from the same pool.
  const waiting = new Set<number>();
  // Taken before `window` is changed; otherwise the wrappers below would call themselves.
  const { setTimeout, clearTimeout, setInterval, clearInterval } = window;
  // A call without an id becomes 0, which no timer has, so nothing is struck off by mistake.
  const noteFor =
    (clear: (id?: number) => void) =>
    (id = 0) => {
      waiting.delete(id);
      clear(id);
    };
  const note = (id: number) => {
    waiting.add(id);
    return id;
  };
  Object.assign(window, {
    setTimeout: (run: (...values: unknown[]) => void, delayMs?: number, ...values: unknown[]) => {
      const id = setTimeout(() => {
        // Struck off before it runs, so a callback that throws is not counted as waiting.
        waiting.delete(id);
        run(...values);
      }, delayMs);
      return note(id);
    },
    // An interval stays counted until it is cleared, however often it has fired.
    setInterval: (...args: Parameters<typeof setInterval>) => note(setInterval(...args)),
    clearTimeout: noteFor(clearTimeout),
    clearInterval: noteFor(clearInterval),
    waitingTimers: () => waiting.size,
  });
}

/** Runs in the page: follows a link without starting the app anew. */
function follow(address: string) {
  history.replaceState(null, '', address);
  // `replaceState` fires no event of its own, so the router would not hear of the new address.
  dispatchEvent(new PopStateEvent('popstate'));
}

async function tour({ page, rest }: SlowPhone) {
  // Ends at `/`, so that each snapshot is taken on the same screen.
  for (const route of [...ROUTES.filter((each) => !ELSEWHERE.includes(each)), '/']) {
    await page.evaluate(follow, exampleOf(route));
    await rest();
  }
}

interface Snapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[], ...unknown[]] } };
  nodes: number[];
}

/** What the app itself keeps: without compiled code and the browser's own records, which grow for long. */
async function keptKilobytes(devtools: CDPSession): Promise<number> {
  let text = '';
  const add = ({ chunk }: { chunk: string }) => void (text += chunk);
  // The snapshot arrives in pieces while the command runs, so listening has to start first.
  devtools.on('HeapProfiler.addHeapSnapshotChunk', add);
  await devtools.send('HeapProfiler.takeHeapSnapshot');
  devtools.off('HeapProfiler.addHeapSnapshotChunk', add);

  const { snapshot, nodes }: Snapshot = JSON.parse(text);
  const { node_fields: fields, node_types: types } = snapshot.meta;
  const [type, size] = [fields.indexOf('type'), fields.indexOf('self_size')];
  let bytes = 0;
  // The nodes lie in one flat list, `fields.length` numbers each: with seven fields the second
  // node starts at 7. Its type is a place in `types[0]`, not a name.
  for (let node = 0; node < nodes.length; node += fields.length) {
    const kind = types[0][nodes[node + type]!]!;
    if (!['code', 'native', 'hidden', 'object shape'].includes(kind)) bytes += nodes[node + size]!;
  }
  return bytes / 1000;
}

/** Every screen is opened again and again: what is still kept after the last tour but not after the third, leaks. */
export const measure: Measurement = (bench) =>
  bench.withPhone('ours', async (phone) => {
    const { app, page, visit } = phone;
    const devtools = await page.context().newCDPSession(page);
    // An init script works only from the next page load on, so it has to come before the visit.
    await page.addInitScript(countTimers);
    await app.signInAs('solo');
    await visit('/', /СЕЙЧАС/);

    const kept: number[] = [];
    const timers: number[] = [];
    for (let round = 1; round <= TOURS; round++) {
      await tour(phone);
      kept.push(await keptKilobytes(devtools));
      timers.push(await page.evaluate<number>('waitingTimers()'));
    }
    const beside = `after ${TOURS} tours of all screens, beside the third`;
    // The first two tours may still fill caches. Index 2 is the third: 50,000 kB there allows
    // 50,500 at the end, while timers may not grow at all.
    return [
      {
        name: `Memory ${beside}`,
        unit: 'kB',
        value: kept.at(-1)!,
        beside: kept[2],
        target: { ratio: 1.01 },
      },
      {
        name: `Timers ${beside}`,
        unit: 'timers',
        value: timers.at(-1)!,
        beside: timers[2],
        target: { ratio: 1 },
      },
    ];
  });
