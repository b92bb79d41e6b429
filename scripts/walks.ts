// npm run walks -- [--no-build] [files and other arguments for Playwright]
import { exportAndroidScript } from './exportApp';
import { runTool } from './runTool';

/**
 * A failed export prints its output and gives false before Playwright starts; otherwise
 * Playwright's own outcome decides.
 */
async function runWalks(args: string[]): Promise<boolean> {
  if (!args.includes('--no-build')) {
    console.log('Bundling the app for Android…');
    const { ok, output } = await exportAndroidScript();
    if (!ok) {
      console.error(output);
      return false;
    }
  }
  // The flag is this script's own, so only the remaining arguments go on to Playwright, in their
  // order.
  const chosen = args.filter((arg) => arg !== '--no-build');
  return (await runTool('playwright', ['test', '--config=e2e/phone', ...chosen], { stdio: 'inherit' })).ok;
}

void runWalks(process.argv.slice(2)).then((ok) => (process.exitCode = ok ? 0 : 1));
