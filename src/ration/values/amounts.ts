/** Some foods are counted, the rest weighed. The log knows only grams. */
import { roundTo } from '@/lib/numbers';
import { pieceOf } from '@/lib/nutrition/pieces';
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

export function unitPresetForName(name: unknown, isSupply = false): UnitPreset {
  const piece = isSupply ? undefined : pieceOf(name);
  if (!piece) return GRAMS;
  const { word, grams } = piece;
  return { mode: 'piece', label: 'шт', gramsPerUnit: grams, hint: `1 ${word} ≈ ${grams} г` };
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

/** What the amount field holds while the item is edited and its amount left alone. */
export const editedAmount = (item: JsonRecord, name = item.name) =>
  String(roundTo(gramsOf(item) / presetOf({ ...item, name }).gramsPerUnit, 2)).replace('.', ',');

export function displayAmount(item: JsonRecord): string {
  const { mode, gramsPerUnit, label } = presetOf(item);
  return `${roundTo(gramsOf(item) / gramsPerUnit, mode === 'piece' ? 1 : 0)} ${label}`;
}

export function inputAmountLabel(amount: string, { mode, label }: UnitPreset, grams: number): string {
  if (n(amount) <= 0 || grams <= 0) return 'Укажи количество';
  return mode === 'piece' ? `${fmt(amount)} ${label} · ${fmt(grams)} г` : `${fmt(grams)} г`;
}
