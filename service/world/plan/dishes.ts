/** One thing on the plate: any one of these foods. */
export type Choice = readonly string[];

/** The first choice makes the dish: without it there is none. The others are left out where a diet demands. */
export type Dish = readonly Choice[];

export interface Course {
  dishes: readonly Dish[];
  /** For diets that leave too few of the others. */
  reserve: readonly Dish[];
  /** Added in this order while a meal is too small for its share of the day. */
  extras: readonly Choice[];
}

/**
 * Order within these lists is no preference: a week sorts the allowed foods by a lot drawn from
 * its seed and keeps at most two of them.
 */
const POULTRY = ['chicken_breast_baked', 'chicken_grilled', 'turkey_baked', 'chicken_thigh_baked'];
const STEW = ['beef_stewed', 'turkey_thigh_stewed', 'chicken_thigh_stewed', 'rabbit_stewed'];
const ROAST = ['pork_fillet_baked', 'veal_baked', 'beef_fillet_fried'];
const MINCE = ['beef_mince_stewed', 'chicken_mince_stewed'];
const WHITE_FISH = ['cod_baked', 'pollock_baked', 'hake_baked', 'zander_baked'];
const OILY_FISH = ['pink_salmon_baked', 'trout_baked', 'salmon_baked', 'mackerel_baked'];
const SOY = ['tofu_baked', 'soy_mince_stewed', 'tempeh'];
const PULSES = ['lentils_boiled', 'chickpeas_boiled', 'beans_boiled', 'red_lentils_stewed', 'mung_boiled'];

const GROATS = ['buckwheat_boiled', 'bulgur_boiled', 'pearl_barley_boiled', 'brown_rice_boiled'];
/**
 * brown_rice_boiled is in GROATS as well. The picker remembers food ids, not lists, so serving it
 * from one list makes it less fresh in the other.
 */
const RICE = ['rice_boiled', 'brown_rice_boiled', 'couscous_boiled', 'quinoa_boiled'];
const PASTA = ['pasta_boiled', 'wholemeal_pasta'];
const POTATO = ['potato_baked', 'potato_boiled'];
const PORRIDGE = ['millet_dry', 'buckwheat_flakes', 'corn_grits_dry', 'rice_flakes_dry'];
const BREAD = ['rye_bread', 'borodinsky_bread', 'wholegrain_bread'];
const TOAST = ['wholegrain_bread', 'bran_bread'];

const FRESH = ['tomato', 'cucumber', 'bell_pepper', 'cherry_tomato'];
const SALAD = ['cucumber', 'tomato', 'napa_cabbage', 'cabbage', 'radish'];
const HEARTY_SALAD = ['sauerkraut', 'beet_boiled', 'cabbage', 'carrot'];
const GREEN = ['broccoli_boiled', 'green_beans_boiled', 'cauliflower_baked', 'sprouts_boiled'];
const STEWED = ['zucchini_stewed', 'cabbage_stewed', 'eggplant_baked', 'mushrooms_stewed', 'pumpkin_baked'];
const OIL = ['olive_oil', 'sunflower_oil'];

const CURD = ['cottage_cheese_5', 'cottage_cheese_2'];
const YOGURT = ['greek_yogurt'];
const KEFIR = ['kefir_1', 'ryazhenka', 'kefir_2_5'];
const MILK = ['milk_2_5'];
const CHEESE = ['cheese_russian', 'cheese_adyghe', 'cheese_light', 'suluguni'];
const EGGS = ['egg_boiled'];

const FRUIT = ['apple', 'pear', 'orange', 'kiwi', 'tangerine', 'banana'];
const BERRIES = ['blueberry', 'raspberry', 'strawberry', 'cherry', 'blackcurrant'];
const DRIED = ['dried_apricots', 'raisins', 'prunes', 'dates'];
const NUTS = ['walnut', 'almond', 'hazelnut', 'cashew'];
const SEEDS = ['pumpkin_seeds', 'sunflower_seeds'];

/** Takes the place of a food of the same kind when a diet allows nothing of a choice. */
export const STAND_INS = [
  'soy_milk',
  'rice_milk',
  'soy_yogurt',
  'gluten_free_bread',
  'buckwheat_crispbread',
  'rice_noodles_boiled',
  'rice_boiled',
  'pumpkin_seeds',
  'olive_oil',
];

/**
 * Lunch and dinner share these very arrays. The picker compares dishes by identity, so a plate
 * served at lunch counts as served today when dinner is picked; copies would lose that.
 */
const PLANT_PLATES: Dish[] = [
  [SOY, GROATS, STEWED, OIL],
  [SOY, PASTA, ['tomato_sauce'], GREEN, OIL],
  [SOY, POTATO, SALAD, OIL],
  [PULSES, ['tofu_baked'], STEWED, FRESH, OIL],
  [PULSES, ['brynza', 'cheese_adyghe', 'cheese_light'], FRESH, BREAD, OIL],
  [PULSES, EGGS, RICE, GREEN, OIL],
  [PULSES, ['quinoa_boiled'], GREEN, SEEDS, OIL],
];

/**
 * Of these nine dishes, five must fall to a diet before the reserve joins in. Losing oats_dry
 * alone costs two and leaves seven.
 */
