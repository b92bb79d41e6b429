/** The app's own advice on a day: the first rule that fits, in one of its wordings. */
import { stringHash } from '@/lib/hash';
import type { Macros } from '@/lib/nutrition/per100';
import { getNutritionGoalStr } from '@/lib/nutrition/targets';
import { readList, readText, valuesAt } from '@/lib/read';
import {
  availabilityTexts,
  carbsOverTexts,
  connectionTexts,
  HINT_TEXTS,
  noRemainderTexts,
} from './hintTexts';
import type { SupplyQuotaState } from './supplyQuotas';

/**
 * The links end in an open `reason=`, to which each rule appends its own word.
 */
const WHEY_LINK = '/supply/protein_module/digital/whey_flavored_protein?from=nutrition_tip&reason=';
const CARB_LINK = '/supply/carb_module/digital/amilo_plain_carb?from=nutrition_tip&reason=';
const MASS_LINK = '/supply/mass_module/digital/mass_gainer_standard?from=nutrition_tip&reason=';
const PROTEIN_PROGRAMME = '/supply/protein_module?reason=';
const CREATINE_PROGRAMME = '/supply/creatine_module?reason=';

/**
 * `remain` names a field of the quota state, and `as const` keeps it a literal, so a misspelt
 * field fails to compile. The label and the situation also enter the keys that pick a wording, so
 * editing them can change which text appears.
 */
const MODULES = {
  protein: { label: 'белковый модуль', situation: 'белковый недобор', remain: 'proteinRemain' },
  carb: { label: 'углеводный модуль', situation: 'углеводный недобор', remain: 'carbRemain' },
  mass: { label: 'массонаборный модуль', situation: 'энергетический недобор', remain: 'kcalRemain' },
  creatine: { label: 'креатиновый модуль', situation: 'силовая цель', remain: 'creatineRemain' },
} as const;

type Module = (typeof MODULES)[keyof typeof MODULES];

interface HintInput {
  profile?: object;
  totals: Macros;
  targets: Macros;
  remaining: Macros;
  over: Macros;
  activeQuotas?: SupplyQuotaState | null;
  /** The names, ids and notes of what has been eaten. */
  usedFoodText: string;
  /**
   * Opens the key for the wordings: with the same seed and figures the text stays put between
   * renders, and another seed may bring another text.
   */
  seed: string;
}

export interface RationSalesHint {
  id: string;
  text: string;
  tone: 'warning' | 'quota_usage' | 'sales_soft' | 'sales_direct' | 'education';
  /** The button's label. There is a route exactly when there is one. */
  cta?: string;
  route?: string;
}

/**
 * What a rule decides besides its text. Leaving out `id` and `text` keeps an offer from
 * overwriting them when it is spread into the hint.
 */
type Offer = Omit<RationSalesHint, 'id' | 'text'>;

const WARNING: Offer = { tone: 'warning' };
const EDUCATION: Offer = { tone: 'education' };

/**
 * Takes the same first two arguments as `lookAt`, so a rule can choose between them by quota and
 * call either.
 */
const open = (product: string, route: string): Offer => ({
  tone: 'quota_usage',
  cta: `Открыть ${product}`,
  route,
});

function lookAt(product: string, route: string, tone: Offer['tone'] = 'sales_soft'): Offer {
  return { tone, cta: `Посмотреть ${product}`, route };
}

/** The same key always picks the same text. */
const hashIndex = (key: string, count: number) => Math.abs(stringHash(key) | 0) % count;
/**
 * A hash of -7 with three texts gives 7 % 3 = 1, the second. With an empty list the index is NaN,
 * and the result is empty text.
 */
const choose = (key: string, texts: readonly string[]) => texts[hashIndex(key, texts.length)] ?? '';

/**
 * Passes over blanks and values that aren't text. The patterns below are written in lower case and
 * depend on the lowering here.
 */
const firstWords = (values: unknown[]) =>
  readText(values.find((value) => typeof value === 'string' && value.trim())).toLowerCase();

const inferGoal = (profile: unknown) =>
  firstWords([
    getNutritionGoalStr(profile),
    ...valuesAt(profile, ['basic.goal', 'fitness_goal', 'nutrition.goal', 'strategy.goal', 'plan.goal']),
  ]);

const inferStrategy = (profile: unknown) =>
  firstWords(
    valuesAt(profile, [
      'nutrition.strategy',
      'nutrition_strategy',
      'strategy.nutrition',
      'strategy.mode',
      'diet_mode',
    ]),
  );

/**
 * Joined into one text, so a single pattern covers all the fields.
 */
const inferAvoidText = (profile: unknown) =>
  valuesAt(profile, ['avoid_foods', 'allergies', 'basic.allergies', 'nutrition.avoid_foods'])
    .flatMap(readList)
    .join(' ')
    .toLowerCase();

/**
 * Turns free text into yes-or-no conditions by looking for parts of words, in Russian and English.
 * For most aims either the goal or the strategy is enough, so two of them can hold at once and the
 * order of the rules decides.
 */
