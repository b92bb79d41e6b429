import { readLocalDay } from '@/lib/localDay';
import { readUnsentDaysBefore } from '../sets/unsentSets';
import { activityDayOf, readDayRoute } from './activityDay';

/**
 * Days of earlier weeks whose sets still wait on the phone. Those whose exercises had left the day aren't among them,
 * since its screen wouldn't show them.
 */
export async function unsentDaysBefore(userId: string, weekKey: string) {
  const weekStart = readLocalDay(weekKey);
  const days = weekStart ? await readUnsentDaysBefore(userId, weekStart) : [];
  return days.flatMap(({ exercises, address }) => {
    const ymd = readLocalDay(address.ymd);
    const entries = activityDayOf(readDayRoute(address), null)?.entries ?? [];
    return ymd && entries.some(({ key }) => exercises[key]) ? [{ ymd, address }] : [];
  });
}
