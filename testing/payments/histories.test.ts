import fc from 'fast-check';
import { HOUR_MS } from '@/lib/clock';
import { runHistory } from './runHistory';
import { histories } from './steps';

const USUAL_COUNT = 200;

// `npm run histories -- payments` sets these two. To look into a failure, give its shortest history to
// foundHistories.test.ts.
const count = Number(process.env.HISTORIES ?? USUAL_COUNT);
const seed = Number(process.env.HISTORIES_SEED ?? 1);

test(
  'whatever happens, an order is paid once, for the sum shown, and says so; until then a button leads on',
  async () => {
    const fates: Record<string, number> = {};
    const property = fc.asyncProperty(histories, async (history) => {
      for (const fate of await runHistory(history)) fates[fate] = (fates[fate] ?? 0) + 1;
      // The silenced console remembers every call.
      jest.clearAllMocks();
    });
    await fc.assert(property, { numRuns: count, seed, includeErrorInReport: true });

    // Histories in which nobody gets to the bank would hold whatever the screens did.
    const expected = ['direct paid on the way', 'cart paid on the way'];
    if (count >= USUAL_COUNT) expect(Object.keys(fates)).toEqual(expect.arrayContaining(expected));
    if (process.env.HISTORIES) process.stdout.write(`Fates: ${JSON.stringify(fates)}\n`);
  },
  HOUR_MS,
);
