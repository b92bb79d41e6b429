import { resolve } from 'node:path';

export const ROOT = resolve(__dirname, '..');

/** Where builds, screenshots and reports go. People who share one tree each set a BUILD_DIR of their own. */
export const BUILD_DIR = resolve(ROOT, process.env.BUILD_DIR || '.cache/build');

export const buildFolder = (build: 'web' | 'android' | 'android-script') => resolve(BUILD_DIR, build);
