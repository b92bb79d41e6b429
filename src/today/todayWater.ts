import { errorFields, log } from '@/lib/log';
import { addWaterMlForDay, setWaterMlForDay } from '@/lib/waterLog';
import { todayYmdOf } from './todayDay';
import { changeTodayStateAtOnce, getTodayState } from './todayState';

export const addWater = (deltaMl: number) => saveWater((ymd) => addWaterMlForDay(ymd, deltaMl));
export const resetWater = () => saveWater((ymd) => setWaterMlForDay(ymd, 0));

function shownWaterDay() {
  const { userId, plan, localToday } = getTodayState();
  return { userId, ymd: todayYmdOf(plan, localToday) };
}

async function saveWater(write: (ymd: string) => Promise<number>): Promise<void> {
  const { userId, ymd } = shownWaterDay();
  if (!userId || getTodayState().waterSaving) return;

  changeTodayStateAtOnce({ waterSaving: true });
  const waterMl = await write(ymd).catch((error: unknown) => {
    log.warn('Water was not saved', errorFields(error));
    return null;
  });
  const shown = shownWaterDay();
  if (shown.userId !== userId) return;
  changeTodayStateAtOnce({ waterSaving: false, ...(waterMl !== null && shown.ymd === ymd && { waterMl }) });
}
