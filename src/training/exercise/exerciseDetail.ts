/** What the exercise's page is opened with, and how it is read back. */
import { addressChoice, addressDay, addressId, addressJson, addressWholeNumber } from '@/lib/addressValues';
import { LAST_WEEK_INDEX, PLANNERS } from '@/lib/plan/planRouteParams';
import { type JsonRecord, readRecord, readWholeNumber } from '@/lib/read';
import { type ActivityDay, type ActivityEntry, LAST_DAY_INDEX } from '../day/activityDay';
import type { PlanOwner, TrainingContext } from '../insightsClient';
import { field } from '../workout/fields';
import { exerciseTitle, replaceableExerciseId, type WorkoutItem } from '../workout/items';
import { workoutIntensity, workoutKind, workoutTitle } from '../workout/workoutTexts';

export interface ExerciseDetailRouteParams {
  allow_apply: boolean;
  /** The member has asked for a substitution: the page leads them past its notes. */
  to_substitutions?: boolean;
  item: WorkoutItem;
  index: number;
  workout: JsonRecord;
  day: JsonRecord;
  profile: PlanOwner;
}

export type ExerciseDetail = ReturnType<typeof readExerciseDetail>;

export function exerciseDetailParams(
  day: ActivityDay,
  { item, index }: ActivityEntry,
): ExerciseDetailRouteParams {
  const { workout } = day;
  return {
    allow_apply: true,
    item,
    index,
    workout: {
      title: workoutTitle(workout),
      kind: workoutKind(workout),
      intensity: workoutIntensity(workout),
      items: day.items,
    },
    day: {
      ymd: day.ymd,
      day: String(day.dayIndex ?? ''),
      week_key: day.weekKey,
      week_index: day.weekIndex,
      day_index: day.dayIndex ?? 0,
    },
    profile: day.owner,
  };
}

export function candidateDetailParams(
  { workout, day, owner }: ExerciseDetail,
  item: WorkoutItem,
): ExerciseDetailRouteParams {
  return { allow_apply: false, item, index: 0, workout, day, profile: owner };
}

const parsePayload = (data: unknown) => readRecord(addressJson(data));

export function readExerciseDetail(data: unknown) {
  const params = parsePayload(data);
  const item = readRecord(params.item);
  const day = readRecord(params.day);
  const profile = readRecord(params.profile);
  const exerciseId = replaceableExerciseId(item);
  const weekIndex = addressWholeNumber(day.week_index, LAST_WEEK_INDEX) ?? 0;
  const context: TrainingContext = {
    goal: field(profile, 'goal'),
    experience: field(profile, 'experience'),
    equipment: field(profile, 'equipment'),
  };
  const owner: PlanOwner = {
    ...context,
    user_id: addressId(profile.user_id || params.user_id),
    week_index: addressWholeNumber(profile.week_index, LAST_WEEK_INDEX) || weekIndex,
    planner: addressChoice(profile.planner, PLANNERS) ?? 'v2',
    weight_kg: field(profile, 'weight_kg'),
    days_per_week: field(profile, 'days_per_week'),
  };
  return {
    item,
    title: exerciseTitle(item),
    exerciseId,
    canApply: params.allow_apply === true && exerciseId !== '',
    leadsToSubstitutions: params.to_substitutions === true,
    index: readWholeNumber(params.index),
    workout: readRecord(params.workout),
    day,
    weekKey: addressDay(day.week_key),
    weekIndex,
    dayIndex: addressWholeNumber(day.day_index ?? day.day, LAST_DAY_INDEX) ?? 0,
    context,
    owner,
  };
}
