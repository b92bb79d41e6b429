/*
 * Turns the typed set-up form into goal fields, and names the first thing that keeps them from
 * being saved.
 */
import type { StrengthGoalFields } from '@/lib/strength/strengthGoal';
import { fieldsOfForm, type GoalForm, isLacking } from '../goal/goalForm';

/** Unlike the editor, the set-up reads an empty extra weight as none at all. */
export function setupFields(form: GoalForm): StrengthGoalFields {
  // The replacements must follow the spread to take effect. An extra weight of spaces alone is
  // trimmed to nothing and becomes '0'.
  return fieldsOfForm({
    ...form,
    enabled: true,
    currentExtraWeight: form.currentExtraWeight.trim() || '0',
    goalExtraWeight: form.goalExtraWeight.trim() || '0',
  });
}

/**
 * Gives one objection at a time, in the order of the form's cards, or null when the fields can be
 * saved. A missing current level matters only if the member claims to know it.
 */
export function setupObjection(
  fields: StrengthGoalFields,
  isChosen: boolean,
): [title: string, text: string] | null {
  if (!isChosen) return ['Выбери дисциплину', 'Нажми на упражнение, для которого хочешь настроить цель.'];
  if (isLacking(fields, 'goal')) return ['Заполни цель', 'Укажи целевую нагрузку и количество повторов.'];
  return fields.knows_current_level && isLacking(fields, 'current')
    ? ['Укажи текущий уровень', 'Заполни нагрузку и повторы, которые можешь выполнить сейчас.']
    : null;
}
