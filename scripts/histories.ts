// npm run histories [-- sync|commands|payments|answers [how many [processes]]]: a proof by generated cases, at full size.
import { randomInt } from 'node:crypto';
import { exportAndroidScript } from './exportApp';
import { runTool } from './runTool';

/** Every restart of the app leaves its modules behind in Jest, so a process lives for only so many histories. */
const BATCH_SIZE = 500;

const [proof = 'sync', ...numbers] = process.argv.slice(2);
const [total = 20_000, processes = 3] = numbers.map(Number);
const fates = new Map<string, number>();
let begun = 0;
let passed = 0;

/** Damaged answers are given to the Android bundle, histories to the app's modules. */
const runProof = (env: object) =>
  proof === 'answers'
    ? runTool('playwright', ['test', '--config=e2e/phone', '--workers=1', 'damagedAnswers'], { env })
    : runTool('jest', [`testing/${proof}/.*\\bhistories.test.ts`, '--runInBand'], { env });

async function runBatch(size: number) {
  const seed = randomInt(2 ** 31);
  const { ok, output } = await runProof({ HISTORIES: size, HISTORIES_SEED: seed });
  const tallies = [...output.matchAll(/^Fates: (.+)$/gm)].map(([, tally = '']) => JSON.parse(tally));
  if (!ok || tallies.length === 0) {
    process.exitCode = 1;
    return console.log(`FAIL  seed ${seed}\n${output}`);
  }
  for (const [fate, count] of tallies.flatMap((tally) => Object.entries<number>(tally))) {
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

async function runAll() {
  if (proof === 'answers') {
    const { ok, output } = await exportAndroidScript();
    if (!ok) throw new Error(output);
  }
  await Promise.all(Array.from({ length: processes }, work));
  console.log(
    `\n${passed} ${proof === 'answers' ? 'damaged answers' : 'histories'} held. What became of them:`,
  );
  for (const [fate, count] of [...fates].sort()) console.log(`${String(count).padStart(8)}  ${fate}`);
}

void runAll();
