import fc from 'fast-check';
import { HOUR_MS } from '@/lib/clock';
import { runHistory } from './runHistory';
import { histories } from './steps';

const USUAL_COUNT = 200;
const KINDS_OF_CHANGE = 9;

// `npm run histories` sets these two. To look into a failure, give its shortest history to foundHistories.test.ts.
const count = Number(process.env.HISTORIES ?? USUAL_COUNT);
const seed = Number(process.env.HISTORIES_SEED ?? 1);

test(
  'whatever happens, every change arrives once and in order, or ends where the member sees it',
  async () => {
    const fates: Record<string, number> = {};
    const property = fc.asyncProperty(histories, async (history) => {
      for (const fate of await runHistory(history)) fates[fate] = (fates[fate] ?? 0) + 1;
      // The silenced console remembers every call.
      jest.clearAllMocks();
    });
    await fc.assert(property, { numRuns: count, seed, includeErrorInReport: true });

    // Histories in which nothing gets through would hold whatever the outbox did.
    const appliedKinds = Object.keys(fates).filter((fate) => fate.endsWith(' applied'));
    if (count >= USUAL_COUNT) expect(appliedKinds).toHaveLength(KINDS_OF_CHANGE);
    if (process.env.HISTORIES) process.stdout.write(`Fates: ${JSON.stringify(fates)}\n`);
  },
  HOUR_MS,
);
