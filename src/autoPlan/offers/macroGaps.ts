/*
 * Words a macro audit as a sentence about the nutrients that stay off target after an offer is
 * taken. Both sentence builders share one filter, which yields nothing unless the audit's status
 * is a partial balance, and differ only in grammar and closing words.
 */
import { fmt, num } from '@/lib/autoPlan/figures';
import { readList, readRecord, readText } from '@/lib/read';

/**
 * The order here is the order in the sentence, whatever the order of the audit's keys. `asObject`
 * is the form needed after a verb: "добрать энергию".
 */
const NUTRIENTS = [
  { key: 'kcal', name: 'энергия', asObject: 'энергию', unit: 'ккал' },
  { key: 'protein', name: 'белок', asObject: 'белок', unit: 'г' },
  { key: 'fat', name: 'жиры', asObject: 'жиры', unit: 'г' },
  { key: 'carbs', name: 'углеводы', asObject: 'углеводы', unit: 'г' },
];

export const isPartialBalance = (audit: unknown) =>
  readText(readRecord(audit).status) === 'partial_macro_balance';

/** By how much the day will still miss its targets once an offer is taken. */
function gapsOf(audit: unknown) {
  const { outside_corridor_keys, gap_after } = readRecord(audit);
  const missed = isPartialBalance(audit) ? readList(outside_corridor_keys) : [];
  return NUTRIENTS.filter(({ key }) => missed.includes(key)).map((nutrient) => {
    // A negative gap is a shortfall. For kcal, -120.04 gives `isShort` and "120 ккал"; the sign is
    // dropped because the wording carries it.
    const gap = num(readRecord(gap_after)[nutrient.key]);
    return { ...nutrient, isShort: gap < 0, amount: `${fmt(Math.abs(gap))} ${nutrient.unit}` };
  });
}

/** A sentence, or the empty text when nothing is missed. */
export function gapsAfterRebalance(audit: unknown): string {
  const parts = gapsOf(audit).map(
    ({ isShort, asObject, amount }) => `${isShort ? 'добрать' : 'выше цели'} ${asObject} на ${amount}`,
  );
  return parts.length > 0 ? `После подстройки останется: ${parts.join(', ')}.` : '';
}

export function gapsAfterRebuild(audit: unknown): string {
  const parts = gapsOf(audit).map(
    ({ isShort, name, amount }) => `${name}: ${isShort ? 'добрать' : 'выше цели на'} ${amount}`,
  );
  return parts.length > 0
    ? `После пересборки останется: ${parts.join(', ')}. Применятся только безопасные изменения.`
    : '';
}
