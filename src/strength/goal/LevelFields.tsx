/*
 * Draws the pair of inputs for one level and finds the form keys they edit from the level and the
 * kind of exercise. The same component thus serves today and the target, and a change goes out
 * under the one key it concerns.
 */
import { NumberField } from '@/ui/NumberField';
import type { useFieldChain } from '@/ui/useFieldChain';
import { Columns } from '../Columns';
import { kindOf } from '../loads';
import type { GoalForm } from './goalForm';

/**
 * The order is that of the fields on screen. A load name covers both weight keys of its level,
 * since only one of the two is shown at a time.
 */
export const GOAL_FIELDS = ['currentLoad', 'currentReps', 'goalLoad', 'goalReps'] as const;

interface LevelFieldsProps {
  level: 'current' | 'goal';
  form: GoalForm;
  loadLabel: string;
  loadPlaceholder?: string;
  repsPlaceholder?: string;
  field: ReturnType<typeof useFieldChain<(typeof GOAL_FIELDS)[number]>>;
  onChange: (changes: Partial<GoalForm>) => void;
}

const WORDS = {
  current: { extraLoad: 'Доп. вес сейчас, кг', reps: 'Повторы сейчас' },
  goal: { extraLoad: 'Целевой доп. вес, кг', reps: 'Целевые повторы' },
};

/** Load and repetitions, of today or of the target. Plain pull-ups have no load. */
export function LevelFields({
  level,
  form,
  loadLabel,
  loadPlaceholder = '0',
  repsPlaceholder = '0',
  field,
  onChange,
}: LevelFieldsProps) {
  const kind = kindOf(form.exerciseId);
  const isWeighted = kind === 'weighted_bodyweight';
  // For 'goal' and a weighted bodyweight exercise this gives 'goalExtraWeight', otherwise
  // 'goalWeight'. The const assertion keeps the literal type, which lets form[load] compile.
  const load = `${level}${isWeighted ? 'ExtraWeight' : 'Weight'}` as const;
  const reps = `${level}Reps` as const;
  return (
    <Columns>
      {kind !== 'bodyweight' && (
        <NumberField
          label={isWeighted ? WORDS[level].extraLoad : loadLabel}
          placeholder={loadPlaceholder}
          value={form[load]}
          onChangeText={(text) => onChange({ [load]: text })}
          {...field(`${level}Load`)}
        />
      )}
      <NumberField
        label={WORDS[level].reps}
        placeholder={repsPlaceholder}
        inputMode="numeric"
        value={form[reps]}
        onChangeText={(text) => onChange({ [reps]: text })}
        {...field(reps)}
      />
    </Columns>
  );
}
