/** The day from which the member's present run of the plan counts, for when the plan itself names none. */
import { clock } from '@/lib/clock';
import { daysBetween, localDayAt, readLocalDay } from '@/lib/localDay';
import { keyValueStore } from '@/platform/keyValueStore';

const START_KEY = 'dorvak.plan_start_ymd';
const LAST_OPEN_KEY = 'dorvak.plan_last_open_ymd';

const kvGetString = (key: string) => keyValueStore.get(key).catch(() => null);

/** Notes today's visit. The run starts anew on the first visit and after a long absence. Fails when a write does. */
export async function ensurePlanStartYmd({
  inactivityRestartDays = 14,
  now = clock.now(),
} = {}): Promise<string> {
  const today = localDayAt(now);
  const [stored, lastOpen] = await Promise.all([kvGetString(START_KEY), kvGetString(LAST_OPEN_KEY)]);
  const lastOpenDay = readLocalDay(lastOpen);
  const wasAway = lastOpenDay ? daysBetween(lastOpenDay, today) >= inactivityRestartDays : Boolean(lastOpen);

  const start = stored && !wasAway ? stored : today;
  if (start !== stored) await keyValueStore.set(START_KEY, start);
  await keyValueStore.set(LAST_OPEN_KEY, today);
  return start;
}

export async function setPlanStartYmdLocal(ymd: string): Promise<void> {
  if (ymd.length >= 10) await keyValueStore.set(START_KEY, ymd);
}
