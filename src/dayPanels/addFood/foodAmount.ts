/** Drinks are poured, some foods are counted, the rest is weighed. The log knows only grams. */
import { readLenientNumber, readText } from '@/lib/read';

interface FoodAmountPreset {
  mode: 'grams' | 'ml' | 'piece';
  label: 'г' | 'мл' | 'шт';
  gramsPerUnit: number;
  hint: string;
}

const GRAMS: FoodAmountPreset = { mode: 'grams', label: 'г', gramsPerUnit: 1, hint: 'Ввод в граммах' };
const DRINK: FoodAmountPreset = {
  mode: 'ml',
  label: 'мл',
  gramsPerUnit: 1,
  hint: 'Для напитков 1 мл считаем примерно как 1 г',
};

const piece = (name: string, gramsPerUnit: number): FoodAmountPreset => ({
  mode: 'piece',
  label: 'шт',
  gramsPerUnit,
  hint: `1 ${name} ≈ ${gramsPerUnit} г`,
});

/** English words count only whole, Russian ones from their start: "eggplant" is no egg, "шоколад" no cola. */
export const naming = (english: string, russian: string) =>
  new RegExp(`(?<![a-z])(${english})s?(?![a-z])|(?<![а-яё])(${russian})`);

const PRESETS: [RegExp, FoodAmountPreset][] = [
  [naming('juice|cola', 'сок|кола|напит'), DRINK],
  [naming('egg', 'яйц'), piece('яйцо', 55)],
  [naming('apple', 'яблок'), piece('яблоко', 140)],
  [naming('banana', 'банан'), piece('банан', 120)],
  [naming('orange', 'апельсин'), piece('апельсин', 180)],
  [naming('pear', 'груш'), piece('груша', 170)],
];

export function foodAmountPresetForName(name: unknown, id: unknown = ''): FoodAmountPreset {
  const words = `${readText(id)} ${readText(name)}`.toLowerCase();
  return PRESETS.find(([pattern]) => pattern.test(words))?.[1] ?? GRAMS;
}

/** 0 for what is no amount. */
export function foodAmountToGrams(amount: string, { gramsPerUnit }: FoodAmountPreset): number {
  return Math.round(Math.max(0, readLenientNumber(amount) ?? 0) * gramsPerUnit);
}
