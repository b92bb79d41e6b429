import { keyValueStore } from '@/platform/keyValueStore';
import { clock, MINUTE_MS } from '../clock';

// The editor changes a family's week while the plan tab, which holds that week, is not looking. The marker is the
// time of the last such change: a week stored before it must be loaded again. A lost marker costs one late reload,
// so failures of the disk are passed over.

const MARKER_KEY = 'dorvak.familyWeekPlan.invalidateAt';

let marker = 0;

/** Gives a larger marker at every call of one run, also within a millisecond or after the clock was set back. */
export async function invalidateFamilyWeekPlan(): Promise<number> {
  const raised = (marker = Math.max(clock.now(), marker + 1));
  await keyValueStore.set(MARKER_KEY, String(raised)).catch(() => {});
  return raised;
}

/** 0 when no change is known. */
export async function getFamilyWeekPlanInvalidationMarker(): Promise<number> {
  const stored = Number(await keyValueStore.get(MARKER_KEY).catch(() => null));
  if (Number.isFinite(stored)) marker = Math.max(marker, stored);
  return marker;
}

/** How long a stored family week stays fresh: one read before the last change is not, however young. */
export async function familyWeekStaleTimeMs(): Promise<number> {
  const changedAt = await getFamilyWeekPlanInvalidationMarker();
  return Math.min(MINUTE_MS, clock.now() - changedAt);
}
