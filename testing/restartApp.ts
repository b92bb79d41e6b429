import { endRun } from '@/platform/memoryPhone';

/**
 * Kills the app wherever it is; disk, secure store and network stay. Modules loaded before are dead from here
 * on, so a test file that restarts takes everything with state through `await import(…)`.
 */
export function restartApp() {
  endRun();
  jest.resetModules();
}
