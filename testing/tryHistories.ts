import fc from 'fast-check';

const USUAL_COUNT = 200;

// `npm run histories` sets these two. To look into a failure, give its shortest history to a test of its own.
const count = Number(process.env.HISTORIES ?? USUAL_COUNT);
const seed = Number(process.env.HISTORIES_SEED ?? 1);

/**
 * `runHistory` throws when a promise is broken, and tells how each thing that was tried has ended. `checkFates` gets
 * every such ending of a run long enough to have met them all.
 */
export async function tryHistories<History>(
  histories: fc.Arbitrary<History>,
  runHistory: (history: History) => Promise<Iterable<string>>,
  checkFates: (fates: string[]) => void,
) {
  const fates: Record<string, number> = {};
  const property = fc.asyncProperty(histories, async (history) => {
    for (const fate of await runHistory(history)) fates[fate] = (fates[fate] ?? 0) + 1;
    // The silenced console remembers every call.
    jest.clearAllMocks();
  });
  await fc.assert(property, { numRuns: count, seed, includeErrorInReport: true });

  if (count >= USUAL_COUNT) checkFates(Object.keys(fates));
  if (process.env.HISTORIES) process.stdout.write(`Fates: ${JSON.stringify(fates)}\n`);
}
