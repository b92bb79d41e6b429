import { spawn, type SpawnOptions } from 'node:child_process';
import { once } from 'node:events';
import { ROOT } from './paths';

const TOOLS = {
  eslint: 'eslint/bin/eslint.js',
  expo: 'expo/bin/cli',
  jest: 'jest/bin/jest.js',
  playwright: '@playwright/test/cli.js',
  prettier: 'prettier/bin/prettier.cjs',
  tsc: 'typescript/bin/tsc',
};

type Tool = keyof typeof TOOLS;

export interface Outcome {
  ok: boolean;
  output: string;
}

// Left alone, Expo asks its maker's servers for news and versions, which can stall or fail a run.
const SELF_CONTAINED = { EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' };

/** With no shell or npx in between, so that a signal reaches the tool itself. */
export function startTool(
  tool: Tool,
  args: string[],
  options: Omit<SpawnOptions, 'env'> & { env?: object } = {},
) {
  return spawn(process.execPath, [`${ROOT}/node_modules/${TOOLS[tool]}`, ...args], {
    cwd: ROOT,
    stdio: ['ignore', 'pipe', 'pipe'],
    ...options,
    env: { ...process.env, ...SELF_CONTAINED, ...options.env },
  });
}

export async function runTool(...call: Parameters<typeof startTool>): Promise<Outcome> {
  const child = startTool(...call);
  let output = '';
  for (const stream of [child.stdout, child.stderr]) {
    stream?.setEncoding('utf8').on('data', (text: string) => (output += text));
  }
  const [code] = await once(child, 'close');
  return { ok: code === 0, output };
}
