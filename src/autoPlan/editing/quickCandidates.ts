/** Rough replacements worked out on the phone, for when the service has none or cannot be reached. */
import { macrosBy } from '@/lib/nutrition/macros';
import type { Macros } from '@/lib/nutrition/per100';
import type { AutoPlanDraftItem } from '../draft/draftItem';

interface QuickFood {
  name: string;
  /** The item's grams (`unweighed` when it has none) times the factor, and no fewer than the least. */
  grams: [unweighed: number, factor?: number, least?: number];
  /** Added to the item's macros. */
  shift: Partial<Macros>;
  /**
   * The least kcal shown after the shift: for an item of 80 kcal, turkey would come to 68 and is
   * raised to 90.
   */
  leastKcal?: number;
  method?: 'boiled' | 'baked';
}

/**
 * Added to any finite amount it stays below zero, and the floor of 0 then makes it 0. Oil thus has
 * no protein or carbohydrates, whatever the item had.
 */
const NONE = -Infinity;

/**
 * The order here is the order on offer. The names are also what `FOODS_WITH` is tested against,
 * capital letters included, so a new or renamed food has to be checked against those patterns.
 */
const PROTEIN_FOODS: QuickFood[] = [
  {
    name: 'Индейка варёная',
    grams: [100],
    shift: { kcal: -12, protein: 4, fat: -2 },
    leastKcal: 90,
    method: 'boiled',
  },
  {
    name: 'Куриная грудка запечённая',
    grams: [100],
    shift: { kcal: -6, protein: 3, fat: -1 },
    leastKcal: 90,
    method: 'baked',
  },
  {
    name: 'Творог 5%',
    grams: [120, 1.05],
    shift: { kcal: -4, protein: 2, fat: 1, carbs: -2 },
    leastKcal: 100,
  },
  { name: 'Рыба запечённая', grams: [110], shift: { kcal: 6, protein: 3, fat: 1, carbs: -3 } },
  { name: 'Яйцо варёное', grams: [100, 0.75, 70], shift: { kcal: 10, fat: 4, carbs: -4 }, method: 'boiled' },
  {
    name: 'Креветки варёные',
    grams: [120],
    shift: { kcal: -18, protein: 5, fat: -3, carbs: -4 },
    leastKcal: 80,
    method: 'boiled',
  },
];

const CARBOHYDRATE_FOODS: QuickFood[] = [
  { name: 'Гречка варёная', grams: [120, 1.15], shift: { protein: 2, carbs: -8 } },
  { name: 'Рис варёный', grams: [120, 1.2], shift: { kcal: 8, carbs: 2 } },
  { name: 'Картофель печёный', grams: [140, 1.1], shift: { kcal: -5, fat: -1, carbs: -2 }, leastKcal: 70 },
  { name: 'Булгур варёный', grams: [120, 1.15], shift: { kcal: 4, protein: 1, carbs: -4 } },
  { name: 'Овсянка варёная', grams: [130, 1.2], shift: { kcal: 6, protein: 2, fat: 1, carbs: -2 } },
  { name: 'Макароны из твёрдых сортов', grams: [120, 1.05], shift: { kcal: 12, protein: 2, carbs: 1 } },
];

/**
 * The factors shrink the portion because these foods are dense: for an item of 100 g, oil comes to
 * 25 g. For one of 20 g it would be 5 g, which the least amount raises to 8.
 */
const FAT_FOODS: QuickFood[] = [
  { name: 'Авокадо', grams: [80], shift: { kcal: 20, fat: 4 } },
  { name: 'Оливковое масло', grams: [40, 0.25, 8], shift: { kcal: 10, protein: NONE, fat: 5, carbs: NONE } },
  { name: 'Орехи', grams: [50, 0.45, 18], shift: { kcal: 14, protein: 2, fat: 5, carbs: 2 } },
  { name: 'Сыр', grams: [60, 0.5, 25], shift: { kcal: 8, protein: 4, fat: 4, carbs: -3 } },
  { name: 'Хумус', grams: [80], shift: { kcal: 6, protein: 2, fat: 2, carbs: 4 } },
  { name: 'Семена', grams: [40, 0.4, 15], shift: { kcal: 12, protein: 2, fat: 4, carbs: 1 } },
];

/** What a member may avoid, in the words of `normalizedAvoidFoods`. */
const FOODS_WITH: Record<string, RegExp> = {
  vegetarian: /Индейка|Куриная|Рыба|Креветки/,
  fish: /Рыба/,
  seafood: /Креветки/,
  eggs: /Яйцо/,
  dairy: /Творог|Сыр/,
  gluten: /Булгур|Овсянка|Макароны/,
  nuts: /Орехи/,
};

function foodsLike({ protein, fat, carbs }: Macros): QuickFood[] {
  // Carbohydrates count for a third here. With 20 g of protein, 10 g of fat and 55 g of
  // carbohydrates, 55 / 3 is 18.3 and protein still wins; with 65 g it is 21.7 and does not. An
  // item with no macros at all also lands here.
  if (protein >= Math.max(fat, carbs / 3)) return PROTEIN_FOODS;
  // A tie between carbohydrates and fat goes to the carbohydrates. 5 g of protein, 20 g of fat and
  // 15 g of carbohydrates give the fat foods.
  return carbs >= protein && carbs >= fat ? CARBOHYDRATE_FOODS : FAT_FOODS;
}

/** They take no values per 100 g and no raw weights from the item: those would be logged in place of what is shown. */
export function replacementCandidatesForItem(
  item: AutoPlanDraftItem,
  avoided: readonly string[] = [],
): AutoPlanDraftItem[] {
  // An avoided word without a pattern excludes nothing. The filter may leave an empty list, and
  // then there are no candidates.
  const fitting = foodsLike(item).filter(({ name }) => !avoided.some((word) => FOODS_WITH[word]?.test(name)));
  // The position is counted after the filter, so the same food can have a different candidate id
  // for another member. The floor of 0 also holds for macros: 3 g of carbohydrates less 4 gives 0.
  return fitting.map(({ name, grams, shift, leastKcal = 0, method }, position) => {
    const [unweighed, factor, leastGrams = 0] = grams;
    // Zero grams count as unweighed too. Without a factor this amount is used as it is, neither
    // rounded nor raised.
    const baseGrams = item.grams || unweighed;
    return {
      id: `${item.id}_candidate_${position}`,
      food_id: null,
      variant_id: null,
      name,
      grams: factor ? Math.max(leastGrams, Math.round(baseGrams * factor)) : baseGrams,
      ...macrosBy((macro) => Math.max(macro === 'kcal' ? leastKcal : 0, item[macro] + (shift[macro] ?? 0))),
      state: 'replaced',
      beforeName: item.beforeName || item.name,
      food_method: method ?? item.food_method,
      food_state: method ? 'cooked' : item.food_state,
      kind: item.kind,
      role: item.role,
      source: item.source,
      note: item.note,
    };
  });
}
