import { formatDay, isLocalDay } from '@/lib/localDay';
import type { Macros } from '@/lib/nutrition/per100';
import { isFigure, isRecord, readRecord } from '@/lib/read';
import type { KnownMacros } from '../clients/records/figures';
import type { WardDayDetail } from '../clients/records/wardDay';

export interface CoachedNutritionResult {
  /** Null while no trainer's targets hold on that day. */
  targets: Macros | null;
  /** The service's, which may count by other targets than `targets` until the two agree. */
  percentages: KnownMacros;
  message: string;
}

const MACRO_NAMES = ['kcal', 'protein', 'fat', 'carbs'] as const;

const without = (message: string): CoachedNutritionResult => ({
  targets: null,
  percentages: { kcal: null, protein: null, fat: null, carbs: null },
  message,
});

/** What the trainer has set for the owner's day. Anything unsound counts as not known, never as a target. */
export function coachedNutrition(detail: WardDayDetail, owner: string, day: string): CoachedNutritionResult {
  const unavailable = without('Назначение тренера пока недоступно. Обновите сводку.');
  const { version, assignment, percentages } = detail.assigned_nutrition;
  const isOwn = owner !== '' && detail.ward_id === owner && detail.day === day;
  if (!isOwn || !isLocalDay(day) || version !== 1) return unavailable;
  if (assignment === null) return without('Цели тренера на этот день ещё не назначены.');

  const { revision, effective_day, source, daily } = readRecord(assignment);
  const isSound =
    Number.isSafeInteger(revision) &&
    Number(revision) >= 1 &&
    isLocalDay(effective_day) &&
    effective_day <= day &&
    (source === 'self' || source === 'trainer') &&
    hasAll<Macros>(daily, (amount) => isFigure(amount) && amount > 0) &&
    hasAll<KnownMacros>(percentages, (percent) => percent === null || (isFigure(percent) && percent >= 0));
  if (!isSound) return unavailable;
  if (source === 'self') return without('Ожидается назначение целей тренером.');
  return { targets: daily, percentages, message: `Цели тренера действуют с ${formatDay(effective_day)}.` };
}

const hasAll = <Figures extends KnownMacros>(
  value: unknown,
  isFine: (figure: unknown) => boolean,
): value is Figures => isRecord(value) && MACRO_NAMES.every((name) => isFine(value[name]));
