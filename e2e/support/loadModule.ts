import type { JSHandle, Page } from '@playwright/test';
import { build } from 'esbuild';
import { ROOT } from '../../scripts/paths';

async function bundle(path: string, serviceUrl: string) {
  const { outputFiles } = await build({
    absWorkingDir: ROOT,
    entryPoints: [`./${path}`],
    bundle: true,
    write: false,
    globalName: 'loaded',
    resolveExtensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.js'],
    alias: { 'react-native': 'react-native-web' },
    define: {
      __DEV__: 'false',
      'process.env': JSON.stringify({
        NODE_ENV: 'production',
        EXPO_OS: 'web',
        EXPO_PUBLIC_API_BASE_URL: serviceUrl,
      }),
    },
  });
  return outputFiles.map(({ text }) => text).join('');
}

/**
 * Loads a source file, with the browser's variants of all it imports, into the page. It shares the app's storage
 * and service but not its memory. `path` is counted from the repository's root.
 */
export async function loadModule<Module>(
  page: Page,
  path: string,
  serviceUrl: string,
): Promise<JSHandle<Module>> {
  return page.evaluateHandle<Module>(
    `(() => { ${await bundle(path, serviceUrl)}; return loaded; })()`,
  ) as Promise<JSHandle<Module>>;
}
