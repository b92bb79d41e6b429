import { formatNumber } from '@/lib/numbers';
import { type JsonRecord, readLenientNumber, readList, readRecord, readText } from '@/lib/read';
import type { InventoryAmount } from '@/lib/shopping/foodInventory';

export type StockUnit = InventoryAmount['unit'];

/** The product that the stock sheet works on. */
export type InventoryProductChoice = {
  foodId: string;
  name: string;
  units: StockUnit[];
  defaultUnit: StockUnit;
  /** 0 for what is not counted in pieces. */
  pieceGrams: number;
};

export const readGrams = (value: unknown) => Math.max(0, readLenientNumber(value) ?? 0);

const readUnit = (unit: unknown): StockUnit => (unit === 'kg' || unit === 'pcs' ? unit : 'g');

/** From a row of the list or of the catalogue, which keep their unit contracts under different names. */
export function productChoice(food: JsonRecord, unitContract: unknown): InventoryProductChoice {
  const { input_units, default_input_unit, piece_grams } = readRecord(unitContract);
  const units = [...new Set(readList(input_units).map(readUnit))];
  return {
    foodId: readText(food.food_id),
    name: readText(food.name),
    units: units.length > 0 ? units : ['g', 'kg'],
    defaultUnit: readUnit(default_input_unit),
    pieceGrams: readGrams(piece_grams),
  };
}

export function amountInUnit(product: InventoryProductChoice, grams: number, unit = product.defaultUnit) {
  const gramsPerUnit = { g: 1, kg: 1000, pcs: product.pieceGrams || 1 }[unit];
  return formatNumber(grams / gramsPerUnit);
}