function conditionsOf({ profile, usedFoodText, totals, remaining, over, seed }: HintInput) {
  const goal = inferGoal(profile);
  const strategy = inferStrategy(profile);
  const eaten = usedFoodText.toLowerCase();
  // Rounded, so 1900.2 and 1900.4 kcal give the same key and the wording doesn't flicker over
  // fractions.
  const figures = [totals.kcal, remaining.kcal, remaining.protein, remaining.carbs, over.fat].map(Math.round);
  // Of the eaten food only the first 80 characters count towards the key, while the patterns
  // search all of it. Avoiding protein powder or gainers counts as avoiding milk.
  return {
    key: [seed, goal, strategy, ...figures, eaten.slice(0, 80)].join('|'),
    gain: /gain|mass|набор|масса|grow|bulk/.test(goal) || /gain|mass|набор|bulk/.test(strategy),
    cut: /cut|loss|похуд|снижен/.test(goal) || /cut|loss|дефицит/.test(strategy),
    recomposition: /recomp|рекомп|состав тела/.test(goal) || /recomp|рекомп/.test(strategy),
    maintenance: /maintenance|maintain|поддерж|норма/.test(goal) || /maintenance|поддерж/.test(strategy),
    strength: /сил|strength/.test(`${goal} ${strategy}`),
    keto: /keto|кето|low_carb|низкоуглев/.test(strategy),
    noDairy: /dairy|milk|lactose|молоч|лактоз|сыворот|казеин|гейнер|протеин|whey|casein|gainer/.test(
      inferAvoidText(profile),
    ),
    ateProtein: /whey|casein|protein|протеин|сыворот|казеин|творог|куриц|рыб|яйц|говяд|индейк/.test(eaten),
    ateCasein: /casein|казеин/.test(eaten),
    ateCreatine: /creatine|креатин/.test(eaten),
    ateGainer: /gainer|гейнер|zelvoro calories/.test(eaten),
    ateCarbModule: /amilo|amylo|амилопектин|glycorin|carb_module/.test(eaten),
    ateFibre:
      /овсян|греч|рис|яблок|банан|овощ|салат|огур|помид|капуст|зелень|ягод|фасол|чечев|нут|перлов|булгур|цельнозер/.test(
        eaten,
      ),
  };
}

/**
 * The rules run from excess through missing fibre to gaps and habits, and the first match returns.
 * Later conditions lean on the earlier ones having failed, so moving a rule changes what those
 * after it mean.
 */
