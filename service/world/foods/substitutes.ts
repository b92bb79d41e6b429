import { clamp } from '@/lib/numbers';
import { dietAllows, type Diet } from './diet';
import { needsCooking, weighable, type Food, type FoodKind, type Macros } from './food';
import { allFoods, variantsOf } from './foods';

/** What a swap keeps, and which other kinds serve as well. Kinds not listed keep their energy and their kind. */
const SWAPS: Partial<Record<FoodKind, { keeps?: keyof Macros | 'grams'; also?: FoodKind[] }>> = {
  meat: { keeps: 'protein', also: ['fish', 'soy'] },
  fish: { keeps: 'protein', also: ['meat', 'soy'] },
  deli: { also: ['cheese', 'egg', 'fish'] },
  egg: { also: ['curd', 'cheese', 'soy', 'legume'] },
  curd: { keeps: 'protein', also: ['egg', 'soy', 'legume'] },
  soy: { keeps: 'protein', also: ['legume', 'egg', 'curd'] },
  milk: { keeps: 'grams', also: ['drink'] },
  legume: { also: ['soy', 'side'] },
  side: { also: ['tuber', 'legume'] },
  tuber: { also: ['side'] },
  porridge: { also: ['side'] },
  bread: { also: ['side'] },
  vegetable: { keeps: 'grams' },
  sauce: { also: ['vegetable'] },
  seasoning: { keeps: 'grams' },
  berry: { also: ['fruit'] },
  dish: { also: ['curd', 'meat', 'egg'] },
  soup: { also: ['dish'] },
  drink: { keeps: 'grams' },
};

const MOST_OF_OWN_KIND = 8;
const MOST_SUBSTITUTES = 12;

/** How much of `to` takes the place of that much of `from`. */
export function substituteGrams(from: Food, grams: number, to: Food): number {
  const sameBoughtWeight = (grams * from.rawPerReady) / to.rawPerReady;
  if (from.purchaseId === to.purchaseId) return weighable(to, sameBoughtWeight);
  const keeps = SWAPS[from.kind]?.keeps ?? 'kcal';
  const wanted = keeps === 'grams' ? grams : (grams * from.per100[keeps]) / Math.max(to.per100[keeps], 0.1);
  const helpings = grams / from.portionGrams;
  return weighable(to, clamp(wanted, 0.3 * helpings * to.portionGrams, 2.5 * helpings * to.portionGrams));
}

/** The form of a bought food that goes on the plate where `planned` stood. */
export function formLike(planned: Food, food: Food): Food {
  if (food.state === 'cooked' || needsCooking(planned)) return food;
  if (planned.state !== 'cooked' && !needsCooking(food)) return food;
  const cooked = variantsOf(food).filter((form) => form.state === 'cooked');
  return cooked.find((form) => form.method === planned.method) ?? cooked[0] ?? food;
}

/** How differently two foods make up their energy. */
function distance({ per100: a }: Food, { per100: b }: Food): number {
  const gap = (key: keyof Macros) => Math.abs(a[key] / a.kcal - b[key] / b.kcal);
  return 4 * gap('protein') + 9 * gap('fat') + 4 * gap('carbs');
}

/** Foods as they are bought: the most alike of the same kind, then of the kinds that serve as well. */
export function substitutesFor(food: Food, diet: Diet): Food[] {
  const nearest = (kinds: FoodKind[]) =>
    allFoods()
      .filter((other) => other.id === other.purchaseId && other.id !== food.purchaseId)
      .filter((other) => kinds.includes(other.kind) && dietAllows(diet, other))
      .sort((a, b) => distance(food, a) - distance(food, b));
  const related = nearest(SWAPS[food.kind]?.also ?? []);
  const own = nearest([food.kind]).slice(0, Math.max(MOST_OF_OWN_KIND, MOST_SUBSTITUTES - related.length));
  return [...own, ...related].slice(0, MOST_SUBSTITUTES);
}
