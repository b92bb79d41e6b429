import { MACRO_KEYS } from '../foods/food';
import type { PlacedMeal } from '../plan/placedMeals';
import { macroAudit, missOf, refitDay, type DayBalance } from './dayBalance';
import type { MealSheet } from './mealSheet';
import { isDish, makeOffer, type Offer } from './offer';

/** Below this share of every target, what was eaten counts as eaten by plan. */
const NOTICEABLE_DRIFT = 0.03;
/** Other portions are offered only if they bring the day this much nearer, in corridors. */
const WORTHWHILE_GAIN = 0.25;
/** A day that the best portions leave this many corridors off needs other foods. */
const HOPELESS_MISS = 4;

interface PortionAdvice {
  offer?: Offer;
  needsOtherFoods?: boolean;
}

/** Other amounts for the one open meal that does most for a day which has left its plan. */
export function advisePortions(
  sheet: MealSheet,
  balance: DayBalance,
  open: readonly PlacedMeal[],
): PortionAdvice {
  const { meals, drift, targets } = balance;
  const free = open.filter(({ meal }) => !isDish(meal));
  const asItIs = macroAudit(balance, meals);
  const hasDrifted = MACRO_KEYS.some((key) => Math.abs(drift[key]) > NOTICEABLE_DRIFT * targets[key]);
  if (!hasDrifted || free.length === 0 || asItIs.outside_corridor_keys.length === 0) return {};

  const atBest = refitDay(
    balance,
    meals,
    free.map(({ meal }) => meal),
  );
  if (missOf(macroAudit(balance, atBest)) > HOPELESS_MISS) return { needsOtherFoods: true };

  const [best] = free
    .map((placed) => {
      const refitted = refitDay(balance, meals, [placed.meal]);
      const items = refitted[placed.place.mealIndex]?.items ?? placed.meal.items;
      return { proposal: { ...placed, items }, audit: macroAudit(balance, refitted) };
    })
    .sort((a, b) => missOf(a.audit) - missOf(b.audit));
  if (!best || missOf(asItIs) - missOf(best.audit) < WORTHWHILE_GAIN) return {};
  return { offer: makeOffer(sheet, best.proposal, { kind: 'portions', audit: best.audit }) };
}
