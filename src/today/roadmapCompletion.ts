/*
 * Turns what the day asks of the member and what they have done into one whole percentage: each
 * thing asked adds a part from 0 to 1, and the answer is the mean.
 */
import { clamp } from '@/lib/numbers';
import { normalizeMealSlot } from '@/lib/nutrition/loggedItems';
import { alignMealSlotToSchedule } from '@/lib/nutrition/mealSchedule';

interface Roadmap {
  plannedMealSlots?: readonly unknown[];
  completedMealSlots?: readonly unknown[];
  waterMl?: number;
  waterTargetMl?: number;
  dayReviewIncluded?: boolean;
  dayReviewCompleted?: boolean;
  trainingPlanned?: boolean;
  trainingCompleted?: boolean;
}

/** Each meal, the water, the evening card and the training weigh the same. Null for a day with nothing to do. */
export function roadmapCompletionPercent({
  plannedMealSlots = [],
  completedMealSlots = [],
  waterMl = 0,
  waterTargetMl = 0,
  ...day
}: Roadmap): number | null {
  const planned = [...new Set(plannedMealSlots.map(normalizeMealSlot))];
  // Fitted to the planned slots, so that `includes` below compares like with like. A meal logged
  // twice still counts once.
  const eaten = completedMealSlots.map((slot) => alignMealSlotToSchedule(normalizeMealSlot(slot), planned));

  const parts: number[] = planned.map((slot) => (eaten.includes(slot) ? 1 : 0));
  // No target means no water part, and no division by zero. Drinking past the target can't make up
  // for a missed meal.
  if (waterTargetMl > 0) parts.push(clamp(waterMl / waterTargetMl, 0, 1));
  if (day.dayReviewIncluded) parts.push(day.dayReviewCompleted ? 1 : 0);
  if (day.trainingPlanned) parts.push(day.trainingCompleted ? 1 : 0);

  // Three meals with one eaten, and 1000 of 2000 ml, give 1, 0, 0 and 0.5: 150 / 4 = 37.5, so 38.
  // The length check also keeps `reduce`, which has no starting value, from throwing on an empty
  // list.
  return parts.length > 0 ? Math.round((100 * parts.reduce((sum, part) => sum + part)) / parts.length) : null;
}
