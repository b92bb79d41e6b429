import { clock, MINUTE_MS } from '@/lib/clock';
import { onActivityInvalidated } from '@/lib/coaching/activityInvalidation';
import { ownIdentity } from '@/lib/session/authSession';
import { onClear } from '@/lib/session/memberData';
import { appState } from '@/platform/appState';
import type { WardDayDetail } from '../clients/records/wardDay';
import type { CoachingRole } from '../mode/coachingRole';
import { coachingWorkspace } from '../transport/coachingClients';
import { readCoaching } from '../transport/ownCoaching';

/** A member's own day as their trainer sees it. */
export interface CoachingActivityEntry {
  detail: WardDayDetail;
  trainerId: string | null;
  /** When it was read. */
  at: number;
}

interface ActivitySource {
  identity: () => Promise<string>;
  readRole: () => Promise<CoachingRole>;
  readDay: (userId: string, day: string) => Promise<WardDayDetail>;
}

const FRESH_MS = MINUTE_MS;
const MAX_ENTRIES = 14;

const keyOf = (userId: string, day: string) => `${userId}:${day}`;

/** One copy of each day for all screens that show it. Whoever changes a day calls `invalidateActivity`. */
export function createActivityCache({ identity, readRole, readDay }: ActivitySource) {
  const entries = new Map<string, CoachingActivityEntry>();
  const reads = new Map<string, Promise<CoachingActivityEntry>>();

  function put(userId: string, day: string, entry: CoachingActivityEntry) {
    entries.set(keyOf(userId, day), entry);
    // A day that is read again keeps its place, so the one that was opened first goes.
    const [first] = entries.keys();
    if (entries.size > MAX_ENTRIES && first !== undefined) entries.delete(first);
  }

  async function read(userId: string, day: string, isCurrent: () => boolean) {
    const role = await readRole();
    if (role.user_id !== userId) throw new Error('Аккаунт изменился.');
    const detail = await readDay(userId, day);
    if ((await identity()) !== userId || !isCurrent()) {
      throw new Error('Состояние обновилось. Откройте экран заново.');
    }
    const entry = { detail, trainerId: role.effective_trainer_id, at: clock.now() };
    put(userId, day, entry);
    return entry;
  }

  return {
    /** `force` passes over a copy of the last minute, but not over a read that is on its way. */
    async load(userId: string, day: string, force = false): Promise<CoachingActivityEntry> {
      if (!userId || (await identity()) !== userId) throw new Error('Войдите в свой аккаунт.');
      const key = keyOf(userId, day);
      const held = entries.get(key);
      const ageMs = held ? clock.now() - held.at : NaN;
      if (held && !force && ageMs >= 0 && ageMs < FRESH_MS) return held;

      const running = reads.get(key);
      if (running) return running;
      const mine: Promise<CoachingActivityEntry> = read(userId, day, () => reads.get(key) === mine).finally(
        () => {
          if (reads.get(key) === mine) reads.delete(key);
        },
      );
      reads.set(key, mine);
      return mine;
    },

    put,

    /** For a screen that has read the day itself: the others are to show the same. */
    renew(userId: string, day: string, detail: WardDayDetail) {
      const held = entries.get(keyOf(userId, day));
      if (held) put(userId, day, { ...held, detail });
    },

    /** While the phone was in a pocket, the trainer may have changed any day. */
    outdate: () => entries.clear(),

    /** Reads on their way fail for all who wait for them. Without a day it is all days of the member. */
    invalidate(userId: string, day?: string) {
      const isMeant = (key: string) => (day ? key === keyOf(userId, day) : key.startsWith(keyOf(userId, '')));
      for (const held of [entries, reads])
        [...held.keys()].filter(isMeant).forEach((key) => held.delete(key));
    },

    clear() {
      entries.clear();
      reads.clear();
    },
  };
}

const cache = createActivityCache({
  identity: ownIdentity,
  readRole: () => readCoaching(),
  readDay: (userId, day) => coachingWorkspace.detail(userId, day, userId),
});
onActivityInvalidated(cache.invalidate);
onClear('answers', cache.clear);
appState.subscribe(cache.outdate);

export const loadActivity = cache.load;
export const putActivity = cache.put;
export const renewActivity = cache.renew;
export const clearActivityCache = cache.clear;
