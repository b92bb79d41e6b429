import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from '@playwright/test';
import { runTool } from './runTool';

const COMMANDS = ['chromium', 'chromium-browser', 'google-chrome'];

/** The CHROMIUM setting, else the first on PATH, else Playwright's own. */
export function findChromium(): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const onPath = COMMANDS.flatMap((command) => folders.map((folder) => join(folder, command)));
  return process.env.CHROMIUM || [...onPath, chromium.executablePath()].find((path) => existsSync(path));
}

function installWithApt() {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  spawnSync('apt-get', ['update', '-qq'], { env, stdio: 'inherit' });
  spawnSync('apt-get', ['install', '-qq', '--no-install-recommends', 'chromium', 'fonts-roboto-unhinted'], {
    env,
    stdio: 'inherit',
  });
}

export async function ensureChromium(): Promise<string> {
  // apt comes first where it can be used, since it also brings the libraries that a bare machine lacks.
  if (!findChromium() && process.getuid?.() === 0) installWithApt();
  if (!findChromium())
    await runTool('playwright', ['install', '--no-shell', 'chromium'], { stdio: 'inherit' });
  const path = findChromium();
  if (!path) throw new Error('No Chromium was found or could be installed. Set CHROMIUM to the path of one.');
  return path;
}
