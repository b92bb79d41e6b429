/** Some foods are counted, the rest weighed. The log knows only grams. */
import { roundTo } from '@/lib/numbers';
import { type JsonRecord, readText } from '@/lib/read';
import { fmt, gramsOf, isSupplyCatalogFood, n } from './foodValues';

export const MAX_PORTION_GRAMS = 5000;

interface UnitPreset {
  mode: 'grams' | 'piece';
  label: 'г' | 'шт';
  gramsPerUnit: number;
  hint: string;
}

const GRAMS: UnitPreset = { mode: 'grams', label: 'г', gramsPerUnit: 1, hint: 'Ввод в граммах' };

function piece(word: string, gramsPerUnit: number): UnitPreset {
  return { mode: 'piece', label: 'шт', gramsPerUnit, hint: `1 ${word} ≈ ${gramsPerUnit} г` };
}

const PIECES: [RegExp, UnitPreset][] = [
  // What is made of them isn't counted, nor are a quail's eggs, which are much smaller than a hen's.
  [
    /(^|\s)сок|\s(с|из)\s|компот|йогурт|перепел|сухофрукт|суш[её]н|фруктоз|(банан|груш|апельсин|фрукт)[ое]в[аоы]/,
    GRAMS,
  ],
  [/яйц|egg/, piece('яйцо', 55)],
  [/яблок|apple/, piece('яблоко', 140)],
  [/банан|banana/, piece('банан', 120)],
  [/груш|pear|апельсин|orange|фрукт/, piece('фрукт', 130)],
];

export function unitPresetForName(name: unknown, isSupply = false): UnitPreset {
  const words = readText(name).toLowerCase();
  return (!isSupply && PIECES.find(([pattern]) => pattern.test(words))?.[1]) || GRAMS;
}

const presetOf = (item: JsonRecord) => unitPresetForName(item.name, isSupplyCatalogFood(item));

export function typedGrams(amount: string, { mode, gramsPerUnit }: UnitPreset): number {
  const typed = Math.max(0, n(amount));
  return mode === 'piece' ? Math.round(typed * gramsPerUnit) : typed;
}

const getItemGramStep = ({ food_id, name }: JsonRecord) =>
  /sugar|сахар/i.test(`${readText(food_id)} ${readText(name)}`) ? 1 : 10;

/** Never less than one step. */
export function steppedGrams(item: JsonRecord, direction: 1 | -1): number {
  const { mode, gramsPerUnit } = presetOf(item);
  const step = mode === 'piece' ? gramsPerUnit : getItemGramStep(item);
  return Math.max(step, Math.round(gramsOf(item) + direction * step));
}

/** What the amount field holds when the item is opened for editing. */
export const editedAmount = (item: JsonRecord) =>
  String(Math.max(1, Math.round(gramsOf(item) / presetOf(item).gramsPerUnit)));

export function displayAmount(item: JsonRecord): string {
  const { mode, gramsPerUnit, label } = presetOf(item);
  return `${roundTo(gramsOf(item) / gramsPerUnit, mode === 'piece' ? 1 : 0)} ${label}`;
}

export function inputAmountLabel(amount: string, { mode, label }: UnitPreset, grams: number): string {
  if (n(amount) <= 0 || grams <= 0) return 'Укажи количество';
  return mode === 'piece' ? `${fmt(amount)} ${label} · ${fmt(grams)} г` : `${fmt(grams)} г`;
}
