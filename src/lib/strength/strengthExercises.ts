/** The kind names the load: `weight_kg` on a bar or dumbbells, `extra_weight_kg` on the body, or none. */
export const STRENGTH_EXERCISES = [
  { id: 'bench_barbell', title: 'Жим штанги лёжа', kind: 'barbell' },
  { id: 'bench_dumbbell', title: 'Жим гантелей лёжа', kind: 'dumbbell' },
  { id: 'pullup', title: 'Подтягивания', kind: 'bodyweight' },
  { id: 'weighted_pullup', title: 'Подтягивания с весом', kind: 'weighted_bodyweight' },
  { id: 'weighted_dip', title: 'Брусья с весом', kind: 'weighted_bodyweight' },
  { id: 'squat_barbell', title: 'Присед со штангой', kind: 'barbell' },
  { id: 'deadlift_barbell', title: 'Становая тяга', kind: 'barbell' },
  { id: 'overhead_press_barbell', title: 'Жим штанги стоя', kind: 'barbell' },
] as const;

export type StrengthExercise = (typeof STRENGTH_EXERCISES)[number];
export type StrengthExerciseId = StrengthExercise['id'];

export function findStrengthExercise(id: unknown): StrengthExercise | undefined {
  return STRENGTH_EXERCISES.find((exercise) => exercise.id === id);
}
