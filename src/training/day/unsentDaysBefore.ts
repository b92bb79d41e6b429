import { readLocalDay } from '@/lib/localDay';
import { getPlanStoreState } from '@/lib/planStore/planStore';
import { draftsFromExerciseResult, exerciseResultPayload, type SetDraft } from '../sets/setDrafts';
import { type MemberDay, readUnsentDaysBefore } from '../sets/unsentSets';
import { activityDayOf, type ActivityEntry, readDayRoute } from './activityDay';

/**
 * Earlier days whose sets still wait on the phone. Only what their screens can send counts: no exercise that has left
 * the day, and no weight without repetitions, even beside sets that have arrived.
 */
export async function unsentDaysBefore({ userId, ymd: before }: MemberDay) {
  const { plan } = getPlanStoreState({ userId });
  const day = readLocalDay(before);
  const days = day ? await readUnsentDaysBefore(userId, day) : [];
  return days.flatMap(({ exercises, address }) => {
    const ymd = readLocalDay(address.ymd);
    const entries = activityDayOf(readDayRoute(address), plan)?.entries ?? [];
    const isUnsent = ({ key, item, index, result }: ActivityEntry) => {
      const setsOf = (drafts: SetDraft[]) => JSON.stringify(exerciseResultPayload(item, index, drafts).sets);
      const typed = setsOf(exercises[key] ?? []);
      return typed !== setsOf([]) && typed !== setsOf(draftsFromExerciseResult(result, item));
    };
    return ymd && entries.some(isUnsent) ? [{ ymd, address }] : [];
  });
}
