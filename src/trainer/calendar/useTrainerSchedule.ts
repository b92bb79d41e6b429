import { useEffect, useState, useSyncExternalStore } from 'react';
import type { LocalDay } from '@/lib/localDay';
import { createTrainerSchedule } from './createTrainerSchedule';

/** The owner's calendar on that day. A new `refreshKey` has it read again. */
export function useTrainerSchedule(owner: string, day: LocalDay, refreshKey: number, isCovered: boolean) {
  const [schedule] = useState(() => createTrainerSchedule(owner));
  const state = useSyncExternalStore(schedule.subscribe, schedule.get);
  useEffect(() => schedule.open(), [schedule]);
  useEffect(() => {
    if (!isCovered) schedule.showDay(day);
  }, [schedule, day, refreshKey, isCovered]);
  const { load, loadMonth, save } = schedule;
  // Between a change of the day and its effect, the former day is still there.
  const page = state.page?.day === day ? state.page : null;
  return { ...state, page, load, loadMonth, save };
}
