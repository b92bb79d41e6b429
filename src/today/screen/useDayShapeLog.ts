import { useEffect } from 'react';
import { dorvakDebugLogsEnabled, log } from '@/lib/log';
import { todayGetWeek } from '@/lib/plan/planDay';
import { readRecord } from '@/lib/read';

const lengthOf = (list: unknown) => (Array.isArray(list) ? list.length : null);

/** With debug logs on, tells after every drawing what it was made of. */
export function useDayShapeLog(plan: unknown, day: unknown) {
  useEffect(() => {
    if (!dorvakDebugLogsEnabled()) return;
    const { week_plan } = readRecord(plan);
    const today = readRecord(day);
    const workout = readRecord(today.workout);
    log.debug('TODAY DEBUG', {
      plan_week_plan_type: Array.isArray(week_plan) ? 'array' : typeof week_plan,
      plan_week_len: lengthOf(week_plan),
      week_len: todayGetWeek(plan).length,
      todayDay_ymd: today.ymd,
      todayDay_title: today.title,
      todayDay_meals_len: lengthOf(today.meals),
      todayDay_workout_kind: workout.kind,
      todayDay_workout_title: workout.title,
      todayDay_workout_items_len: lengthOf(workout.items),
      todayDay_workout_blocks_len: lengthOf(workout.blocks),
    });
  });
}
