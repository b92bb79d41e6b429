import { findGoal } from '../form/choices';
import { type ProfileTabForm, RESTRICTION_FLAGS, type Restrictions } from '../form/profileForm';
import type { FormState } from '../state/createFormStore';

const NEEDED_FIELDS = ['name', 'gender', 'age', 'height', 'weight', 'goal'] as const;
export const MAIN_FIELDS = [...NEEDED_FIELDS, 'experience'] as const;

export const isIncomplete = (form: ProfileTabForm) => NEEDED_FIELDS.some((field) => !form[field].trim());

export const restrictionCount = (form: Restrictions) =>
  RESTRICTION_FLAGS.filter((flag) => form[flag]).length + form.allergies.filter(Boolean).length;

export const restrictionSummary = (count: number) => (count ? `${count} огранич.` : 'Без ограничений');

function trainingSummary({ equipmentMode, trainingDaysPref }: ProfileTabForm, hasStrengthGoal: boolean) {
  const dayCount = trainingDaysPref.length;
  if (equipmentMode !== 'none') return dayCount ? `${dayCount} дн./нед.` : 'Можно позже';
  if (!hasStrengthGoal) return 'Без тренировок';
  return dayCount ? `Силовая цель · ${dayCount} дн.` : 'Силовая цель · адаптивно';
}

export type ProfileSummary = ReturnType<typeof summaryOf>;

export function summaryOf({ form, userId, email, standing }: FormState, hasStrengthGoal: boolean) {
  const withUnit = (value: string, unit: string) => value.trim() && `${value.trim()} ${unit}`;
  return {
    loggedIn: Boolean(userId),
    email,
    filled: MAIN_FIELDS.filter((field) => form[field].trim()).length,
    goal: findGoal(form.goal)?.label ?? '',
    meals: form.mealsPerDay,
    training: trainingSummary(form, hasStrengthGoal),
    body: [withUnit(form.height, 'см'), withUnit(form.weight, 'кг')].filter(Boolean).join(' · '),
    restrictions: restrictionSummary(restrictionCount(form)),
    membership: standing.summary,
  };
}
