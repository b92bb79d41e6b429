// npm run histories [-- sync|commands|payments [how many [processes]]]: a proof by generated histories, at full size.
import { randomInt } from 'node:crypto';
import { runTool } from './runTool';

/** Every restart of the app leaves its modules behind in Jest, so a process lives for only so many histories. */
const BATCH_SIZE = 500;

const [proof = 'sync', ...numbers] = process.argv.slice(2);
const [total = 20_000, processes = 3] = numbers.map(Number);
const fates = new Map<string, number>();
let begun = 0;
let passed = 0;

async function runBatch(size: number) {
  const seed = randomInt(2 ** 31);
  const { ok, output } = await runTool('jest', [`testing/${proof}/.*\\bhistories.test.ts`, '--runInBand'], {
    env: { HISTORIES: size, HISTORIES_SEED: seed },
  });
  const tally = /^Fates: (.+)$/m.exec(output)?.[1];
  if (!ok || !tally) {
    process.exitCode = 1;
    return console.log(`FAIL  seed ${seed}\n${output}`);
  }
  for (const [fate, count] of Object.entries<number>(JSON.parse(tally))) {
    fates.set(fate, (fates.get(fate) ?? 0) + count);
  }
  passed += size;
  console.log(`ok    seed ${seed}, ${passed} of ${total}`);
}

async function work() {
  while (begun < total && !process.exitCode) {
    const size = Math.min(BATCH_SIZE, total - begun);
    begun += size;
    await runBatch(size);
  }
}

void Promise.all(Array.from({ length: processes }, work)).then(() => {
  console.log(`\n${passed} histories held. What became of their changes:`);
  for (const [fate, count] of [...fates].sort()) console.log(`${String(count).padStart(8)}  ${fate}`);
});
