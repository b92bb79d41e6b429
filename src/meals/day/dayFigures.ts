/*
 * Works out the figures and texts of the day's breakdown. The service's summaries are read
 * leniently into nutrient lines, which carry totals, percentages and the share of weight with
 * known composition. The nutrient state texts and each product's contributions then build on those
 * lines. Unknown values are kept apart from zeros, because the two lead to different texts.
 */
import { clamp, formatNumber } from '@/lib/numbers';
import type { NutritionDayLog } from '@/lib/nutrition/dayLog';
import type { LoggedMeal } from '@/lib/nutrition/loggedItems';
import {
  nutrientPer100ForItem,
  NUTRITION_OPTIONAL_PER100_KEYS,
  type OptionalNutrient,
} from '@/lib/nutrition/per100';
import { plural } from '@/lib/plural';
import {
  firstPresent,
  firstText,
  type JsonRecord,
  readLenientNumber,
  readPath,
  readRecords,
  readText,
} from '@/lib/read';
import { isOverGoal } from '@/ui/isOverGoal';
import { type Nutrient, NUTRIENTS } from '../nutrients';

/** The service's summary of one nutrient over the day's confirmed food. */
export interface NutrientLine extends Nutrient {
  id: OptionalNutrient;
  target: number;
  /** Null when nothing is known of what was eaten. */
  eaten: { total: number; percent: number } | null;
  /** The percentage of the eaten weight whose composition is known, when that is not all of it. */
  knownPercent: number | null;
}

/**
 * Negative and unreadable amounts both become 0, so the figures built on this never fall below it.
 */
const amountOf = (value: unknown) => Math.max(0, readLenientNumber(value) ?? 0);

/**
 * Milligrams and amounts from 100 up get no decimals, smaller ones one: 100 is formatted with
 * none, 99.5 keeps its half.
 */
export const formatAmount = (value: number, unit?: string) =>
  formatNumber(value, unit === 'мг' || value >= 100 ? 0 : 1);

export const withUnit = (value: number, unit: string) => `${formatAmount(value, unit)} ${unit}`.trim();

export const nutrientSummariesOf = (log: NutritionDayLog | undefined) =>
  readRecords(readPath(log, 'nutrition_day_resolution.nutrient_summaries.actual.nutrients'));

export function nutrientLinesOf(summaries: JsonRecord[]): NutrientLine[] {
  // Goes by the key list, so the lines keep its order whatever order the service sends, and a
  // nutrient without a summary gets no line.
  return NUTRITION_OPTIONAL_PER100_KEYS.flatMap((id) => {
    const line = summaries.find(({ nutrient_id }) => readText(nutrient_id) === id);
    if (!line) return [];
    const hasFigures = line.total !== null && line.percent !== null;
    // An explicit null counts as nothing known, but a ratio that cannot be read counts as 1, which
    // gives no note. A ratio of 0.62 becomes 62, and from 0.999 up the composition passes as
    // complete.
    const knownRatio = line.known_ratio === null ? 0 : (readLenientNumber(line.known_ratio) ?? 1);
    return {
      ...NUTRIENTS[id],
      id,
      title: firstText(line.title, NUTRIENTS[id].title),
      unit: readText(line.unit),
      target: amountOf(line.target),
      eaten: hasFigures ? { total: amountOf(line.total), percent: Math.round(amountOf(line.percent)) } : null,
      knownPercent: hasFigures && knownRatio < 0.999 ? Math.round(clamp(knownRatio, 0, 1) * 100) : null,
    };
  });
}

export function badgeText(meals: LoggedMeal[]): string {
  if (meals.length === 0) return 'Подтверждённой еды пока нет';
  const foods = meals.flatMap(({ items }) => items).length;
  const mealsText = `${meals.length} ${plural(meals.length, 'приём', 'приёма', 'приёмов')}`;
  return `${mealsText} · ${foods} ${plural(foods, 'продукт', 'продукта', 'продуктов')}`;
}

export function macroStateText(current: number, target: number): string {
  // Has to come first, as the target is divided by below. With a target of 100, 95 is within the
  // norm and 80 leaves 20.
  if (target <= 0) return 'цель не задана';
  if (isOverGoal(current, target)) return `выше цели на ${Math.round((current / target - 1) * 100)}%`;
  return current / target >= 0.9 ? 'в пределах нормы ±10%' : `осталось ${formatAmount(target - current)}`;
}

/** Unlike a goal, a limit is passed by any excess. */
export const isOverLimit = ({ limited, eaten, target }: NutrientLine) =>
  !!limited && !!eaten && eaten.total > target;

export function nutrientStateText(line: NutrientLine): string {
  const { eaten, target, unit, limited } = line;
  if (!eaten) return 'нет данных по составу';
  if (isOverLimit(line)) return `выше ориентира на ${withUnit(eaten.total - target, unit)}`;
  if (limited) return 'в пределах ориентира';
  // Meeting the target exactly closes it, whereas a limit met exactly is not yet passed.
  return eaten.total >= target
    ? 'дневной ориентир закрыт'
    : `осталось ${withUnit(target - eaten.total, unit)}`;
}

export const eatenGrams = (item: JsonRecord) => amountOf(firstPresent(item, ['grams', 'total_grams']));

/** Of each nutrient that the food says something about, zeros included. */
export function contributionsOf(item: JsonRecord, lines: NutrientLine[]) {
  return NUTRITION_OPTIONAL_PER100_KEYS.flatMap((id) => {
    const per100 = nutrientPer100ForItem(item, id);
    if (per100 === null) return [];
    // With 10 per 100 g, 150 g eaten gives 15; against a target of 60 that is a share of 25%.
    const amount = (per100 * eatenGrams(item)) / 100;
    const line = lines.find((each) => each.id === id);
    // The day's line may carry the service's own title and unit, so it goes before the table's
    // entry.
    const { title, color, unit } = line ?? NUTRIENTS[id];
    // A target of 0 gives no share, as the amount would be divided by it.
    const share = line?.target ? ` · ${Math.round((amount / line.target) * 100)}% нормы` : '';
    return { id, title, color, amount, text: withUnit(amount, unit) + share };
  });
}
