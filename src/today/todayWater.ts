/*
 * Saves changes to the day's water while the screen already shows the expected total. User and
 * date are taken before the write and compared again after it, because both may change while it
 * runs.
 */
import { errorFields, log } from '@/lib/log';
import { addWaterMlForDay, setWaterMlForDay, storableWaterMl } from '@/lib/nutrition/waterLog';
import { todayYmdOf } from '@/lib/plan/todayDay';
import { changeTodayStateAtOnce, getTodayState } from './todayState';

export const addWater = (deltaMl: number) =>
  saveWater(getTodayState().waterMl + deltaMl, (ymd) => addWaterMlForDay(ymd, deltaMl));
export const resetWater = () => saveWater(0, (ymd) => setWaterMlForDay(ymd, 0));

function shownWaterDay() {
  const { userId, plan, localToday } = getTodayState();
  return { userId, ymd: todayYmdOf(plan, localToday) };
}

/** Shows the expected total at once, then the stored one; after a failure, the one before. */
async function saveWater(expectedMl: number, write: (ymd: string) => Promise<number>): Promise<void> {
  const { userId, ymd } = shownWaterDay();
  const { waterSaving, waterMl: previousMl } = getTodayState();
  // A tap during a running save is dropped, not queued.
  if (!userId || waterSaving) return;

  changeTodayStateAtOnce({ waterSaving: true, waterMl: storableWaterMl(expectedMl) });
  const waterMl = await write(ymd).catch((error: unknown) => {
    log.warn('Water was not saved', errorFields(error));
    return previousMl;
  });
  const shown = shownWaterDay();
  // Another user's state is left alone, its saving flag included.
  if (shown.userId !== userId) return;
  // If the date has moved on, only the flag is cleared: the total belongs to the earlier day.
  changeTodayStateAtOnce({ waterSaving: false, ...(shown.ymd === ymd && { waterMl }) });
}