const BREAKFAST: Course = {
  dishes: [
    [['oats_dry'], MILK, BERRIES, NUTS, EGGS],
    [['oats_dry'], YOGURT, ['banana', 'apple', 'pear'], NUTS],
    [PORRIDGE, MILK, ['butter'], DRIED, CURD],
    [['egg_fried', 'omelette'], TOAST, FRESH, CHEESE, FRUIT],
    [['omelette'], ['turkey_ham', 'chicken_pastrami'], BREAD, FRESH, FRUIT],
    [['syrniki', 'curd_bake'], YOGURT, BERRIES, ['honey']],
    [CURD, ['banana'], ['granola', 'muesli'], BERRIES],
    [['salmon_salted'], TOAST, EGGS, ['cucumber'], FRUIT],
    [['bliny'], CURD, BERRIES],
  ],
  reserve: [
    [PORRIDGE, MILK, YOGURT, BERRIES, NUTS],
    [['buckwheat_boiled'], EGGS, FRESH, ['avocado']],
    [['tofu_baked'], TOAST, FRESH, ['avocado'], FRUIT],
    [['hummus'], BREAD, ['edamame'], FRESH, FRUIT],
  ],
  extras: [FRUIT, KEFIR, NUTS, TOAST, CHEESE, DRIED],
};

/**
 * With two meals a day, only these dishes are used, joined to those of DINNER; the reserve and
 * extras then come from DINNER.
 */
const LUNCH: Course = {
  dishes: [
    [POULTRY, GROATS, SALAD, OIL],
    [POULTRY, RICE, STEWED, OIL],
    [STEW, ['buckwheat_boiled'], HEARTY_SALAD, OIL],
    [STEW, POTATO, SALAD, BREAD, OIL],
    [MINCE, PASTA, ['tomato_sauce'], ['parmesan'], FRESH],
    [ROAST, GROATS, HEARTY_SALAD, OIL],
    [['borscht', 'shchi'], ['sour_cream_15'], BREAD, ['chicken_boiled'], GROATS],
    [['chicken_soup', 'rassolnik', 'mushroom_soup'], BREAD, POULTRY, POTATO],
    [['chicken_cutlet', 'beef_cutlet'], GROATS, SALAD, OIL],
  ],
  reserve: PLANT_PLATES,
  extras: [BREAD, FRUIT, CHEESE, ['compote', 'mors'], NUTS, DRIED],
};

/**
 * POULTRY and ROAST also lead lunches. One picker serves the whole day, so a food eaten at lunch
 * gives way at dinner to the other one the week has in stock, if there is one.
 */
const DINNER: Course = {
  dishes: [
    [WHITE_FISH, POTATO, SALAD, OIL],
    [WHITE_FISH, RICE, STEWED, OIL],
    [OILY_FISH, RICE, GREEN],
    [OILY_FISH, POTATO, FRESH],
    [POULTRY, GROATS, GREEN, OIL],
    [POULTRY, PASTA, FRESH, OIL],
    [['shrimp_boiled', 'squid_boiled'], PASTA, ['cherry_tomato'], ['olive_oil']],
    [['chicken_liver_stewed', 'beef_liver_stewed'], ['buckwheat_boiled'], SALAD, OIL],
    [ROAST, POTATO, STEWED, OIL],
  ],
  reserve: PLANT_PLATES,
  extras: [BREAD, KEFIR, FRUIT, CHEESE, NUTS, DRIED],
};

/**
 * Seven dishes, so losing three already brings in the reserve. A diet without CURD and YOGURT
 * takes away four, and the three left are filled up with whatever reserve dishes can be made.
 */
const SNACK: Course = {
  dishes: [
    [CURD, BERRIES, ['honey'], NUTS],
    [CURD, FRUIT, DRIED],
    [YOGURT, ['banana', 'pear', 'kiwi'], NUTS],
    [YOGURT, ['granola', 'muesli'], BERRIES],
    [KEFIR, ['rye_crispbread'], CHEESE, FRUIT],
    [['curd_bake'], FRUIT],
    [['chicken_pastrami', 'turkey_ham'], TOAST, FRESH, FRUIT],
  ],
  reserve: [
    [['soy_yogurt'], FRUIT, NUTS],
    [['hummus'], BREAD, ['carrot', 'bell_pepper']],
    [['edamame'], FRUIT, SEEDS],
    [FRUIT, NUTS, DRIED],
  ],
  extras: [NUTS, KEFIR, DRIED],
};

/** Light on fat, since it is eaten around a workout. */
const SECOND_LUNCH: Course = {
  dishes: [
    [['chicken_boiled', 'turkey_boiled'], RICE, FRESH],
    [['tuna_canned'], PASTA, FRESH],
    [['chicken_grilled'], ['lavash'], SALAD],
    [['tuna_canned'], BREAD, ['cucumber'], FRUIT],
    [EGGS, BREAD, FRESH, FRUIT],
  ],
  reserve: [
    [SOY, RICE, FRESH],
    [PULSES, FRESH, BREAD],
  ],
  extras: [FRUIT, KEFIR, NUTS],
};

/**
 * SECOND_LUNCH is served only on days of five meals. It has exactly five dishes, so a diet that
 * rules out even one of them brings in its reserve.
 */
export const COURSES = { BREAKFAST, LUNCH, SECOND_LUNCH, SNACK, DINNER };
