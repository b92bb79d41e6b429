/*
 * Adds up what the meals of the given days hold, product by product, and turns each sum into a row
 * ready to show. Meal items are flattened into one run and gathered in a map, then rounded and
 * sorted by name under Russian rules. Rounding waits until the sums are complete, so small amounts
 * don't lose their tenths on the way.
 */
import { firstText, readRecords, readText } from '@/lib/read';

/** One product of the shown week, with its amounts of all meals added up. */
export interface WeeklyProductRow {
  id: string;
  name: string;
  amount: number;
  unit: string;
  amountText: string;
}

type Sum = Omit<WeeklyProductRow, 'amountText'> & { pieces: number; pieceUnit: string };

export function buildWeeklyProductList(dayRows: readonly unknown[] | null | undefined): WeeklyProductRow[] {
  const sums = new Map<string, Sum>();
  const meals = readRecords(dayRows).flatMap((day) => readRecords(day.meals));
  for (const item of meals.flatMap(({ items }) => readRecords(items))) {
    const id = firstText(item.id, item.name);
    const amount = positive(item.display_grams, item.grams);
    if (!id || !amount) continue;

    const unit = readText(item.display_unit) || 'г';
    // The unit is part of the key, since grams and millilitres can't be added: one product in two
    // units gives two rows.
    const key = `${id}__${unit}`;
    const sum = sums.get(key) ?? {
      id,
      name: firstText(item.name, item.id),
      amount: 0,
      unit,
      pieces: 0,
      pieceUnit: firstText(item.display_piece_unit, item.piece_unit, 'шт'),
    };
    const pieces = sum.pieces + positive(item.display_pieces, item.pieces);
    sums.set(key, { ...sum, amount: sum.amount + amount, pieces });
  }
  return [...sums.values()].map(rowOf).sort((one, other) => one.name.localeCompare(other.name, 'ru'));
}

export function roundWeekAmount(value: number): number {
  // Below 100 a tenth is kept: 12.34 gives 12.3, while 149.6 gives 150.
  if (!Number.isFinite(value)) return 0;
  return Math.abs(value) >= 100 ? Math.round(value) : toTenths(value);
}

const toTenths = (value: number) => Math.round(value * 10) / 10;

/** The first value that is given, as a number; 0 when that is no amount, such as the text "100,5". */
function positive(...values: unknown[]): number {
  // A later value stands in only for an empty one, not for one that is given but unusable.
  const number = Number(values.find((value) => readText(value) !== ''));
  return Number.isFinite(number) && number > 0 ? number : 0;
}

function rowOf({ pieces, pieceUnit, ...sum }: Sum): WeeklyProductRow {
  const amount = roundWeekAmount(sum.amount);
  const count = pieces >= 10 ? Math.round(pieces) : toTenths(pieces);
  const piecesText = pieces > 0 ? ` (≈ ${count} ${pieceUnit})` : '';
  return { ...sum, amount, amountText: `${amount} ${sum.unit}${piecesText}` };
}
