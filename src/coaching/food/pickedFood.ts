import { parseTypedNumber } from '@/lib/numbers';
import type { Macros } from '@/lib/nutrition/per100';

const MAX_GRAMS = 5000;
const MAX_PER_100 = { kcal: 1000, protein: 100, fat: 100, carbs: 100 } satisfies Macros;

/** From the catalogue, or the member's own, which has no id yet. */
export interface PickedFood {
  id: string;
  name: string;
  per100: Macros;
}

/** A food of the member's own, as typed. */
export type OwnFoodForm = Record<'name' | keyof Macros, string>;

/** Null unless it can be eaten in one meal. */
export function readGrams(text: string): number | null {
  const grams = parseTypedNumber(text);
  return grams !== null && grams > 0 && grams <= MAX_GRAMS ? grams : null;
}

/** Null while the form lacks something or holds what no food has. */
export function readOwnFood(form: OwnFoodForm): PickedFood | null {
  const amountOf = (name: keyof Macros) => {
    const amount = parseTypedNumber(form[name]);
    return amount !== null && amount >= 0 && amount <= MAX_PER_100[name] ? amount : NaN;
  };
  const name = form.name.trim();
  const per100 = {
    kcal: amountOf('kcal'),
    protein: amountOf('protein'),
    fat: amountOf('fat'),
    carbs: amountOf('carbs'),
  };
  return name && Object.values(per100).every(Number.isFinite) ? { id: '', name, per100 } : null;
}
