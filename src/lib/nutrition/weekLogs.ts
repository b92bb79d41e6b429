/** The logs of several days in one request, each day remembered for half a minute. */
import { quoted } from '../api/apiError';
import { requestJson } from '../api/requestJson';
import { clock, SECOND_MS } from '../clock';
import { invalidateProgressSnapshot } from '../progress/progressSnapshotStore';
import { isRecord, type JsonRecord, readRecord, readRecords, readText } from '../read';
import { getAuthHeadersForUser } from '../session/authSessionService';
import { onClear } from '../session/memberData';
import type { NutritionDayLog, NutritionLogScope } from './dayLog';
import { awaitLogRead } from './heldDayLogs';

const FRESH_MS = 30 * SECOND_MS;
const MAX_CACHED_DAYS = 56;

interface NutritionWeekLogs {
  user_id: string;
  /** How many of the days have a log. */
  count: number;
  ymds: string[];
  logs: Record<string, NutritionDayLog>;
  days: { ymd: string; log: NutritionDayLog }[];
}

interface LogAddress {
  userId: string;
  scope: string;
  ymd: string;
}

const cache = new Map<string, LogAddress & { log: NutritionDayLog; storedAt: number }>();
let generation = 0;

onClear('dayLogs', () => {
  generation += 1;
  cache.clear();
});

/** Fails unless `userId` is the member who is signed in, both before and after the request. */
export async function getNutritionWeekLogs(
  userId: string,
  requestedDays: readonly (string | null | undefined)[],
  listScope?: NutritionLogScope | '' | null,
  { force = false }: { force?: boolean } = {},
): Promise<NutritionWeekLogs> {
  const headers = await getAuthHeadersForUser(userId);
  const scope = listScope ?? '';
  const ymds = [...new Set(requestedDays.map(dayOf).filter(Boolean))];
  const found = new Map(ymds.map((ymd) => [ymd, force ? undefined : freshLog({ userId, scope, ymd })]));
  const missing = ymds.filter((ymd) => !found.get(ymd));

  if (missing.length > 0) {
    const startedIn = generation;
    const hold = awaitLogRead(userId, listScope);
    const query = { user_id: userId, ymds: missing, list_scope: scope || undefined };
    const reply = await requestJson('/nutrition/log/week', {
      query,
      headers,
      refusal: quoted('nutrition week logs'),
    });
    const owner = readText(reply.user_id);
    if (owner && owner !== readText(userId)) throw new Error('Nutrition account mismatch');
    await getAuthHeadersForUser(userId);

    for (const ymd of missing) {
      const log = logIn(reply, ymd);
      found.set(ymd, log);
      // A write made while we waited may be missing from this answer.
      if (log && startedIn === generation) remember({ userId, scope, ymd }, log);
    }
    await hold(Object.fromEntries(missing.map((ymd) => [ymd, found.get(ymd)])));
  }

  const days = [...found].flatMap(([ymd, log]) => (log ? [{ ymd, log }] : []));
  const logs = Object.fromEntries(days.map(({ ymd, log }) => [ymd, log]));
  return { user_id: userId, count: days.length, ymds, logs, days };
}

/**
 * Forgets the day in every scope, and keeps all week reads now under way out of the cache. The progress sums the
 * week's food, so its kept figures are old too.
 */
export function invalidateNutritionWeekLogs(userId: string, ymd: string) {
  void invalidateProgressSnapshot(userId, 'food_log_changed');
  generation += 1;
  for (const [key, entry] of cache) {
    if (entry.userId === userId && entry.ymd === dayOf(ymd)) cache.delete(key);
  }
}

function logIn(reply: JsonRecord, ymd: string): NutritionDayLog | undefined {
  const log = readRecord(reply.logs)[ymd] ?? readRecords(reply.days).find((day) => day.ymd === ymd)?.log;
  return isRecord(log) ? log : undefined;
}

function freshLog(address: LogAddress): NutritionDayLog | undefined {
  const entry = cache.get(keyOf(address));
  if (!entry) return undefined;
  const ageMs = clock.now() - entry.storedAt;
  return ageMs >= 0 && ageMs < FRESH_MS ? entry.log : undefined;
}

function remember(address: LogAddress, log: NutritionDayLog) {
  cache.set(keyOf(address), { ...address, log, storedAt: clock.now() });
  for (const oldest of cache.keys()) {
    if (cache.size <= MAX_CACHED_DAYS) break;
    cache.delete(oldest);
  }
}

function keyOf({ userId, scope, ymd }: LogAddress): string {
  return JSON.stringify([userId, scope, ymd]);
}

function dayOf(value: string | null | undefined): string {
  return readText(value).slice(0, 10);
}
