import type { StrengthGoalFields } from '@/lib/strength/strengthGoal';
import { fieldsOfForm, type GoalForm, loadOf } from '../goal/goalForm';
import { isLoadEnough, kindOf } from '../loads';

/** Unlike the editor, the set-up reads an empty extra weight as none at all. */
export function setupFields(form: GoalForm): StrengthGoalFields {
  return fieldsOfForm({
    ...form,
    enabled: true,
    currentExtraWeight: form.currentExtraWeight.trim() || '0',
    goalExtraWeight: form.goalExtraWeight.trim() || '0',
  });
}

export function setupObjection(
  fields: StrengthGoalFields,
  isChosen: boolean,
): [title: string, text: string] | null {
  const lacks = (level: 'current' | 'goal') =>
    (fields[`${level}_reps`] ?? 0) <= 0 || !isLoadEnough(kindOf(fields.exercise_id), loadOf(fields, level));
  if (!isChosen) return ['Выбери дисциплину', 'Нажми на упражнение, для которого хочешь настроить цель.'];
  if (lacks('goal')) return ['Заполни цель', 'Укажи целевую нагрузку и количество повторов.'];
  return fields.knows_current_level && lacks('current')
    ? ['Укажи текущий уровень', 'Заполни нагрузку и повторы, которые можешь выполнить сейчас.']
    : null;
}
