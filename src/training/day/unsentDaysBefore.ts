import { readLocalDay } from '@/lib/localDay';
import { getPlanStoreState } from '@/lib/planStore/planStore';
import { exerciseResultPayload } from '../sets/setDrafts';
import { type MemberDay, readUnsentDaysBefore } from '../sets/unsentSets';
import { activityDayOf, type ActivityEntry, readDayRoute } from './activityDay';

/**
 * Earlier days whose sets still wait on the phone. Only what their screens can send counts: no exercise that has left
 * the day, and no weight without repetitions.
 */
export async function unsentDaysBefore({ userId, ymd: before }: MemberDay) {
  const { plan } = getPlanStoreState({ userId });
  const day = readLocalDay(before);
  const days = day ? await readUnsentDaysBefore(userId, day) : [];
  return days.flatMap(({ exercises, address }) => {
    const ymd = readLocalDay(address.ymd);
    const entries = activityDayOf(readDayRoute(address), plan)?.entries ?? [];
    const canBeSent = ({ key, item, index }: ActivityEntry) =>
      exerciseResultPayload(item, index, exercises[key] ?? []).sets.length > 0;
    return ymd && entries.some(canBeSent) ? [{ ymd, address }] : [];
  });
}
