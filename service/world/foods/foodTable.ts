import { roundTo } from '@/lib/numbers';
import {
  COOKING_METHODS,
  INGREDIENTS,
  KIND_CATEGORIES,
  per100Of,
  type Food,
  type FoodKind,
  type Ingredient,
} from './food';

/**
 * Foods of one kind, one a line, with values per 100 g:
 *
 *     id | name | kcal protein fat carbs | fibre sugar calcium iron omega-3 sodium | helping marks…
 *     > id | name | method, ready grams out of one bought gram | helping marks…
 *
 * A line with ">" is a cooked form of the food above it. Its values follow from the weight gained or lost,
 * so a plate and the shopping for it always hold the same. Marks are `raw` or `dry` (still to be cooked),
 * `piece=55` (grams) and ingredients that people avoid.
 */
export interface FoodTable {
  kind: FoodKind;
  /** Ingredients of every food in the table. */
  contains?: Ingredient[];
  rows: string;
}

const cellsOf = (row: string) => row.split('|').map((cell) => cell.trim());
const wordsOf = (cell = '') => cell.split(/\s+/);

function readNutrients(values: number[]): Food['per100'] {
  const at = (index: number) => values[index] ?? NaN;
  return per100Of({
    kcal: at(0),
    protein: at(1),
    fat: at(2),
    carbs: at(3),
    fiber_g: at(4),
    sugar_g: at(5),
    calcium_mg: at(6),
    iron_mg: at(7),
    omega3_g: at(8),
    sodium_mg: at(9),
  });
}

function readHelping(cell?: string) {
  const [grams, ...marks] = wordsOf(cell);
  const piece = marks.find((mark) => mark.startsWith('piece='));
  const amounts = {
    portionGrams: Number(grams),
    pieceGrams: piece ? Number(piece.split('=')[1]) : undefined,
  };
  return { amounts, marks };
}

function readBought(row: string, { kind, contains = [] }: FoodTable) {
  const [id = '', name = '', macros, micronutrients, helping] = cellsOf(row);
  const values = [...wordsOf(macros), ...wordsOf(micronutrients)].map(Number);
  const { amounts, marks } = readHelping(helping);
  const state = (['raw', 'dry'] as const).find((word) => marks.includes(word));
  const food: Food = {
    id,
    name,
    kind,
    category: KIND_CATEGORIES[kind],
    per100: readNutrients(values),
    contains: [...contains, ...INGREDIENTS.filter((word) => marks.includes(word))],
    ...amounts,
    method: state,
    state,
    purchaseId: id,
    rawPerReady: 1,
  };
  return { food, values };
}

function readCooked(row: string, bought: ReturnType<typeof readBought>): Food {
  const [id = '', name = '', cooking, helping] = cellsOf(row);
  const [method, readyPerRaw] = wordsOf(cooking);
  const rawPerReady = 1 / Number(readyPerRaw);
  const decimals = [0, 1, 1, 1, 1, 1, 0, 1, 2, 0];
  return {
    ...bought.food,
    id,
    name,
    per100: readNutrients(bought.values.map((value, at) => roundTo(value * rawPerReady, decimals[at] ?? 1))),
    ...readHelping(helping).amounts,
    method: COOKING_METHODS.find((word) => word === method),
    state: 'cooked',
    rawPerReady: roundTo(rawPerReady, 3),
  };
}

export function readFoodTable(table: FoodTable): Food[] {
  return table.rows
    .trim()
    .split(/\n(?!\s*>)/)
    .flatMap((entry) => {
      const [boughtRow = '', ...cookedRows] = entry.split('>');
      const bought = readBought(boughtRow, table);
      return [bought.food, ...cookedRows.map((row) => readCooked(row, bought))];
    });
}
