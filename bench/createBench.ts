import { join } from 'node:path';
import { startBackEnd } from '../e2e/support/backEnd';
import { exportApp } from '../scripts/exportApp';
import { BUILD_DIR, ROOT } from '../scripts/paths';
import { serveBuild } from '../scripts/serveBuild';
import { startSlowPhone, type SlowPhone } from './slowPhone';

const ROUNDS = Number(process.env.ROUNDS || 7);
const PROJECTS = { ours: ROOT, blank: join(ROOT, 'bench/blank') };
const NO_FILES = join(BUILD_DIR, 'bench/none');

/** `none` is for measuring a module alone (`phone.app.load`), which needs no build. */
type Subject = keyof typeof PROJECTS | 'none';
type Figures = Record<string, number>;

export interface Row {
  name: string;
  unit: 'ms' | 'kB';
  value: number;
  /** What the value is held against: the blank app, unless the name says otherwise. */
  beside?: number;
  target?: { ratio: number } | { value: number };
}

export type Bench = Awaited<ReturnType<typeof createBench>>;

/** What each file in `measurements` exports as `measure`. */
export type Measurement = (bench: Bench) => Promise<Row[]>;

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? NaN;

function medians<Result extends Figures>(results: Result[]): Result {
  const names = Object.keys(results[0] ?? {});
  return Object.fromEntries(
    names.map((name) => [name, median(results.map((result) => result[name] ?? NaN))]),
  ) as Result;
}

export async function createBench() {
  const backEnd = await startBackEnd();
  const built = new Set<string>();

  /** The folder of a production build, made at first need. */
  async function build(subject: keyof typeof PROJECTS, platform: 'web' | 'android'): Promise<string> {
    const folder = join(BUILD_DIR, 'bench', `${subject}-${platform}`);
    if (built.has(folder)) return folder;
    const { ok, output } = await exportApp(platform, { project: PROJECTS[subject], folder });
    if (!ok) throw new Error(output);
    built.add(folder);
    return folder;
  }

  async function once<Result>(subject: Subject, run: (phone: SlowPhone) => Promise<Result>): Promise<Result> {
    const site = await serveBuild(subject === 'none' ? NO_FILES : await build(subject, 'web'), backEnd.url);
    const phone = await startSlowPhone({ app: site.url, service: backEnd.url });
    try {
      return await run(phone);
    } finally {
      await phone.end();
      site.close();
    }
  }

  return {
    build,
    once,
    end: backEnd.close,

    /** The median of each figure over several rounds. */
    async repeat<Result extends Figures>(subject: Subject, run: (phone: SlowPhone) => Promise<Result>) {
      const results: Result[] = [];
      for (let round = 0; round < ROUNDS; round++) results.push(await once(subject, run));
      return medians(results);
    },

    /** The same for both apps in turns, so that a busy spell of the machine hits them alike. */
    async compare<Ours extends Figures, Blank extends Figures>(
      runOurs: (phone: SlowPhone) => Promise<Ours>,
      runBlank: (phone: SlowPhone) => Promise<Blank>,
    ) {
      const results = { ours: [] as Ours[], blank: [] as Blank[] };
      for (let round = 0; round < ROUNDS; round++) {
        results.ours.push(await once('ours', runOurs));
        results.blank.push(await once('blank', runBlank));
      }
      return { ours: medians(results.ours), blank: medians(results.blank) };
    },
  };
}
