/*
 * Holds the catalogue of supply programmes with their items, flavours and packages, and works out
 * how much of a programme's quota a package uses. A programme's `quotaPerKg` does two jobs: its
 * numbers are the allowance for a kilogram of body weight, and its keys choose the metrics that
 * `quotaIn` counts. `METRICS` ties these keys to the food's figures for 100 g. Callers look up the
 * programme first and then the item inside it, and both lookups throw a refusal when nothing
 * matches.
 */
import { refusal } from '../../frame/answer';
import type { Ingredient, Macros } from '../foods/food';
import { supplyFood, type SupplyFoodName } from '../supplyFoods';

export const PERIOD_DAYS = 30;

/** The kinds of quota: how answers name them, and how much of each 100 g of a product hold. */
export const METRICS = {
  protein_eq_g: { code: 'protein_eq', title: 'Белок', in100: ({ protein }: Macros) => protein },
  carb_eq_g: { code: 'carb_eq', title: 'Углеводы', in100: ({ carbs }: Macros) => carbs },
  creatine_eq_g: { code: 'creatine_eq', title: 'Креатин', in100: () => 100 },
  kcal_eq: { code: 'kcal_eq', title: 'Энергия', in100: ({ kcal }: Macros) => kcal },
} as const;

/**
 * Taken from the keys of `METRICS`, so a new quota kind is added there and the type follows.
 */
export type Metric = keyof typeof METRICS;
/**
 * A missing metric is one that is not counted. Zero is different: `metricsIn` leaves out only what
 * is undefined.
 */
export type QuotaMetrics = Partial<Record<Metric, number>>;

/** In the order of an answer's rows. */
export const metricsIn = (amounts: QuotaMetrics) =>
  (Object.keys(METRICS) as Metric[]).filter((metric) => amounts[metric] !== undefined);

/**
 * `packages` is a full record over these, so an item has to offer all four sizes.
 */
export type TierId = 's' | 'm' | 'l' | 'xl';

export interface Item {
  id: string;
  /** One product without and with flavour makes one card: their titles differ by that ending alone. */
  title: string;
  subtitle: string;
  /**
   * Names the food whose figures for 100 g `quotaIn` uses; a wrong one compiles but miscounts the
   * quota.
   */
  food: SupplyFoodName;
  contains: Ingredient[];
  composition: string;
  description: string;
  /** Titles by id. */
  flavors: Record<string, string>;
  /**
   * Grams come first, then the price in whole roubles for the package, not for a kilogram: `m:
   * [1000, 3000]` is a kilogram for 3000 roubles. Both are plain numbers, so the compiler will not
   * notice if they are swapped.
   */
  packages: Record<TierId, [grams: number, rub: number]>;
}

export interface Programme {
  id: string;
  title: string;
  subtitle: string;
  category: string;
  /** The most that a period allows for each kilogram of body weight; it also says what the programme counts. */
  quotaPerKg: QuotaMetrics;
  /**
   * `findItem` searches only this list and takes the first match, so ids must differ within a
   * programme.
   */
  items: Item[];
}

/**
 * `satisfies` checks the fields against `Item` yet remembers which ones are present. Annotated as
 * `Partial<Item>` they would count as possibly undefined, and the items that spread this would not
 * compile. Both whey items share the same `packages` object and `contains` array, so a change made
 * to one at run time would show in the other.
 */
const WHEY = {
  food: 'whey_protein',
  contains: ['dairy', 'soy'],
  packages: { s: [500, 1600], m: [1000, 3000], l: [1800, 5000], xl: [3000, 8000] },
} satisfies Partial<Item>;

/**
 * The description is shared here too, while the whey items write their own. Items spread this
 * first, so a field they set themselves would win.
 */
const AMYLOPECTIN = {
  food: 'amylopectin',
  contains: [],
  description: 'Быстро даёт энергию, не тяжелит желудок. Пейте во время тренировки или сразу после неё.',
  packages: { s: [500, 600], m: [1000, 1100], l: [2000, 2000], xl: [3000, 2800] },
} satisfies Partial<Item>;

