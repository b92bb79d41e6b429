/*
 * Builds the record of a member's food log for one day, with its items, macro totals and a
 * revision. A record of one list stops there; a record of the whole day also sums up the
 * micronutrients. Those count confirmed items alone, while the macro totals take in unconfirmed
 * ones too.
 */
import { createHash } from 'node:crypto';
import type { LocalDay } from '@/lib/localDay';
import { roundTo } from '@/lib/numbers';
import { loggedItems, type ListScope, type LogItem } from './foodLog';
import { MICRONUTRIENT_KEYS, sumOfMacros } from './foods/food';
import type { Member } from './member';

/** An adult's daily need; for sugar and sodium the upper guide value. */
export const NUTRIENTS = {
  fiber_g: { title: 'Клетчатка', unit: 'г', target: 30 },
  sugar_g: { title: 'Сахар', unit: 'г', target: 50 },
  calcium_mg: { title: 'Кальций', unit: 'мг', target: 1000 },
  iron_mg: { title: 'Железо', unit: 'мг', target: 14 },
  omega3_g: { title: 'Омега-3', unit: 'г', target: 1.6 },
  sodium_mg: { title: 'Натрий', unit: 'мг', target: 2000 },
};

/**
 * Rounds once, after adding, so that small amounts are not lost item by item.
 */
function sumOf(items: LogItem[], amount: (item: LogItem) => number): number {
  const sum = items.reduce((total, item) => total + amount(item), 0);
  return roundTo(sum, 2);
}

function nutrientSummaries(eaten: LogItem[]) {
  const eatenGrams = sumOf(eaten, (item) => item.grams);
  // Nothing eaten means no summaries; this also keeps the division by the eaten grams below from
  // being by zero.
  if (eatenGrams === 0) return [];
  return MICRONUTRIENT_KEYS.map((key) => {
    // A value of 0 is known, a missing one is not.
    const known = eaten.filter((item) => item.per100[key] !== undefined);
    // Null says that no item has a value, which a total of 0 would hide.
    const total =
      known.length > 0 ? sumOf(known, (item) => ((item.per100[key] ?? 0) * item.grams) / 100) : null;
    // If 150 of 200 g eaten have a known 4 g of fibre per 100 g, the total is 6 g, 20 percent of
    // the target, with a known ratio of 0.75.
    return {
      nutrient_id: key,
      ...NUTRIENTS[key],
      total,
      percent: total === null ? null : Math.round((total / NUTRIENTS[key].target) * 100),
      known_ratio: roundTo(sumOf(known, (item) => item.grams) / eatenGrams, 2),
    };
  });
}

/** One list of a day, or the whole day with its micronutrients. */
export function dayLogRecord(member: Member, day: LocalDay, list?: ListScope) {
  const items = loggedItems(member, day, list);
  // The revision covers both lists even when one is asked for, so a change in either alters it.
  const log = {
    user_id: member.userId,
    ymd: day,
    items,
    totals: sumOfMacros(items),
    revision: createHash('sha256')
      .update(JSON.stringify(loggedItems(member, day)))
      .digest('hex'),
  };
  if (list) return log;
  const nutrients = nutrientSummaries(items.filter((item) => item.confirmed));
  return { ...log, nutrition_day_resolution: { nutrient_summaries: { actual: { nutrients } } } };
}
