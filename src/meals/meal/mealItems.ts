/** A meal's items come from the day's log, from the editor's draft or from the address, under the log's field names. */
import { addressJson } from '@/lib/addressValues';
import { NUTRITION_LOG_SCOPE_PLAN_DAY, type NutritionDayLog } from '@/lib/nutrition/dayLog';
import { isConfirmedNutritionItem, isPlanDayItem, nutritionMacrosForItem } from '@/lib/nutrition/loggedItems';
import { macrosBy } from '@/lib/nutrition/macros';
import { mealSlotsEquivalent } from '@/lib/nutrition/mealSchedule';
import { type Macros, shouldIgnoreNutritionlessServerProjection } from '@/lib/nutrition/per100';
import type { PlanMealDraft } from '@/lib/planMeals/drafts/planMealDraft';
import { firstText, type JsonRecord, readRecord, readRecords, readText } from '@/lib/read';
import { gramsOf, n } from './amounts';

export interface Product {
  /** Names the food, and so its insight. */
  key: string;
  /** Names the row: a food may stand in a meal twice. */
  rowKey: string;
  name: string;
  grams: number;
  macros: Macros;
  weighingNote: string;
  item: JsonRecord;
}

const nameOf = (item: JsonRecord) => firstText(item.name, item.title, item.food_id, 'Продукт');
const namesOf = (item: JsonRecord) => [item.food_id, item.id, item.item_id, item.name].map(readText);

function parseItems(entries: unknown): JsonRecord[] {
  return readRecords(entries)
    .map((entry, position) => ({
      ...entry,
      id: firstText(entry.id, entry.item_id, `snapshot_${position}`),
      name: nameOf(entry),
      grams: n(entry.grams),
    }))
    .filter(({ grams }) => grams > 0);
}

export const parseSnapshot = (text: unknown) => parseItems(addressJson(text));

function parseDraftOverlayItems(items: unknown): JsonRecord[] {
  return parseItems(
    readRecords(items)
      .filter(({ state }) => readText(state) !== 'removed')
      .map((entry) => ({
        ...entry,
        group_total_grams: entry.group_total_grams ?? entry.groupTotalGrams,
        group_members_count: entry.group_members_count ?? entry.groupMembersCount,
        macros: entry.macros ?? macrosBy((name) => n(entry[name])),
      })),
  );
}

/** With what was logged under the meal's name in another schedule: "breakfast" is "first_main_meal" too. */
export function loggedItemsOf(log: NutritionDayLog | null, listScope: string, slot: string): JsonRecord[] {
  return readRecords(log?.items).filter(
    (item) =>
      isPlanDayItem(item) === (listScope === NUTRITION_LOG_SCOPE_PLAN_DAY) &&
      mealSlotsEquivalent(firstText(item.meal_slot, 'extra'), slot),
  );
}

/** What was eaten, alone. Before that, the editor's view of the meal and what was added to it by hand. */
export function shownItems(logged: JsonRecord[], draft: PlanMealDraft | null, snapshot: JsonRecord[]) {
  const confirmed = logged.filter(isConfirmedNutritionItem);
  if (confirmed.length > 0) return confirmed;

  const drafted = parseDraftOverlayItems(draft?.items);
  // A draft that the member has emptied still counts: the snapshot would bring the removed foods back.
  const hasDraft = draft && !shouldIgnoreNutritionlessServerProjection(draft.dirty, snapshot, drafted);
  if (!hasDraft && snapshot.length === 0) return logged;
  return [
    ...(hasDraft ? drafted : snapshot),
    ...logged.filter(({ source }) => source !== 'plan_day_snapshot'),
  ];
}

const itemInsightKey = (item: JsonRecord, position: number) =>
  firstText(...namesOf(item), `item_${position}`);

export function productsOf(items: JsonRecord[]): Product[] {
  const keys = items.map(itemInsightKey);
  return items.map((item, position) => {
    const key = itemInsightKey(item, position);
    const note = readRecord(item.weighing_note);
    return {
      key,
      rowKey: `${key}#${keys.slice(0, position).filter((earlier) => earlier === key).length}`,
      name: nameOf(item),
      grams: gramsOf(item, 'total_grams'),
      macros: nutritionMacrosForItem(item),
      weighingNote: firstText(item.weighing_note, note.text, note.title),
      item,
    };
  });
}

/** The product that was tapped on the screen before. Its position tells two helpings of one food apart. */
export function tappedProduct(products: Product[], foodKey: string, position: number | null) {
  const atPosition = position === null ? undefined : products[position];
  const named = products.filter(({ key, item }) => foodKey && [key, ...namesOf(item)].includes(foodKey));
  return named.find((product) => product === atPosition) ?? named[0] ?? atPosition;
}
