import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { resetPhone } from '@/platform/memoryPhone';
import { startService } from '@testing/startService';
import { startBackEnd } from '../e2e/support/backEnd';
import { ensureChromium } from '../scripts/chromium';
import { exportApp } from '../scripts/exportApp';
import { BUILD_DIR, ROOT } from '../scripts/paths';
import { serveBuild } from '../scripts/serveBuild';
import { medianRows, type Row } from './rows';
import { startSlowPhone, type SlowPhone } from './slowPhone';

const ROUNDS = Number(process.env.ROUNDS || 5);
const PROJECTS = { ours: ROOT, blank: join(ROOT, 'bench/blank') };
const NO_FILES = join(BUILD_DIR, 'bench/none');

/** `none` is for measuring a module alone (`phone.app.load`), which needs no build. */
type Subject = keyof typeof PROJECTS | 'none';

export type Bench = Awaited<ReturnType<typeof createBench>>;

/** What each file in `measurements` exports as `measure`. */
export type Measurement = (bench: Bench) => Promise<Row[]>;

interface Rounds {
  subject?: Subject;
  count?: number;
  /** Once, with a network: signs in and visits what the phone is to hold. */
  prepare?: (phone: SlowPhone) => Promise<unknown>;
  /** Begins with the app closed and the disk as `prepare` left it. */
  round: (phone: SlowPhone) => Promise<Row[]>;
}

export async function createBench({ mayBuild }: { mayBuild: boolean }) {
  const backEnd = await startBackEnd();
  const browser = await chromium.launch({ executablePath: await ensureChromium() });
  const built = new Set<string>();

  /** The folder of a production build, made at first need. */
  async function build(subject: keyof typeof PROJECTS, platform: 'web' | 'android'): Promise<string> {
    const folder = join(BUILD_DIR, 'bench', `${subject}-${platform}`);
    if (built.has(folder) || (!mayBuild && existsSync(folder))) return folder;
    const { ok, output } = await exportApp(platform, { project: PROJECTS[subject], folder });
    if (!ok) throw new Error(output);
    built.add(folder);
    return folder;
  }

  /** A phone and a world of their own, so that no measurement pays for the one before it or gains by it. */
  async function withPhone<Result>(subject: Subject, run: (phone: SlowPhone) => Promise<Result>) {
    const site = await serveBuild(subject === 'none' ? NO_FILES : await build(subject, 'web'), backEnd.url);
    resetPhone();
    const phone = await startSlowPhone(browser, startService(), { app: site.url, service: backEnd.url });
    try {
      return await run(phone);
    } finally {
      await phone.page.close();
      site.close();
    }
  }

  /** The median of each row over several rounds. */
  function rounds({ subject = 'ours', count = ROUNDS, prepare, round }: Rounds) {
    return withPhone(subject, async (phone) => {
      await prepare?.(phone);
      const restoreDisk = await phone.saveDisk();
      const results: Row[][] = [];
      while (results.length < Math.min(count, ROUNDS)) {
        await restoreDisk();
        results.push(await round(phone));
      }
      return medianRows(results);
    });
  }

  return {
    build,
    withPhone,
    rounds,
    end: () => Promise.all([browser.close(), backEnd.close()]),
  };
}