export function buildRationSalesHint(input: HintInput): RationSalesHint {
  const { totals, targets, remaining: left, over, activeQuotas: quotas } = input;
  const { key, gain, maintenance, keto, noDairy, ...day } = conditionsOf(input);
  // A target of 0 is taken as 1, which avoids dividing by zero. After 500 kcal the share is then
  // 500, above every limit below.
  const dayShare = totals.kcal / Math.max(1, targets.kcal);
  // Quotas that are missing or not loaded count as not active.
  const byProteinQuota = quotas?.proteinActive ? open : lookAt;
  const whey = (reason: string) => byProteinQuota('сывороточный белок', WHEY_LINK + reason);
  // Rebuilt on each call, because these texts contain the day's own excess.
  const texts = { ...HINT_TEXTS, ...carbsOverTexts(Math.round(over.carbs)) };

  // The added sentence goes after the chosen text; without one, the trim removes the space left
  // over.
  function makeHint(id: keyof typeof texts, offer: Offer, more = ''): RationSalesHint {
    return { id, text: `${choose(key, texts[id])} ${more}`.trim(), ...offer };
  }

  // A suffix of its own in the key lets this sentence vary independently of the main text. At 0
  // the wording for an unknown remainder is used, so no zero amount is quoted.
  function quotaAvailabilitySignal({ label, remain }: Module) {
    const amount = quotas?.[remain] ?? 0;
    return amount > 0
      ? choose(`${key}|quota_signal|${label}|${Math.round(amount)}`, availabilityTexts(label))
      : choose(`${key}|quota_signal_empty|${label}`, noRemainderTexts(label));
  }

  const quotaConnectionSignal = ({ label, situation }: Module) =>
    choose(`${key}|quota_connection|${label}|${situation}`, connectionTexts(label, situation));

  // Multiplied out: 7 % of 300 comes to a hair over 21.
  if (over.carbs >= 12 && over.carbs * 100 >= 7 * targets.carbs) {
    // With less than 25 g of protein left there is no gap to fill, so the excess brings only a
    // warning. At 330 of 300 g of carbohydrates and 120 of 150 g of protein, 30 g are left and the
    // rule goes on to an offer.
    if (left.protein < 25) return makeHint('over_carbs_control', WARNING);
    if (noDairy) return makeHint('over_carbs_protein_gap_no_dairy', WARNING);
    const id = quotas?.proteinActive ? 'over_carbs_protein_module_active' : 'over_carbs_protein_gap';
    return makeHint(id, whey('carbs_over_protein_gap'));
  }
  // Any excess is enough here, even 1 kcal. A carbohydrate excess below the limit above, such as
  // 20 g of 300, gets this far.
  if (over.kcal > 0) return makeHint('over_kcal_control', WARNING);
  // The offer is whey, so a member who avoids milk passes on to the later rules.
  if (over.fat > 0 && !noDairy) return makeHint('over_fat_control', whey('fat_over_protein_gap'));
  // Waits until more than 35% of the energy is eaten, so a day that has barely begun isn't judged.
  if (!day.ateFibre && dayShare > 0.35) return makeHint('fiber_structure', EDUCATION);

  if (gain && left.kcal >= 350 && left.carbs >= 45 && !keto && !noDairy) {
    const product = 'массонаборный продукт';
    // A gainer already eaten counts like a quota. If there is no quota, the added sentence is the
    // one for an unknown remainder.
    return quotas?.massActive || day.ateGainer
      ? makeHint(
          'gain_mass_module_active',
          open(product, `${MASS_LINK}mass_kcal_gap_active`),
          quotaAvailabilitySignal(MODULES.mass),
        )
      : makeHint(
          'gain_mass_module_inactive',
          lookAt(product, `${MASS_LINK}mass_kcal_gap_inactive`, 'sales_direct'),
          quotaConnectionSignal(MODULES.mass),
        );
  }
  // The one product rule without a check for milk. It also catches members gaining mass whom the
  // rule above turned away for avoiding milk.
  if ((gain || maintenance) && left.carbs >= 45 && left.fat <= 20 && !keto) {
    return quotas?.carbActive || day.ateCarbModule
      ? makeHint(
          'carb_module_active',
          open('амилопектин', `${CARB_LINK}carb_gap_active`),
          quotaAvailabilitySignal(MODULES.carb),
        )
      : makeHint(
          'carb_module_inactive',
          lookAt('амилопектин', `${CARB_LINK}carb_gap_inactive`),
          quotaConnectionSignal(MODULES.carb),
        );
  }
  // `whey` already fits the button to the quota; without one, only the tone is replaced by the
  // more direct one.
  if (left.protein >= 45 && !noDairy) {
    return quotas?.proteinActive
      ? makeHint('protein_quota_active', whey('protein_gap_active'), quotaAvailabilitySignal(MODULES.protein))
      : makeHint(
          'protein_quota_inactive',
          { ...whey('protein_gap_inactive'), tone: 'sales_direct' },
          quotaConnectionSignal(MODULES.protein),
        );
  }
  // Since 45 g and more have returned above, this means from 25 g to just under 45 g.
  const isProteinOpen = left.protein >= 25 && !noDairy;
  // When cutting, the hour of the day doesn't matter; otherwise more than 62% of the energy has to
  // be eaten first.
  if ((day.cut || dayShare > 0.62) && isProteinOpen && !day.ateCasein) {
    return makeHint(
      'casein_evening',
      byProteinQuota('белковый модуль', `${PROTEIN_PROGRAMME}casein_evening`),
    );
  }
  // Creatine found among the eaten foods silences this rule, with or without a quota.
  if ((gain || day.strength) && !day.ateCreatine) {
    return quotas?.creatineActive
      ? makeHint(
          'creatine_active',
          open('креатиновый модуль', `${CREATINE_PROGRAMME}strength_creatine_active`),
          quotaAvailabilitySignal(MODULES.creatine),
        )
      : makeHint(
          'creatine_inactive',
          lookAt('креатин', `${CREATINE_PROGRAMME}strength_creatine_inactive`),
          quotaConnectionSignal(MODULES.creatine),
        );
  }
  // At a target of 150 g more than 45 g must be left, and with that much only those who avoid milk
  // get this far. At 100 g, 31 g are enough, so others can arrive too, and the quota then decides
  // whether there is a button.
  if (!day.ateProtein && dayShare > 0.45 && left.protein > 0.3 * Math.max(1, targets.protein)) {
    return makeHint(
      'protein_structure_mistake',
      quotas?.proteinActive && !noDairy ? open('белковый модуль', '/supply') : EDUCATION,
    );
  }
  // The offers below rest on this return: `gain_light_gap` doesn't check for milk itself.
  if (noDairy) return makeHint('dairy_blocked_safe', WARNING);
  // Takes what the mass rule left: 200 to 349 kcal, or more when fewer than 45 g of carbohydrates
  // remain.
  if (gain && left.kcal >= 200 && !keto) {
    return makeHint(
      'gain_light_gap',
      (quotas?.massActive ? open : lookAt)('массонаборный модуль', '/supply'),
    );
  }
  if (day.recomposition && isProteinOpen) return makeHint('recomp_protein_gap', whey('recomp_protein_gap'));
  if (maintenance && isProteinOpen)
    return makeHint('maintenance_protein_gap', whey('maintenance_protein_gap'));
  // Reached by a day that no rule fits, so there is always a hint.
  return makeHint('balanced_default', EDUCATION);
}
