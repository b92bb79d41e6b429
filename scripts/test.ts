// npm test: everything that CI checks.
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { ensureChromium } from './chromium';
import { exportAndInspect, exportAndroidScript } from './exportApp';
import { BUILD_DIR } from './paths';
import { runTool, type Outcome } from './runTool';

interface Tally {
  passed: number;
  failed: number;
}

/** A step with tests in it counts as those; any other counts as one. */
type StepOutcome = Outcome & { tests?: Tally };

const REPORTS = join(BUILD_DIR, 'reports');
const total: Tally = { passed: 0, failed: 0 };
const failedSteps: string[] = [];

const inWords = ({ passed, failed }: Tally) => `${passed} passed, ${failed} failed`;
const readReport = (path: string) => (existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')) : undefined);

async function step(name: string, run: () => Promise<StepOutcome>): Promise<boolean> {
  console.log(`…     ${name}`);
  const startedMs = performance.now();
  const { ok, output, tests } = await run().catch((error): StepOutcome => ({
    ok: false,
    output: String(error),
  }));
  const seconds = Math.round((performance.now() - startedMs) / 1000);
  console.log(`${ok ? 'ok   ' : 'FAIL '} ${name} (${tests ? `${inWords(tests)}, ` : ''}${seconds} s)`);

  total.passed += tests?.passed ?? Number(ok);
  if (ok) return true;
  // A step can fail without a failing test: a file that does not load, a browser that does not start.
  total.failed += tests?.failed || 1;
  failedSteps.push(name);
  console.log(output);
  return false;
}

async function runJest(): Promise<StepOutcome> {
  const path = join(REPORTS, 'jest.json');
  const outcome = await runTool('jest', ['--ci', '--json', `--outputFile=${path}`]);
  const report = readReport(path);
  return {
    ok: outcome.ok,
    // After a long run Jest repeats its failures, without what has passed in between.
    output: outcome.output.split('Summary of all failing tests').at(-1) ?? '',
    tests: report && {
      passed: report.numPassedTests,
      failed: report.numFailedTests + report.numRuntimeErrorTestSuites,
    },
  };
}

async function runPlaywright(report: string, ...args: string[]): Promise<StepOutcome> {
  const path = join(REPORTS, report);
  // On a crowded machine a test can miss a moment. One that passes only at its second try is named all the same.
  const flags = ['--forbid-only', '--retries=1', '--reporter=dot,json'];
  const outcome = await runTool('playwright', ['test', ...flags, ...args], {
    env: { PLAYWRIGHT_JSON_OUTPUT_NAME: path },
  });
  const stats = readReport(path)?.stats;
  if (outcome.ok && stats?.flaky) console.log(`Passed at the second try only:\n${outcome.output}`);
  return { ...outcome, tests: stats && { passed: stats.expected + stats.flaky, failed: stats.unexpected } };
}

async function runJourneys(): Promise<StepOutcome> {
  await ensureChromium();
  return runPlaywright('journeys.json');
}

async function runWalks(): Promise<StepOutcome> {
  const build = await exportAndroidScript();
  return build.ok ? runPlaywright('walks.json', '--config=e2e/phone') : build;
}

async function checkEverything() {
  rmSync(REPORTS, { recursive: true, force: true });
  mkdirSync(REPORTS, { recursive: true });

  // Types and lint both read the routes' types.
  await step('types of the routes', () => runTool('expo', ['customize', 'tsconfig.json']));
  const [isBuilt] = await Promise.all([
    step('web build', () => exportAndInspect('web')),
    step('types', () => runTool('tsc', ['--noEmit'])),
    step('lint', () => runTool('eslint', ['.', '--max-warnings=0'])),
    step('formatting', () => runTool('prettier', ['--check', '.'])),
    step('Android build', () => exportAndInspect('android')),
  ]);
  // These use every core and have time limits, so each gets the machine to itself.
  await step('tests', runJest);
  await step('walks through the Android bundle', runWalks);
  if (isBuilt) await step('journeys', runJourneys);
  else console.log('The journeys were not run: they need the web build.');

  if (failedSteps.length > 0) console.log(`\nFailed: ${failedSteps.join(', ')}`);
  console.log(`\n${inWords(total)}`);
  process.exitCode = total.failed > 0 ? 1 : 0;
}

void checkEverything();
