import { addDays, daysBetween, type LocalDay } from '@/lib/localDay';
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
