import { parseTypedNumber } from '@/lib/numbers';
import type { CheckinReport, StrengthCheckin } from '@/lib/strength/checkinsClient';
import type { StrengthCalendarDay } from '../calendar/strengthCalendar';
import type { StrengthFocus } from '../calendar/strengthFocus';
import { inputValue, isBodyweightStrengthExercise, type PlannedLoad } from '../loads';

export interface SetResult extends PlannedLoad {
  set_number: number;
  planned_reps: number | null;
  actual_weight: string;
  actual_extra_weight: string;
  actual_reps: string;
}

/** One day's result as it stands in the form. */
export interface StrengthCheckinDraft {
  done: '' | 'done' | 'failed';
  body_weight: string;
  set_results: SetResult[];
  reserve: string;
  note: string;
  /** The service holds it as shown. */
  saved: boolean;
}

/** The day that a draft is about, and what its save needs to know besides. */
export interface CheckinTarget {
  day: StrengthCalendarDay;
  exerciseId: string;
  userId: string;
  today: string;
  planStartYmd: string | null;
  profileWeightKg: number | null;
}

const COMPLETIONS = {
  empty: ['Результат не заполнен', 'Укажи, тренировался ли ты сегодня, и внеси факт по подходам.'],
  skipped: [
    'Не тренировался',
    'Нагрузка не повышается. Система повторит или смягчит следующую силовую задачу.',
  ],
  complete: ['План выполнен', 'Система может оставить стратегию или аккуратно усилить нагрузку.'],
  partial: [
    'Частично выполнено',
    'Это полезный сигнал. Система должна снизить или перестроить следующую нагрузку.',
  ],
  adjust: [
    'Нужна корректировка нагрузки',
    'Текущая задача оказалась завышенной. Следующий план должен стать мягче.',
  ],
} as const;

export type StrengthCompletion = ReturnType<typeof completion>;

export function makeStrengthCheckinKey(
  exerciseId: string,
  day: { ymd: string; weekIndex: number | null; dayIndex: number | null },
): string {
  return `${exerciseId || 'unknown'}:${day.ymd || `${day.weekIndex ?? 'week?'}:day${day.dayIndex ?? ''}`}`;
}

const UNPLANNED_SET = { set_number: 1, weight_kg: null, extra_weight_kg: null, reps: null, load_label: '' };

/** The form starts at the plan, so that only what went differently has to be typed. */
export function buildInitialCheckin(focus: StrengthFocus | null): StrengthCheckinDraft {
  const sets = focus?.work_sets.length ? focus.work_sets : [UNPLANNED_SET];
  return {
    done: '',
    body_weight: '',
    reserve: '',
    note: '',
    saved: false,
    set_results: sets.map((set) => ({
      set_number: set.set_number,
      planned_weight_kg: set.weight_kg,
      planned_extra_weight_kg: set.extra_weight_kg,
      planned_reps: set.reps,
      planned_load_label: set.load_label,
      actual_weight: inputValue(set.weight_kg),
      actual_extra_weight: inputValue(set.extra_weight_kg),
      actual_reps: inputValue(set.reps),
    })),
  };
}

export function draftOfSaved(checkin: StrengthCheckin): StrengthCheckinDraft {
  return {
    done: checkin.done ? 'done' : 'failed',
    body_weight: inputValue(checkin.body_weight_kg),
    reserve: checkin.reserve_reps ?? '',
    note: checkin.note ?? '',
    saved: true,
    set_results: checkin.sets.map(
      ({ actual_weight_kg, actual_extra_weight_kg, actual_reps, ...planned }) => ({
        ...planned,
        planned_load_label: '',
        actual_weight: inputValue(actual_weight_kg),
        actual_extra_weight: inputValue(actual_extra_weight_kg),
        actual_reps: inputValue(actual_reps),
      }),
    ),
  };
}

function completion(kind: keyof typeof COMPLETIONS, plannedTotal = 0, actualTotal = 0) {
  const [title, text] = COMPLETIONS[kind];
  return { kind, title, text, plannedTotal, actualTotal, ratio: plannedTotal && actualTotal / plannedTotal };
}

