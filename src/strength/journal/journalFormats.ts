import { addDays, formatDay, readLocalDay } from '@/lib/localDay';
import type { CheckinSet, StrengthCheckin } from '@/lib/strength/checkinsClient';
import { focusOf, type StrengthFocus } from '../calendar/strengthFocus';

export type JournalStatus = 'done' | 'skipped' | 'planned' | 'rest';

export function dateLabel(value: string | null | undefined): string {
  const day = readLocalDay(value);
  return day ? formatDay(day) : 'Дата не указана';
}

/** "12.05"; empty for what is no date. */
export const formatYmdShort = (value: string) => (readLocalDay(value) ? dateLabel(value).slice(0, 5) : '');

export function setLoad(set: CheckinSet, which: 'planned' | 'actual' = 'actual'): string {
  const kg = set[`${which}_weight_kg`] ?? null;
  const extraKg = set[`${which}_extra_weight_kg`] ?? null;
  if (kg !== null) return `${kg} кг`;
  if (extraKg === null) return 'вес не указан';
  return extraKg > 0 ? `свой вес + ${extraKg} кг` : 'свой вес';
}

/** "8 повт. · 50 кг" */
export const setLine = (set: CheckinSet, which: 'planned' | 'actual') =>
  `${set[`${which}_reps`] ?? '—'} повт. · ${setLoad(set, which)}`;

/** Empty for a set that followed no plan, as those of a level check. */
export function plannedLine(set: CheckinSet): string {
  const planned = [set.planned_reps, set.planned_weight_kg, set.planned_extra_weight_kg];
  return planned.some((figure) => figure !== null) ? setLine(set, 'planned') : '';
}

/** Null for a skipped day too, whose sets only repeat the plan. */
export function actualTotal(checkin: StrengthCheckin | undefined): number | null {
  const reps = checkin?.done ? checkin.sets.flatMap((set) => set.actual_reps ?? []) : [];
  return reps.length > 0 ? reps.reduce((sum, count) => sum + count) : null;
}

export function journalStatus(day: { isWork: boolean }, checkin: StrengthCheckin | undefined): JournalStatus {
  if (checkin) return checkin.done ? 'done' : 'skipped';
  return day.isWork ? 'planned' : 'rest';
}

/** The day after the last of these; empty when none has a date. */
export function nextReviewDate(days: { ymd: string }[]): string {
  const last = readLocalDay(days.reduce((latest, { ymd }) => (ymd > latest ? ymd : latest), ''));
  return last ? addDays(last, 1) : '';
}

/** A day with a result shows what was planned when it was recorded, whatever the plan says by now. */
export function savedFocus(focus: StrengthFocus | null, checkin: StrengthCheckin | undefined) {
  if (!checkin) return focus;
  const isSameTask = focus?.exercise_id === checkin.exercise_id && focus.day_type !== 'recovery';
  return {
    ...(isSameTask ? focus : focusOf({})),
    enabled: true,
    exercise_id: checkin.exercise_id,
    exercise_title: checkin.exercise_title ?? '',
    day_type: checkin.day_type && checkin.day_type !== 'recovery' ? checkin.day_type : 'recorded',
    day_type_label: checkin.day_type_label ?? 'Сохранённая тренировка',
    work_sets: checkin.sets.map((set) => ({
      set_number: set.set_number,
      weight_kg: set.planned_weight_kg,
      extra_weight_kg: set.planned_extra_weight_kg,
      reps: set.planned_reps,
      load_label: '',
      label: plannedLine(set),
    })),
    preview: {
      today_label: checkin.exercise_title ?? 'Силовая тренировка',
      sets_label: `${checkin.sets.length} подхода · план на дату записи`,
    },
  } satisfies StrengthFocus;
}
