import fc from 'fast-check';
import { HOUR_MS } from '@/lib/clock';
import { runHistory } from './runHistory';
import { SLOT_NAMES } from './slots';
import { histories } from './steps';

const USUAL_COUNT = 200;

// For more: HISTORIES=5000 npx jest testing/commands
const count = Number(process.env.HISTORIES ?? USUAL_COUNT);
const seed = Number(process.env.HISTORIES_SEED ?? 1);

test(
  'whatever happens, a command is applied once or refused, waits in sight, and goes out as nobody else',
  async () => {
    const fates: Record<string, number> = {};
    const property = fc.asyncProperty(histories, async (history) => {
      for (const fate of await runHistory(history)) fates[fate] = (fates[fate] ?? 0) + 1;
      // The silenced console remembers every call.
      jest.clearAllMocks();
    });
    await fc.assert(property, { numRuns: count, seed, includeErrorInReport: true });

    // Histories in which nothing gets through, or nothing is refused, would hold whatever the slots did.
    const expected = SLOT_NAMES.flatMap((name) => [`${name} applied`, `${name} refused`]);
    if (count >= USUAL_COUNT) expect(Object.keys(fates)).toEqual(expect.arrayContaining(expected));
    if (process.env.HISTORIES) process.stdout.write(`Fates: ${JSON.stringify(fates)}\n`);
  },
  HOUR_MS,
);
