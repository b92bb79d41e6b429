import { requestJson } from '@/lib/api/requestJson';
import { SECOND_MS } from '@/lib/clock';
import { isRecord, readLenientNumber } from '@/lib/read';
import type { ActivityDay } from '../day/activityDay';
import { workoutMinutes } from '../workout/workoutTexts';
import type { ExerciseResult } from './setDrafts';

/** Shorter than a rest, so that the button is back before the next set. Sending again does no harm. */
const SAVE_TIMEOUT_MS = 15 * SECOND_MS;
const USUAL_MINUTES = 45;

/** Replaces the result of that exercise and leaves the day's others alone. */
export async function sendExerciseResult(day: ActivityDay, result: ExerciseResult): Promise<void> {
  const { userId, workout } = day;
  const body = {
    user_id: userId,
    week_index: day.weekIndex,
    day_index: day.dayIndex ?? 0,
    ymd: day.ymd,
    duration_min: readLenientNumber(workoutMinutes(workout) || USUAL_MINUTES) ?? undefined,
    source: 'planned',
    exercise_results: [result],
    strength_focus_context: isRecord(workout.strength_focus) ? workout.strength_focus : undefined,
  };
  await requestJson('/training/complete', { userId, body, timeoutMs: SAVE_TIMEOUT_MS });
}
