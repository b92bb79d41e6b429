import { z } from 'zod';
import { requestId, wholeText, ymd } from '../frame/fields';
import type { Member } from '../world/member';
import { planToday } from '../world/plan/planCalendar';
import { dayIndexField, LAST_WEEK_INDEX, weekIndexField } from './planFields';

const bit = z.enum(['0', '1']);

export const weekIndexText = wholeText(0, LAST_WEEK_INDEX);

/** How family weeks and shopping lists are asked for. */
export const weekQuery = {
  week_index: weekIndexText,
  auto_week: bit.optional(),
  planner: z.literal('v2').optional(),
  debug: bit.optional(),
};

/** `auto_week` means the week that holds today, unless a later one is named. */
export function weekAskedFor(calendar: Member, query: { week_index: number; auto_week?: string }): number {
  return query.auto_week === '1'
    ? Math.max(planToday(calendar).weekIndex, query.week_index)
    : query.week_index;
}

/** What every write to a week's list, stock or family meals names. */
export const weekWrite = { request_id: requestId, week_key: ymd, week_index: weekIndexField };

export const mealFields = { day_index: dayIndexField, meal_index: z.int().min(0).max(20) };

export function placeOf(weekIndex: number, at: { day_index: number; meal_index: number }) {
  return { weekIndex, dayIndex: at.day_index, mealIndex: at.meal_index };
}