/**
 * One object for both gainers, so a new price here applies to the two of them. A kilogram gets
 * cheaper with size: 1100 roubles in S, 940 in XL.
 */
const GAINER_PACKAGES: Item['packages'] = {
  s: [1000, 1100],
  m: [2000, 2100],
  l: [3000, 3000],
  xl: [5000, 4700],
};

/**
 * The quotas are per kilogram: 36 g of protein makes 2520 g for a member of 70 kg. The mass
 * programme counts three metrics, so one package of it uses up three quotas at once. Some
 * descriptions repeat figures from the data and must change with them: the bars weigh 60 g, so 720
 * g is the 12 bars promised for S. Flavour ids also name the picture files, and `pictureOf` gives
 * undefined for a flavour that has none.
 */
export const PROGRAMMES: Programme[] = [
  {
    id: 'protein_module',
    title: 'Белковый модуль',
    subtitle: 'Протеин, который добирает норму белка',
    category: 'protein',
    quotaPerKg: { protein_eq_g: 36 },
    items: [
      {
        ...WHEY,
        id: 'whey_plain_protein',
        title: 'Сывороточный протеин без вкуса',
        subtitle: 'Для каш, выпечки и смузи',
        composition: 'Концентрат сывороточного белка, соевый лецитин.',
        description: 'Без сахара и подсластителей. Одна порция, 30 г, даёт 23 г белка.',
        flavors: { whey_plain: 'Без вкуса' },
      },
      {
        ...WHEY,
        id: 'whey_flavored_protein',
        title: 'Сывороточный протеин со вкусом',
        subtitle: 'Коктейль на воде или молоке',
        composition: 'Концентрат сывороточного белка, ароматизатор, соевый лецитин, сукралоза.',
        description: 'Размешайте 30 г в стакане воды или молока: это 23 г белка.',
        flavors: { whey_chocolate: 'Шоколад', whey_vanilla: 'Ваниль', whey_strawberry: 'Клубника' },
      },
      {
        id: 'casein_protein',
        title: 'Казеин',
        subtitle: 'Медленный белок на вечер',
        food: 'casein',
        contains: ['dairy'],
        composition: 'Мицеллярный казеин. Вкусы: ароматизатор, сукралоза.',
        description: 'Усваивается несколько часов, поэтому подходит для последнего приёма пищи.',
        flavors: {
          casein_plain: 'Без вкуса',
          casein_chocolate: 'Шоколад',
          casein_vanilla: 'Ваниль',
          casein_cookies: 'Печенье',
        },
        packages: { s: [500, 1700], m: [1000, 3200], l: [1800, 5400], xl: [3000, 8700] },
      },
      {
        id: 'pea_protein',
        title: 'Гороховый протеин',
        subtitle: 'Растительный белок без молока и сои',
        food: 'pea_protein',
        contains: [],
        composition: 'Изолят горохового белка. Вкус «Шоколад»: какао-порошок, стевия.',
        description: 'Подходит тем, кто не ест молочное. Одна порция, 30 г, даёт 22 г белка.',
        flavors: { pea_plain: 'Без вкуса', pea_chocolate: 'Шоколад' },
        packages: { s: [500, 900], m: [1000, 1700], l: [1800, 2900], xl: [3000, 4600] },
      },
      {
        id: 'protein_bar',
        title: 'Протеиновый батончик',
        subtitle: 'Перекус на 20 г белка',
        food: 'protein_bar',
        contains: ['dairy', 'nuts', 'soy'],
        composition: 'Молочный белок, арахисовая паста, пищевые волокна, какао, соевый лецитин.',
        description: 'По 60 г. В уровне S 12 батончиков, дальше 24, 36 и 48.',
        flavors: { bar_chocolate: 'Шоколад' },
        packages: { s: [720, 1400], m: [1440, 2700], l: [2160, 3900], xl: [2880, 5000] },
      },
    ],
  },
  {
    id: 'carb_module',
    title: 'Углеводный модуль',
    subtitle: 'Энергия для долгих тренировок',
    category: 'carb',
    quotaPerKg: { carb_eq_g: 45 },
    items: [
      {
        ...AMYLOPECTIN,
        id: 'amilo_plain_carb',
        title: 'Амилопектин без вкуса',
        subtitle: 'Растворяется в любом напитке',
        composition: 'Амилопектин кукурузный.',
        flavors: { amilo_plain: 'Без вкуса' },
      },
      {
        ...AMYLOPECTIN,
        id: 'amilo_flavored_carb',
        title: 'Амилопектин со вкусом',
        subtitle: 'Готовый напиток для тренировки',
        composition: 'Амилопектин кукурузный, лимонная кислота, ароматизатор, стевия.',
        flavors: { amilo_orange: 'Апельсин', amilo_cherry: 'Вишня' },
      },
    ],
  },
  {
    id: 'mass_module',
    title: 'Модуль набора массы',
    subtitle: 'Калории, которых не хватает в рационе',
    category: 'mass',
    quotaPerKg: { protein_eq_g: 18, carb_eq_g: 60, kcal_eq: 360 },
    items: [
      {
        id: 'mass_gainer_standard',
        title: 'Гейнер',
        subtitle: 'Углеводы и сывороточный белок',
        food: 'gainer',
        contains: ['dairy'],
        composition: 'Мальтодекстрин, концентрат сывороточного белка, какао или ароматизатор.',
        description: 'Порция, 100 г, добавляет к рациону 380 ккал и 22 г белка.',
        flavors: {
          gainer_plain: 'Без вкуса',
          gainer_chocolate: 'Шоколад',
          gainer_vanilla: 'Ваниль',
          gainer_banana: 'Банан',
        },
        packages: GAINER_PACKAGES,
      },
      {
        id: 'mass_gainer_plant',
        title: 'Растительный гейнер',
        subtitle: 'Углеводы и гороховый белок, без молока',
        food: 'plant_gainer',
        contains: [],
        composition: 'Мальтодекстрин, изолят горохового белка, какао-порошок.',
        description: 'Порция, 100 г, добавляет к рациону 380 ккал и 20 г белка.',
        flavors: { plant_gainer_chocolate: 'Шоколад' },
        packages: GAINER_PACKAGES,
      },
    ],
  },
  {
    id: 'creatine_module',
    title: 'Креатиновый модуль',
    subtitle: 'Поддержка силовых тренировок',
    category: 'creatine',
    quotaPerKg: { creatine_eq_g: 3 },
    items: [
      {
        id: 'creatine_monohydrate',
        title: 'Креатин моногидрат',
        subtitle: 'Порошок без вкуса и добавок',
        food: 'creatine',
        contains: [],
        composition: 'Креатина моногидрат.',
        description: 'По 3–5 г в день с водой, в любое время.',
        flavors: { creatine_plain: 'Без вкуса' },
        packages: { s: [60, 450], m: [90, 650], l: [120, 850], xl: [180, 1200] },
      },
    ],
  },
];

export function findProgramme(id: string): Programme {
  const programme = PROGRAMMES.find((each) => each.id === id);
  if (!programme) throw refusal(404, 'supply_program_not_found', 'Такой программы нет.');
  return programme;
}

/**
 * An item of another programme is refused as well: `casein_protein` is not found in `carb_module`.
 */
export function findItem(programme: Programme, id: string): Item {
  const item = programme.items.find((each) => each.id === id);
  if (!item) throw refusal(404, 'supply_item_not_found', 'Такого варианта нет.');
  return item;
}

/** What a package counts towards the programme's quota. */
export function quotaIn({ quotaPerKg }: Programme, item: Item, packageGrams: number): QuotaMetrics {
  const { per100 } = supplyFood(item.food);
  // Rounds each metric to a whole number by itself. With 22 g of protein in 100 g, a package of
  // 2000 g counts as 440. Creatine is taken as 100 in 100 g, so a package of 60 g counts as 60.
  // What the food holds beyond the programme's own metrics is left out: the protein programme
  // ignores calories.
  const amounts = metricsIn(quotaPerKg).map((metric) => [
    metric,
    Math.round((METRICS[metric].in100(per100) * packageGrams) / 100),
  ]);
  return Object.fromEntries(amounts);
}
