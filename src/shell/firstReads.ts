import { pause } from '@/lib/clock';
import { getHasSeenWelcome } from './welcomeFlag';

/** After that the tabs are drawn, and the first of them shows a spinner of its own. */
const LONGEST_WAIT_MS = 1000;

let firstReads: Promise<boolean> | undefined;

/** Reads what the first drawing needs, before there is any screen. `recallFirstTab` must not fail. */
export function beginFirstReads(recallFirstTab: () => Promise<unknown>) {
  const reads = [getHasSeenWelcome(), Promise.race([recallFirstTab(), pause(LONGEST_WAIT_MS)])] as const;
  firstReads = Promise.all(reads).then(([hasSeenWelcome]) => hasSeenWelcome);
}

/** Tells whether the welcome has been seen. */
export const whenFirstRead = (): Promise<boolean> => firstReads ?? getHasSeenWelcome();

/** What the start has read serves only the start: by the next time the welcome may have been seen. */
export function forgetFirstReads() {
  firstReads = undefined;
}
