import { addDays, daysBetween, type LocalDay } from '@/lib/localDay';
import { seededWard } from './coaching/people/wards';
import type { Rating } from './dayReview/ratings';
import { loggedItems, type LogItem } from './foodLog';
import { macrosOf } from './foods/food';
import { foodById } from './foods/foods';
import type { Member } from './member';
import type { PlanSlot } from './plan/meal';
import { planSettingsOf } from './plan/planSettings';
import { plannedMeals } from './plan/planWeeks';

export type EatenItem = Pick<LogItem, 'food_id' | 'name' | 'grams' | 'per100' | 'macros' | 'meal_slot'>;

interface SeededDay {
  /** Sleep, mood, energy, hunger, how fully food was logged, how manageable the day was; none if not reviewed. */
  marks?: [number, number, number, number, number, number];
  steps?: number;
  comment?: string;
  skipped?: PlanSlot;
  /** Eaten with the snack or at dinner, besides what was planned. */
  treat?: [foodId: string, grams: number, slot: PlanSlot];
  ratings?: Rating[];
}

/** From yesterday back to the first day of the plan. Nights of little sleep end in hunger, with one exception. */
const DAYS_OF_SOLO: SeededDay[] = [
  { marks: [4, 4, 4, 2, 5, 4], steps: 8600, ratings: [{ tone: 'calm' }] },
  { marks: [4, 5, 4, 2, 5, 5], steps: 7900 },
  {
    marks: [2, 3, 2, 4, 5, 2],
    steps: 5200,
    treat: ['milk_chocolate', 60, 'dinner'],
    ratings: [{ accuracy: 'miss', reason_code: 'missing_context' }],
  },
  { marks: [3, 3, 3, 4, 3, 3], steps: 6100, skipped: 'lunch', comment: 'Весь день в дороге' },
  { marks: [4, 4, 5, 2, 5, 4], steps: 9400, ratings: [{ accuracy: 'hit' }] },
  {
    marks: [2, 2, 2, 5, 4, 2],
    steps: 4300,
    treat: ['honey_cake', 120, 'dinner'],
    ratings: [{ accuracy: 'hit' }, { depth: 'deeper' }],
  },
  { marks: [4, 4, 4, 3, 5, 4], steps: 8800 },
  { marks: [3, 4, 3, 3, 3, 3], steps: 7000, skipped: 'snack' },
  { marks: [5, 5, 5, 1, 5, 5], steps: 10200, ratings: [{ accuracy: 'hit' }] },
  {},
  {
    marks: [3, 3, 3, 4, 3, 2],
    steps: 5600,
    skipped: 'lunch',
    ratings: [{ accuracy: 'partial', reason_code: 'data_gap' }],
  },
  { marks: [2, 4, 4, 2, 5, 4], steps: 9100 },
  { marks: [2, 3, 2, 4, 4, 3], steps: 4900, treat: ['lemonade', 330, 'snack'] },
  { marks: [4, 4, 4, 2, 5, 4], steps: 8300 },
  { marks: [4, 4, 3, 2, 4, 4], steps: 7600, comment: 'Гулял вечером' },
  { marks: [3, 4, 3, 3, 5, 4], steps: 7200 },
];

/** The trainer looks at what she ate; she reviews no evenings. */
const DAYS_OF_WARD: SeededDay[] = [
  {},
  { skipped: 'snack' },
  {},
  { treat: ['honey_cake', 100, 'dinner'] },
  {},
  {},
  { skipped: 'lunch' },
  {},
  { treat: ['milk_chocolate', 40, 'snack'] },
  {},
  {},
  { skipped: 'snack' },
  {},
  {},
  {},
  {},
];

const DIARIES: Partial<Record<Member['role'], SeededDay[]>> = { solo: DAYS_OF_SOLO, ward: DAYS_OF_WARD };

/** What the member did before the world began, newest day first. */
export function seededDays({ role, world }: Member): (SeededDay & { day: LocalDay })[] {
  return (DIARIES[role] ?? []).map((seeded, index) => ({
    ...seeded,
    day: addDays(world.firstDay, -1 - index),
  }));
}

/** What the trainer's other wards eat, in order, with its share of the day's energy. */
const MENU_OF_OTHERS: [foodId: string, share: number, slot: PlanSlot][] = [
  ['oats_boiled', 0.2, 'breakfast'],
  ['egg_boiled', 0.12, 'breakfast'],
  ['chicken_breast_baked', 0.2, 'lunch'],
  ['buckwheat_boiled', 0.2, 'lunch'],
  ['salmon_baked', 0.2, 'dinner'],
  ['buckwheat_boiled', 0.08, 'dinner'],
  ['honey_cake', 0.3, 'snack'],
];
const SHARES_OF_PAST_DAYS = [1, 0.92, 1.06, 0.8, 0.97];

function mealsOfOther(member: Member, day: LocalDay, eatenToday: number): EatenItem[] {
  const daysAgo = daysBetween(day, member.world.firstDay);
  const energy = planSettingsOf(member.profile)?.targets.kcal ?? 0;
  const isTold = daysAgo >= 0 && member.planStartDay !== null && day >= member.planStartDay && eatenToday > 0;
  if (!isTold) return [];
  let left = daysAgo === 0 ? eatenToday : (SHARES_OF_PAST_DAYS[daysAgo % SHARES_OF_PAST_DAYS.length] ?? 1);
  return MENU_OF_OTHERS.flatMap(([foodId, share, slot]) => {
    const eaten = Math.min(share, left);
    left -= eaten;
    const grams = Math.round((100 * eaten * energy) / foodById(foodId).per100.kcal);
    return grams > 0 ? [eatenItem(foodId, grams, slot)] : [];
  });
}

function seededMeals(member: Member, day: LocalDay): EatenItem[] {
  const other = seededWard(member);
  if (other) return mealsOfOther(member, day, other.eaten);
  const seeded = seededDays(member).find((each) => each.day === day);
  if (!seeded) return [];
  const planned = plannedMeals(member, day).flatMap(({ slot, items }) =>
    slot === seeded.skipped ? [] : items.map(({ foodId, grams }) => eatenItem(foodId, grams, slot)),
  );
  return seeded.treat ? [...planned, eatenItem(...seeded.treat)] : planned;
}

function eatenItem(foodId: string, grams: number, slot: PlanSlot): EatenItem {
  const { name, per100 } = foodById(foodId);
  return { food_id: foodId, name, grams, per100, macros: macrosOf(per100, grams), meal_slot: slot };
}

/**
 * What was eaten that day. The day log begins with the world: earlier food would count in it as taken from the
 * stock at home, which was never bought.
 */
export function eatenOn(member: Member, day: LocalDay): EatenItem[] {
  const logged = loggedItems(member, day).filter((item) => item.confirmed);
  return logged.length > 0 ? logged : seededMeals(member, day);
}
