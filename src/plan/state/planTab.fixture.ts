import { readRecords } from '@/lib/read';
import { restartApp } from '@testing/restartApp';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { pass, takeOverTime } from '@testing/sync/time';
import type { DayRow, PlanLink, PlanTabState } from './planTabState';

export { pass };

/** A Wednesday, day 2 of week 2 of the seeded plans. */
export const TODAY = '2026-03-11';
export const TOMORROW = '2026-03-12';
/** Long enough for all that a focus sets off, retries of a failed read included. */
export const SETTLED_MS = 10_000;

export type OpenTab = Awaited<ReturnType<typeof openPlanTab>>;

/** Kills the running app with its timers. */
export function restart() {
  const now = jest.now();
  restartApp();
  // Clearing the timers also winds the clock back to the test's start.
  jest.clearAllTimers();
  jest.setSystemTime(now);
}

/** A fresh service and a fresh app, signed in, with the test in charge of time. */
export async function signedIn(who = 'solo'): Promise<TestService> {
  takeOverTime();
  restart();
  const service = startService();
  await signIn(service, who);
  return service;
}

/** Opens and focuses the tab. `drawn` collects every state that a screen would have been given. */
export async function openPlanTab({ link = {} as PlanLink, waitMs = SETTLED_MS } = {}) {
  const tab = (await import('./createPlanTab')).createPlanTab();
  const drawn: PlanTabState[] = [];
  tab.subscribe(() => drawn.push(tab.get()));
  tab.followLink(link);
  const close = tab.open();
  tab.focus();
  await pass(waitMs);

  return {
    ...tab,
    drawn,
    close,
    row: (ymd: string) => rowOf(tab.get(), ymd),
    /** Leaves for another tab and comes back. */
    async refocus(afterMs = SETTLED_MS) {
      tab.blur();
      tab.focus();
      await pass(afterMs);
    },
    async pull() {
      void tab.actions.refreshCurrentScreen();
      await pass(SETTLED_MS);
    },
  };
}

export function rowOf({ shownRows }: PlanTabState, ymd: string): DayRow {
  return shownRows.find((row) => row.ymd === ymd) ?? {};
}

export function mealsOf(row: DayRow) {
  return readRecords(row.meals);
}
