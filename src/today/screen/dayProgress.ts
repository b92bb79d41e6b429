/** How far the member has come today. */
import { hasCompleteDayReviewAnswers } from '@/lib/dayReview/dayReviewAnswers';
import { confirmedItemsOf } from '@/lib/nutrition/dayLog';
import { firstText, readLenientNumber, readPath, readRecords, readText } from '@/lib/read';
import { _isTrainingDoneForDay } from '@/lib/training/trainingDone';
import { roadmapCompletionPercent } from '../roadmapCompletion';
import { todayHasPlannedTraining } from '../todayTraining';
import type { Today } from '../useToday';

export type EveningForm = 'closed' | 'open' | 'saved';

const dayReviewCompleted = (dayReview: unknown) =>
  hasCompleteDayReviewAnswers(readPath(dayReview, 'existing_review.answers'));

export function eveningFormOf(dayReview: unknown, eveningPreview: boolean): EveningForm {
  if (!eveningPreview && readPath(dayReview, 'unlocked') !== true) return 'closed';
  return dayReviewCompleted(dayReview) ? 'saved' : 'open';
}

/** Confirmed meals by the names they were logged under, also those that the plan does not have. */
export function eatenSlotCount(log: unknown): number {
  return new Set(
    confirmedItemsOf(log)
      .map((item) => readText(item.meal_slot))
      .filter(Boolean),
  ).size;
}

/** Unlike the eaten count, the route takes a meal as passed once anything is logged for it. */
export function routePercent(
  { plan, todayDay, nutritionSummary, log, dayReview, waterMl }: Today,
  waterTargetMl: number,
): number | null {
  if (!log) return null;
  const dayIndex = readLenientNumber(todayDay?.day_index ?? plan?.plan_today_day_index) ?? 0;
  const ymd = firstText(todayDay?.ymd, plan?.server_today_ymd);
  return roadmapCompletionPercent({
    plannedMealSlots: nutritionSummary.meals.map(({ slot }) => slot),
    completedMealSlots: readRecords(log?.items).map((item) =>
      firstText(item.meal_slot, item.confirmation_meal_slot),
    ),
    waterMl,
    waterTargetMl,
    dayReviewIncluded: true,
    dayReviewCompleted: dayReviewCompleted(dayReview),
    trainingPlanned: todayHasPlannedTraining(todayDay),
    trainingCompleted: _isTrainingDoneForDay(plan?.training_state, dayIndex, ymd),
  });
}
