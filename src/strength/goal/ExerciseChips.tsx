/*
 * Turns the shared list of strength exercises into chip options once, when the module loads, and
 * passes the caller's selection and press handler through.
 */
import { STRENGTH_EXERCISES, type StrengthExerciseId } from '@/lib/strength/strengthExercises';
import { Chips } from '@/ui/Chips';

const OPTIONS = STRENGTH_EXERCISES.map(({ id, title }) => ({ value: id, label: title }));

interface ExerciseChipsProps {
  selected: StrengthExerciseId | null;
  onPress: (id: StrengthExerciseId) => void;
}

export function ExerciseChips(choice: ExerciseChipsProps) {
  return <Chips label="Упражнение" options={OPTIONS} {...choice} />;
}
