/** What a food of the plan is, as far as it decides what its row offers. */
import { itemGrams } from '@/lib/autoPlan/mealItems';
import { planDayIndex } from '@/lib/plan/planDay';
import { firstText, isRecord, type JsonRecord, readPath, readRecord, readText } from '@/lib/read';
import type { FoodReplacementTarget, MealPlace } from '../planTab';

/** The programmes that sell sports nutrition, by what its ids and names contain. */
const SUPPORT_PROGRAMMES: [programId: string, inId: RegExp, inName: RegExp][] = [
  ['creatine_module', /creatine/, /креатин/],
  ['carb_module', /am[iy]lo/, /амилопектин|amilo/],
  ['mass_module', /gainer/, /гейнер|gainer/],
  ['protein_module', /whey|casein|^multi_protein$/, /казеин|сывороточ|многокомпонентный белок/],
];

const IRREPLACEABLE_ID = /creatine|casein|whey|amilo/;
const IRREPLACEABLE_NAME = /креатин|казеин|сывороточ|амилопектин|amilo/;

export const foodIdOf = (item: unknown) => {
  const { food_id, id, item_id } = readRecord(item);
  return firstText(food_id, id, item_id);
};

const idAndName = (item: unknown) => ({
  id: foodIdOf(item).toLowerCase(),
  name: firstText(readRecord(item).name, readRecord(item).title).toLowerCase().replaceAll('ё', 'е'),
});

/** Empty for ordinary food. */
export function supplyProgramIdForSupportFood(item: unknown): string {
  const { id, name } = idAndName(item);
  return SUPPORT_PROGRAMMES.find(([, inId, inName]) => inId.test(id) || inName.test(name))?.[0] ?? '';
}

/** Where the cooperative sells this very food. */
export function getFoodSupplyLink(item: unknown): { programId: string; itemId?: string } | null {
  const { program_id, item_id } = readRecord(readRecord(item).supply_link);
  const programId = firstText(program_id);
  const itemId = firstText(item_id);
  if (programId) return { programId, ...(itemId && { itemId }) };
  const supportId = supplyProgramIdForSupportFood(item);
  return supportId ? { programId: supportId } : null;
}

const isSupplement = (value: unknown) => readText(value).toLowerCase() === 'supplement';

/** Supplements and sports nutrition, whose portions are part of a programme. */
export function isSupportModuleDayFoodItem(item: unknown): boolean {
  const { role, kind } = readRecord(item);
  return (
    isSupplement(role) ||
    isSupplement(kind) ||
    getFoodSupplyLink(item) !== null ||
    idAndName(item).name.includes('amylo')
  );
}

export function canReplaceDayFoodItem(item: unknown): boolean {
  const { id, name } = idAndName(item);
  return (
    id !== '' &&
    !isSupplement(readRecord(item).role) &&
    !IRREPLACEABLE_ID.test(id) &&
    !IRREPLACEABLE_NAME.test(name)
  );
}

export function canEditDayFoodItemGrams(item: unknown): boolean {
  return itemGrams(item) > 0 && !isSupportModuleDayFoodItem(item);
}

/** Whether the replacement is open for this row. Those for a whole week have a sheet of their own. */
export function isSameDayFoodReplacementTarget({
  target,
  day,
  mealIndex,
  itemIndex,
  oldFoodId,
}: Pick<MealPlace, 'day' | 'mealIndex'> & {
  target: FoodReplacementTarget | null;
  itemIndex: number;
  oldFoodId: string;
}): boolean {
  if (!target || target.mode) return false;
  return (
    planDayIndex(target.day) === planDayIndex(day) &&
    target.mealIndex === mealIndex &&
    target.itemIndex === itemIndex &&
    firstText(target.oldVisibleFoodId, foodIdOf(target.item), target.oldFoodId) === oldFoodId.trim()
  );
}

/** How to weigh it, where the plan says so. */
export function foodWeighingNoteText(item: unknown): string {
  const note = readRecord(item).weighing_note ?? readPath(item, 'raw.weighing_note');
  return isRecord(note) ? firstText(note.text, note.title) : readText(note);
}

/** By which a meal's own screen finds the food that was pressed. */
export function mealItemDetailKey(item: JsonRecord, index: number): string {
  return firstText(foodIdOf(item), item.name, `item_${index}`);
}
