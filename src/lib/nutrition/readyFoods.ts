/** A meal is logged as it is eaten, so its searches offer each food once, and only ready to eat. */
import { firstText, type JsonRecord, readRecords, readText } from '../read';
import type { NutritionFood } from './libraryFood';

const RAW_OR_DRY_NAME = / (сыр|сух)(ой|ая|ое)| сырые| сухие/;
const MEAT_CUT = /лопатка|окорок|шея|вырезка|корейка|грудинка|ребра|карбонад|бедро|голень|филе|грудка/;
const COOKING_WORD = /(^|[^a-zа-я0-9])(варен|запеченн|тушен|готов)(ый|ая|ое|ые)?(?![a-zа-я0-9])/g;

/** The ways to prepare one food, under its `group_id` and `title`. */
export type FoodGroup = JsonRecord & { variants: NutritionFood[] };

const withSingleBlanks = (text: string) => text.replace(/\s+/g, ' ').trim();

export function normalizedFoodName(name: unknown): string {
  const text = readText(name).toLowerCase().replaceAll('ё', 'е');
  return withSingleBlanks(text.replace(/[.,;:()]/g, ' '));
}

export const foodMethod = ({ method, state }: NutritionFood) => firstText(method, state).toLowerCase();

export function isRawOrDryFood(food: NutritionFood): boolean {
  return ['raw', 'dry'].includes(foodMethod(food)) || RAW_OR_DRY_NAME.test(normalizedFoodName(food.name));
}

const hasConcreteMeatCut = (name: string) => MEAT_CUT.test(name);

/** Pork without a cut is left over from an older catalogue, and its values fit no real piece. */
export function isLegacyGenericMeatName(food: NutritionFood): boolean {
  const name = normalizedFoodName(food.name);
  return name.includes('свинин') && !hasConcreteMeatCut(name) && /постн|нежир|^свинина$/.test(name);
}

export function foodDedupeKey(food: NutritionFood): string {
  const name = withSingleBlanks(normalizedFoodName(food.name).replace(COOKING_WORD, '$1'));
  return `${name}:${foodMethod(food) || 'ready'}`;
}

/** Of two that are the same food, the first stays. */
export function filterReadyFoods(foods: unknown): NutritionFood[] {
  const byKey = new Map<string, NutritionFood>();
  for (const food of readRecords(foods)) {
    const key = foodDedupeKey(food);
    if (!byKey.has(key) && !isRawOrDryFood(food) && !isLegacyGenericMeatName(food)) byKey.set(key, food);
  }
  return [...byKey.values()];
}

export function filterReadyGroups(groups: readonly JsonRecord[]): FoodGroup[] {
  return groups
    .map((group) => ({ ...group, variants: filterReadyFoods(group.variants) }))
    .filter(({ variants }) => variants.length > 0);
}
