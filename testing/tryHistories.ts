import fc from 'fast-check';

// `npm run histories` sets these two. To look into a failure, give its shortest history to a test of its own.
const count = Number(process.env.HISTORIES ?? 200);
const seed = Number(process.env.HISTORIES_SEED ?? 1);

/**
 * `runHistory` throws when a promise is broken, and tells how each thing that was tried has ended. `checkFates` gets
 * every such ending of the usual run, which is always the same. By chance another could miss a rare one, so
 * `npm run histories` prints them all instead.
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

  if (process.env.HISTORIES) process.stdout.write(`Fates: ${JSON.stringify(fates)}\n`);
  else checkFates(Object.keys(fates));
}
