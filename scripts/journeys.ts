// npm run journeys -- [--no-build] [files and other arguments for Playwright]
import { ensureChromium } from './chromium';
import { exportApp, JOURNEY_SETTINGS } from './exportApp';
import { runTool } from './runTool';

async function runJourneys(args: string[]): Promise<boolean> {
  await ensureChromium();
  if (!args.includes('--no-build')) {
    console.log('Building the app for the browser…');
    const { ok, output } = await exportApp('web', { sourceMaps: true, env: JOURNEY_SETTINGS });
    if (!ok) {
      console.error(output);
      return false;
    }
  }
  const { ok } = await runTool('playwright', ['test', ...args.filter((arg) => arg !== '--no-build')], {
    stdio: 'inherit',
    env: { WITH_THROWAWAYS: args.some((arg) => arg.includes('.local')) ? '1' : '' },
  });
  return ok;
}

void runJourneys(process.argv.slice(2)).then((ok) => (process.exitCode = ok ? 0 : 1));
