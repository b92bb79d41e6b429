import { roundTo } from '@/lib/numbers';
import { refusal } from '../../frame/answer';
import { ANIMAL_FOODS } from './animalFoods';
import type { Food } from './food';
import { readFoodTable } from './foodTable';
import { stemOf, wordsOf } from './nameWords';
import { PLANT_FOODS } from './plantFoods';
import { PREPARED_FOODS } from './preparedFoods';

/** A food as it is bought, with every form of it: the bought one first. */
interface FoodGroup {
  id: string;
  title: string;
  variants: Food[];
}

let catalogue: ReturnType<typeof readCatalogue> | undefined;

function readCatalogue() {
  const foods = [...ANIMAL_FOODS, ...PLANT_FOODS, ...PREPARED_FOODS].flatMap(readFoodTable);
  const groups = new Map<string, FoodGroup>();
  for (const food of foods) {
    const group = groups.get(food.purchaseId) ?? { id: food.id, title: food.name, variants: [] };
    group.variants.push(food);
    groups.set(group.id, group);
  }
  return { foods, groups, byId: new Map(foods.map((food) => [food.id, food])) };
}

const theCatalogue = () => (catalogue ??= readCatalogue());

export function allFoods(): readonly Food[] {
  return theCatalogue().foods;
}

/** Makes a dish cooked from a recipe fit for a plan; no search finds it. All worlds share it, so its id must follow from its content. */
export function addCookedDish(dish: Food): Food {
  theCatalogue().byId.set(dish.id, dish);
  return dish;
}

export function findFood(id: string): Food | undefined {
  return theCatalogue().byId.get(id);
}

/** For ids that the service itself has written down; an unknown one is a bug. */
export function foodById(id: string): Food {
  const food = findFood(id);
  if (!food) throw new Error(`No food "${id}" in the catalogue`);
  return food;
}

/** For ids that a request names; an unknown one is refused. */
export function knownFood(id: string): Food {
  const food = findFood(id);
  if (!food) throw refusal(404, 'food_not_found', 'Такого продукта нет в каталоге.');
  return food;
}

export function variantsOf(food: Food): Food[] {
  return theCatalogue().groups.get(food.purchaseId)?.variants ?? [food];
}

/** What to buy for that much of a food. */
export function purchaseOf(food: Food, grams: number): { food: Food; grams: number } {
  return { food: foodById(food.purchaseId), grams: roundTo(grams * food.rawPerReady, 0) };
}

const COMMON_NAMES: Partial<Record<Food['kind'], string>> = {
  meat: 'мясо',
  fish: 'рыба',
  porridge: 'каша',
  side: 'гарнир',
  tuber: 'картошка',
  vegetable: 'овощи',
  fruit: 'фрукты',
  berry: 'ягоды',
  nuts: 'орехи',
  soup: 'суп',
};

const commonNamesOf = ({ kind, contains }: Food) =>
  [COMMON_NAMES[kind] ?? [], kind === 'meat' && contains.includes('pork') ? 'свинина' : []].flat();

/** Lower is better; undefined when the group is not what was asked for. */
function rankOf(group: FoodGroup, asked: string[]): number | undefined {
  const title = wordsOf(group.title);
  const names = group.variants.flatMap((food) => wordsOf(food.name));
  const common = group.variants.flatMap(commonNamesOf);
  const begin = (words: string[], starts: string[]) =>
    starts.every((start) => words.some((word) => word.startsWith(start)));
  const rank = [
    asked.every((word, at) => title[at] === word),
    begin(title.slice(0, asked.length), asked),
    begin(names, asked),
    begin(common, asked),
    begin([...names, ...common], asked.map(stemOf)),
  ].indexOf(true);
  return rank < 0 ? undefined : rank;
}

/** Best matches first. An empty query finds nothing. */
export function searchFoodGroups(query: string): FoodGroup[] {
  const asked = wordsOf(query);
  if (asked.length === 0) return [];
  return [...theCatalogue().groups.values()]
    .flatMap((group) => {
      const rank = rankOf(group, asked);
      return rank === undefined ? [] : [{ group, rank }];
    })
    .sort((a, b) => a.rank - b.rank)
    .map(({ group }) => group);
}
