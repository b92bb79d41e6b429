/*
 * Brings exercises from the shared catalogue and from a trainer's own book into one shape.
 * `source` and `exercise_id` together address an exercise, and a lookup by that pair goes to the
 * catalogue or to the author's own list.
 */
import { exercisesOf, findExercise, type Exercise, type Movement } from '../exercises/exercises';
import { memberPart, type Member } from '../member';

export interface CoachingExercise {
  source: string;
  exercise_id: string;
  version: number;
  name: string;
  description: string;
  muscle_groups: string[];
}

interface OwnExercise extends CoachingExercise {
  archived: boolean;
}

const CATALOGUE = 'catalog';

export const MUSCLE_GROUPS = {
  chest: 'Грудь',
  back: 'Спина',
  shoulder: 'Плечи',
  biceps: 'Бицепс',
  triceps: 'Трицепс',
  core: 'Корпус',
  quads: 'Передняя поверхность бедра',
  hamstrings: 'Задняя поверхность бедра',
  glutes: 'Ягодицы',
  calves: 'Голени',
} as const;

/**
 * The order here is the order of `catalogueExercises`. A lookup by id does not consult this list.
 */
const MOVEMENTS: Movement[] = [
  'squat',
  'hinge',
  'lunge',
  'calves',
  'chestPress',
  'overheadPress',
  'row',
  'pulldown',
  'biceps',
  'triceps',
  'abs',
  'hold',
];

/**
 * The muscles are copied into a new array, so a change to the result does not reach the catalogue.
 */
const asCoachingExercise = (exercise: Exercise): CoachingExercise => ({
  source: CATALOGUE,
  exercise_id: exercise.id,
  version: 1,
  name: exercise.name,
  description: `${exercise.cue}. ${exercise.purpose}`,
  muscle_groups: [...exercise.muscles],
});

export const catalogueExercises = () => MOVEMENTS.flatMap(exercisesOf).map(asCoachingExercise);

/** Newest first. */
export const ownExercisesOf = memberPart('coachingExercises', (member): OwnExercise[] =>
  member.role === 'trainer'
    ? [
        {
          source: 'custom',
          exercise_id: 'own_sled_push',
          version: 1,
          name: 'Толкание саней',
          description: 'Корпус наклонён, шаги короткие. Дорожка 15 метров.',
          muscle_groups: ['quads', 'glutes', 'core'],
          archived: false,
        },
      ]
    : [],
);

/** As it is now, whatever version the screen has seen. */
export function findCoachingExercise(
  author: Member,
  { source, exercise_id: id }: Pick<CoachingExercise, 'source' | 'exercise_id'>,
): CoachingExercise | undefined {
  if (source === CATALOGUE) {
    const exercise = findExercise(id);
    return exercise && asCoachingExercise(exercise);
  }
  const own = ownExercisesOf(author).find((each) => each.exercise_id === id);
  // An unknown source gives nothing, even if the id matches one of the author's own exercises.
  if (source !== 'custom' || !own) return undefined;
  // `archived` is taken off because it is no part of `CoachingExercise`. An archived exercise
  // stays in the own list but can no longer be found here.
  const { archived, ...exercise } = own;
  return archived ? undefined : exercise;
}
