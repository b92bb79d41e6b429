/** A day's log with its targets, as Today hands it to the day's breakdown. The log follows the held one. */
import { clock, MINUTE_MS } from '../clock';
import { firstYmd } from '../plan/planDay';
import { readLenientNumber, readText } from '../read';
import { onClear } from '../session/memberData';
import type { NutritionDayLog } from './dayLog';
import { getHeldDayLog, subscribeDayLogs } from './heldDayLogs';
import { macrosBy } from './macros';
import type { Macros } from './per100';

export interface NutritionDaySnapshot {
  userId: string;
  ymd: string;
  log: NutritionDayLog;
  macroTargets: Macros;
  validatedAt: number;
}

interface MemberDay {
  userId: string;
  ymd: string;
  macroTargets?: { [Name in keyof Macros]?: unknown };
}

interface Refresh extends MemberDay {
  load: (userId: string, ymd: string) => Promise<NutritionDayLog>;
  staleMs?: number;
  /** Loads a fresh day too. A load already under way is joined all the same. */
  force?: boolean;
}

const snapshots = new Map<string, NutritionDaySnapshot>();
const listeners = new Map<string, Set<() => void>>();
/**
 * Loads under way by day, so that refreshes that overlap share one request and one result.
 */
const loads = new Map<string, Promise<NutritionDaySnapshot>>();

const keyOf = (userId: string, ymd: string) => `${readText(userId)}|${firstYmd(ymd)}`;

// The comparison by identity ends the chain: once a snapshot carries the held log, a further
// notice publishes nothing and wakes no listener.
subscribeDayLogs(() => {
  for (const snapshot of [...snapshots.values()]) {
    const log = getHeldDayLog(snapshot.userId, snapshot.ymd);
    // The spread keeps the old validatedAt, so a changed log does not pass for a fresh load.
    if (log && log !== snapshot.log) publishNutritionDaySnapshot({ ...snapshot, log });
  }
});

onClear('dayLogs', () => snapshots.clear());

/** Throws, and stores nothing, without a member and a day or when the log names others. */
export function publishNutritionDaySnapshot(
  day: MemberDay & { log: NutritionDayLog; validatedAt?: number },
): NutritionDaySnapshot {
  const { log } = day;
  const userId = readText(day.userId);
  const ymd = firstYmd(day.ymd);
  if (!userId || !ymd) throw new Error('nutrition_day_snapshot_identity_required');
  // A log whose id reads as empty text passes, since that is in the list; the date below is
  // treated likewise.
  if (!['', userId].includes(readText(log.user_id))) throw new Error('nutrition_day_snapshot_user_mismatch');
  if (!['', ymd].includes(firstYmd(log.ymd))) throw new Error('nutrition_day_snapshot_date_mismatch');

  const macroTargets = macrosBy((name) => Math.max(0, readLenientNumber(day.macroTargets?.[name]) ?? 0));
  const snapshot = { userId, ymd, log, macroTargets, validatedAt: day.validatedAt || clock.now() };
  const key = keyOf(userId, ymd);
  snapshots.set(key, snapshot);
  // The snapshot is stored first, so a listener that reads it gets the new one. The copy lets
  // listeners unsubscribe during the loop.
  for (const listener of [...(listeners.get(key) ?? [])]) listener();
  return snapshot;
}

export function getNutritionDaySnapshot(userId: string, ymd: string): NutritionDaySnapshot | null {
  return snapshots.get(keyOf(userId, ymd)) ?? null;
}

export function subscribeNutritionDaySnapshot(userId: string, ymd: string, listener: () => void): () => void {
  const key = keyOf(userId, ymd);
  const ofDay = listeners.get(key) ?? new Set();
  listeners.set(key, ofDay.add(listener));
  // A second call finds the listener gone and stops there, so it cannot drop a newer set under the
  // same key.
  return () => {
    if (ofDay.delete(listener) && ofDay.size === 0) listeners.delete(key);
  };
}

/** A failure leaves the held snapshot as it is. */
export async function refreshNutritionDaySnapshot({
  staleMs = MINUTE_MS,
  force = false,
  ...day
}: Refresh): Promise<NutritionDaySnapshot> {
  const key = keyOf(day.userId, day.ymd);
  const held = snapshots.get(key);
  // A snapshot exactly staleMs old is still fresh; a negative staleMs counts as 0.
  if (!force && held && clock.now() - held.validatedAt <= Math.max(0, staleMs)) return held;

  // A log held by the time the load ends wins over the loaded one. No validatedAt is passed, so
  // publishing stamps the present time; targets left out are taken from the snapshot held before
  // the load.
  const pending =
    loads.get(key) ??
    day
      .load(readText(day.userId), firstYmd(day.ymd))
      .then((log) =>
        publishNutritionDaySnapshot({
          ...day,
          log: getHeldDayLog(day.userId, day.ymd) ?? log,
          macroTargets: day.macroTargets ?? held?.macroTargets,
        }),
      )
      .finally(() => loads.delete(key));
  // The cleanup in finally runs in a later microtask even for a load that settles at once, so it
  // comes after this line.
  loads.set(key, pending);
  return pending;
}
