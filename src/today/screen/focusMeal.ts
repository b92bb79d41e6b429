import type { Macros } from '@/lib/nutrition/per100';
import { firstText, readRecord } from '@/lib/read';
import type { NutritionSummary } from '../todayNutrition';

const NUDGES = [
  { slot: 'lunch', title: 'обед', text: 'пора обедать' },
  { slot: 'dinner', title: 'ужин', text: 'пора ужинать' },
  { slot: 'snack', title: 'перекус', text: 'время лёгкого приёма' },
];

export interface MealInFocus {
  kind: 'meal';
  title: string;
  nudge: string;
  totals: Macros;
}

/** `checking` and `unavailable` are about the family's menu, in whose place the personal one is never shown. */
export type FocusMeal =
  MealInFocus | { kind: 'none' } | { kind: 'checking' } | { kind: 'unavailable'; error: string };

export function focusMealOf(plan: unknown, day: unknown, summary: NutritionSummary): FocusMeal {
  const marks = (field: string) => [readRecord(plan)[field], readRecord(day)[field]];
  if (marks('family_nutrition_pending').includes(true)) {
    return firstText(...marks('family_nutrition_pending_reason')) === 'family_state_pending'
      ? { kind: 'checking' }
      : { kind: 'unavailable', error: firstText(...marks('family_nutrition_error')) };
  }
  const { focusMeal, focusMealSlot, focusTitle: title, focusTotals: totals } = summary;
  return focusMeal
    ? { kind: 'meal', title, nudge: todayMealNudge(focusMealSlot, title), totals }
    : { kind: 'none' };
}

function todayMealNudge(slot: string, title: string): string {
  const nudge = NUDGES.find(
    (words) => slot.toLowerCase().includes(words.slot) || title.toLowerCase().includes(words.title),
  );
  return nudge?.text ?? 'пора завтракать';
}
