import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { buildFolder, ROOT } from './paths';
import { runTool, type Outcome } from './runTool';

/** Stands in a build for the service's address, which is known only when the build is served. */
export const SERVICE_PLACEHOLDER = 'http://service.placeholder.invalid';

type Platform = 'web' | 'android';

/** Journeys walk through pages that a release lacks, too. */
export const JOURNEY_SETTINGS = { EXPO_PUBLIC_DAY_PANELS: '1' };

const DEVELOPMENT_ONLY =
  /^\/(service|testing|e2e|bench|scripts)\/|^\/src\/.*\.(memory|fixture|test)\.tsx?$|\/node_modules\/maplibre-gl\//;
const FORBIDDEN: Record<Platform, RegExp[]> = {
  android: [DEVELOPMENT_ONLY],
  web: [DEVELOPMENT_ONLY, /\/node_modules\/expo-sqlite\//],
};

export function filesIn(folder: string, ending: string): string[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith(ending))
    .map((name) => join(folder, name));
}

/** The files that a web build's page loads before anything can be drawn. */
export function startScriptsOf(folder: string): string[] {
  const page = readFileSync(join(folder, 'index.html'), 'utf8');
  return [...page.matchAll(/<script src="([^"]+)"/g)].map(([, path = '']) => join(folder, path));
}

/** A production build. */
export function exportApp(
  platform: Platform,
  {
    project = ROOT,
    folder = buildFolder(platform),
    sourceMaps = false,
    flags = [] as string[],
    env = {},
  } = {},
): Promise<Outcome> {
  const args = [
    'export',
    '--platform',
    platform,
    '--output-dir',
    folder,
    ...(sourceMaps ? ['--source-maps'] : []),
    ...flags,
  ];
  return runTool('expo', args, {
    cwd: project,
    env: { EXPO_PUBLIC_API_BASE_URL: SERVICE_PLACEHOLDER, ...env },
  });
}

/** The Android bundle as it is before it becomes bytecode, which Node could not run. */
export function exportAndroidScript(): Promise<Outcome> {
  return exportApp('android', {
    folder: buildFolder('android-script'),
    flags: ['--no-bytecode', '--no-minify'],
  });
}

/** Builds, and reads in the source maps whether anything got into the build that must not. */
export async function exportAndInspect(platform: Platform): Promise<Outcome> {
  const env = platform === 'web' ? JOURNEY_SETTINGS : {};
  const outcome = await exportApp(platform, { sourceMaps: true, env });
  if (!outcome.ok) return outcome;

  const sources = filesIn(buildFolder(platform), '.map').flatMap(
    (map): string[] => JSON.parse(readFileSync(map, 'utf8')).sources,
  );
  if (!sources.includes('/src/app/_layout.tsx')) {
    return { ok: false, output: 'The source maps no longer name files as this check expects.' };
  }
  const strays = sources.filter((source) => FORBIDDEN[platform].some((pattern) => pattern.test(source)));
  return { ok: strays.length === 0, output: `Must not be in the ${platform} build:\n${strays.join('\n')}` };
}