/** By repetitions alone: the service draws its own conclusion from the weight. */
export function getStrengthCompletion({ done, set_results }: StrengthCheckinDraft): StrengthCompletion {
  if (done !== 'done') return completion(done ? 'skipped' : 'empty');
  const sets = set_results.map((set) => ({
    planned: Math.max(0, set.planned_reps ?? 0),
    actual: Math.max(0, parseTypedNumber(set.actual_reps) ?? 0),
  }));
  const plannedTotal = sets.reduce((sum, set) => sum + set.planned, 0);
  const actualTotal = sets.reduce((sum, set) => sum + set.actual, 0);
  const isMet = plannedTotal > 0 && sets.every((set) => set.actual >= set.planned);
  const shortOfPlan = actualTotal > 0 ? 'partial' : 'adjust';
  return completion(isMet ? 'complete' : shortOfPlan, plannedTotal, actualTotal);
}

export const bodyWeightText = (draft: StrengthCheckinDraft, { profileWeightKg }: CheckinTarget) =>
  draft.body_weight || inputValue(profileWeightKg);

/** What stands in the way of saving. A text that is no number counts as blank: it would be saved as nothing. */
export function checkinObjection(draft: StrengthCheckinDraft, target: CheckinTarget): string | null {
  const { done, set_results: sets } = draft;
  const isMissing = (text: string) => done === 'done' && parseTypedNumber(text) === null;
  const onBody = isBodyweightStrengthExercise(target.exerciseId);
  if (!done) return 'Укажи, тренировался сегодня или нет.';
  if (sets.length === 0) return 'Нет рабочих подходов для сохранения.';
  if (sets.some((set) => isMissing(set.actual_reps))) {
    return 'Укажи фактические повторы по каждому рабочему подходу.';
  }
  if (!onBody && sets.some((set) => isMissing(set.actual_weight))) {
    return 'Укажи фактический вес по каждому рабочему подходу.';
  }
  if (onBody && isMissing(bodyWeightText(draft, target))) return 'Укажи свой вес тела для расчёта нагрузки.';
  if (!target.userId) return 'Нужна авторизация профиля.';
  if (!target.day.ymd) return 'Не удалось определить дату силового дня.';
  return target.day.ymd > target.today
    ? 'Будущий силовой день можно смотреть, но результат сохраняется только когда день наступил.'
    : null;
}

export function checkinReport(draft: StrengthCheckinDraft, target: CheckinTarget): CheckinReport {
  const { day, exerciseId } = target;
  const onBody = isBodyweightStrengthExercise(exerciseId);
  const { kind, title, ratio, plannedTotal, actualTotal } = getStrengthCompletion(draft);
  const typed = (text: string) => parseTypedNumber(text) ?? undefined;
  return {
    user_id: target.userId,
    day_ymd: day.ymd,
    week_index: day.weekIndex,
    day_index: day.dayIndex,
    plan_start_ymd: target.planStartYmd,
    exercise_id: exerciseId,
    exercise_title: day.strength?.exercise_title || null,
    day_type: day.strength?.day_type || null,
    day_type_label: day.strength?.day_type_label || null,
    body_weight_kg: onBody ? parseTypedNumber(bodyWeightText(draft, target)) : null,
    done: draft.done === 'done',
    reserve_reps: draft.reserve || null,
    note: draft.note || null,
    completion_status: kind,
    completion_title: title,
    completion_ratio: ratio,
    planned_total_reps: plannedTotal,
    actual_total_reps: actualTotal,
    sets: draft.set_results.map((set) => ({
      set_number: set.set_number,
      planned_weight_kg: set.planned_weight_kg,
      planned_extra_weight_kg: set.planned_extra_weight_kg,
      planned_reps: set.planned_reps,
      actual_weight_kg: onBody ? null : typed(set.actual_weight),
      actual_extra_weight_kg: onBody ? typed(set.actual_extra_weight) : null,
      actual_reps: typed(set.actual_reps),
    })),
  };
}
