/*
 * Builds the short Russian texts that describe foods and draft items: amounts, energy with macros,
 * and the raw weight behind a ready portion. Parts with nothing to say become empty strings, which
 * callers can filter out before joining.
 */
import { fmt, num } from '@/lib/autoPlan/figures';
import type { NutritionFood } from '@/lib/nutrition/libraryFood';
import type { Macros } from '@/lib/nutrition/per100';
import { readRecord } from '@/lib/read';
import { draftItemAmountText } from '../draft/amountText';
import type { AutoPlanDraftItem } from '../draft/draftItem';

/**
 * The empty label for a planned item is dropped by the filter below, so such an item shows its
 * amount without a trailing separator.
 */
const STATE_LABELS = { planned: '', added: 'добавлено', replaced: 'замена', removed: 'убрано' };

export function macroLine({ kcal, protein, fat, carbs }: Macros): string {
  return `${fmt(kcal)} ккал · Б ${fmt(protein)} · Ж ${fmt(fat)} · У ${fmt(carbs)}`;
}

export function draftItemMetaText(item: AutoPlanDraftItem): string {
  return [draftItemAmountText(item), STATE_LABELS[item.state]].filter(Boolean).join(' · ');
}

export function draftReplacementCandidateText(candidate: AutoPlanDraftItem): string {
  return `${draftItemAmountText(candidate)}\n${macroLine(candidate)}`;
}

/** Empty for a food that is weighed as it is eaten. */
export function rawEquivalentHint(food: NutritionFood, grams: number): string {
  const { raw_per_ready_factor, raw_grams } = readRecord(food.raw_equivalent);
  const factor = num(raw_per_ready_factor);
  // A positive factor wins; otherwise raw_grams is taken as the raw weight per 100 g. With no
  // factor and raw_grams of 80, a 150 g portion gives 150 × 0.8 = 120 g.
  const rawGrams = grams * (factor > 0 ? factor : num(raw_grams) / 100);
  return rawGrams > 0 ? `сырой экв. ${fmt(rawGrams)} г` : '';
}
