import { router } from 'expo-router';
import type { ActivityDay, ActivityEntry } from '../day/activityDay';
import { isReplaceableTrainingExercise, type WorkoutItem } from '../workout/items';
import { candidateDetailParams, type ExerciseDetail, exerciseDetailParams } from './exerciseDetail';

const open = (params: object) =>
  router.push({
    pathname: '/plan/exercise-detail',
    params: { data: encodeURIComponent(JSON.stringify(params)) },
  });

export function openExerciseDetail(day: ActivityDay, entry: ActivityEntry, toSubstitutions = false) {
  if (isReplaceableTrainingExercise(entry.item))
    open({ ...exerciseDetailParams(day, entry), to_substitutions: toSubstitutions });
}

export const openCandidateDetail = (detail: ExerciseDetail, item: WorkoutItem) =>
  open(candidateDetailParams(detail, item));
