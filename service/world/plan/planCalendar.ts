import { addDays, daysBetween, type LocalDay } from '@/lib/localDay';
import { refusal } from '../../frame/answer';
import type { Member } from '../member';

export const DAY_INDICES = [0, 1, 2, 3, 4, 5, 6];
export const LAST_DAY_INDEX = 6;

export interface PlanDate {
  weekIndex: number;
  dayIndex: number;
}

/** A plan that has not been started is shown as if it began today. */
const firstDayOf = (member: Member) => member.planStartDay ?? member.world.clock.today();

export function dayAt(member: Member, { weekIndex, dayIndex }: PlanDate): LocalDay {
  return addDays(firstDayOf(member), 7 * weekIndex + dayIndex);
}

export function weekKeyOf(member: Member, weekIndex: number): LocalDay {
  return dayAt(member, { weekIndex, dayIndex: 0 });
}

/** Null for a day before the plan. */
export function planDateOf(member: Member, day: LocalDay): PlanDate | null {
  const count = daysBetween(firstDayOf(member), day);
  return count < 0 ? null : { weekIndex: Math.floor(count / 7), dayIndex: count % 7 };
}

export function planToday(member: Member): PlanDate {
  return planDateOf(member, member.world.clock.today()) ?? { weekIndex: 0, dayIndex: 0 };
}

/** A week as writes name it. */
export interface NamedWeek {
  week_key: LocalDay;
  week_index: number;
}

const noSuchWeek = () => refusal(409, 'plan_week_not_found', 'План изменился. Обнови экран.');

export function weekOfKey(member: Member, weekKey: LocalDay): number {
  const date = planDateOf(member, weekKey);
  if (date?.dayIndex !== 0) throw noSuchWeek();
  return date.weekIndex;
}

export const isWeekOf = (member: Member, week: NamedWeek) =>
  weekKeyOf(member, week.week_index) === week.week_key;

export function refuseUnknownWeek(member: Member, week: NamedWeek) {
  if (!isWeekOf(member, week)) throw noSuchWeek();
}
