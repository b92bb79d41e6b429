/** Whose day the builder shows, with which targets and which meals. */
import { getStoredBodyFatPercent } from '@/lib/nutrition/bodyFat';
import { macrosBy } from '@/lib/nutrition/macros';
import {
  canonicalMealScheduleForCount,
  canonicalMealScheduleForPresentSlots,
  canonicalMealSlotsForCount,
  type MealScheduleEntry,
} from '@/lib/nutrition/mealSchedule';
import type { Macros } from '@/lib/nutrition/per100';
import { extractNutritionTargets, resolveNutritionTargets } from '@/lib/nutrition/targets';
import { planDayYmd, todayGetWeek } from '@/lib/plan/planDay';
import { requestPersonalPlan } from '@/lib/plan/requestPersonalPlan';
import { hydratePlanStore } from '@/lib/planStore/planStore';
import { getCachedProfile, getFullProfile } from '@/lib/profile/profileStore';
import {
  firstPresentAt,
  firstText,
  firstTextAt,
  readLenientNumber,
  readList,
  readPath,
  readRecords,
  valuesAt,
} from '@/lib/read';
import { ownIdentity } from '@/lib/session/authSession';
import type { CoachedRationContext } from '../coachedRationContext';
import { emptyTotals, macroSnapshot, n } from '../values/foodValues';

/**
 * Paths into a plan, tried in this order by extractPlanTargets once the usual extraction has found
 * nothing.
 */
const TARGET_PLACES = [
  'targets',
  'nutrition_targets',
  'daily_targets',
  'day_targets',
  'profile.targets',
  'strategy.targets',
  'week_plan.targets',
  'week_plan.daily_targets',
];

export interface RationContext {
  profile: object;
  userId: string;
  targets: Macros;
  /** Worked out from the profile, for want of a plan. */
  areTargetsEstimated: boolean;
  mealSchedule: MealScheduleEntry[];
}

/**
 * A coached context settles everything without a profile read or a plan request. Otherwise the
 * steps run in turn: the profile first, since the user id may come from it, then the plan request,
 * which takes both.
 */
export async function loadRationContext(day: string, coached?: CoachedRationContext): Promise<RationContext> {
  if (coached) {
    // Stops the load when the coaching context is inactive, names no owner or belongs to another
    // day, so that one day's targets are not shown on another.
    if (!coached.active || !coached.owner || coached.day !== day) throw new Error('coaching_context_changed');
    const targets = coached.targets ?? emptyTotals();
    const mealSchedule = coachedMealSchedule([]);
    return { profile: {}, userId: coached.owner, targets, areTargetsEstimated: false, mealSchedule };
  }
  const profile = await getFullProfile();
  const userId = await extractUserId(profile);
  // A failed plan request becomes null, which sends contextOf to the stored plan; a failed profile
  // read still rejects the whole load.
  const plan = await requestPersonalPlan(userId, profile).catch(() => null);
  return contextOf(day, profile, userId, plan);
}

/** The same from what the phone holds, for the first drawing. */
export async function recallRationContext(day: string): Promise<RationContext> {
  const profile = await getCachedProfile();
  return contextOf(day, profile, await extractUserId(profile), null);
}

/** The four usual meals, and whichever others the diary's rows name. */
export const coachedMealSchedule = (slots: readonly unknown[]) =>
  canonicalMealScheduleForPresentSlots([...canonicalMealSlotsForCount(4), ...slots]);

/** A profile that was saved on this phone may name its owner in none of these places. */
async function extractUserId(profile: object): Promise<string> {
  return firstText(
    await ownIdentity(),
    firstTextAt(profile, 'user_id', 'id', 'email', 'basic.email', 'profile.email'),
    'local_user',
  );
}

/** Without an answer the stored plan serves, whose targets Today shows too. */
async function contextOf(
  day: string,
  profile: object,
  userId: string,
  answered: unknown,
): Promise<RationContext> {
  // Only null or undefined falls back to the store. An answered plan without targets is kept, and
  // the targets are then estimated from the profile.
  const plan = answered ?? (await hydratePlanStore({ userId })).plan;
  const planTargets = extractPlanTargets(plan, day);
  return {
    profile,
    userId,
    targets:
      planTargets ?? macroSnapshot(resolveNutritionTargets(profile, null, await getStoredBodyFatPercent())),
    areTargetsEstimated: !planTargets,
    mealSchedule: extractPlanMealSchedule(plan, profile, day),
  };
}

function extractPlanTargets(plan: unknown, day: string): Macros | null {
  const usual = extractNutritionTargets(plan, day);
  if (usual) return macroSnapshot(usual);

  const [firstDay] = readList(readPath(plan, 'week_plan.days'));
  const place =
    firstPresentAt(plan, TARGET_PLACES) ??
    firstPresentAt(firstDay, ['targets', 'day_targets', 'nutrition_targets']);
  // Each macro is looked up on its own, in the chosen place before the plan's root. Protein tries
  // protein, protein_g and target_protein there, then the plan's target_protein; energy also
  // accepts calories in both. A zero is passed over, so a later name can still supply the value.
  const targets = macrosBy((name) => {
    const isEnergy = name === 'kcal';
    const inPlace = valuesAt(place, [name, isEnergy ? 'calories' : `${name}_g`, `target_${name}`]);
    const inPlan = valuesAt(plan, [`target_${name}`, ...(isEnergy ? ['calories'] : [])]);
    return [...inPlace, ...inPlan].map(n).find(Boolean) ?? 0;
  });
  // All four or nothing: fat 0 beside kcal 2000, protein 150 and carbs 200 gives null, and the
  // caller estimates the whole set instead of mixing two sources.
  return Object.values(targets).every((value) => value > 0) ? targets : null;
}

function extractPlanMealSchedule(plan: unknown, profile: object, day: string): MealScheduleEntry[] {
  const days = todayGetWeek(plan);
  // Without an entry for the day the first one of the week serves; an empty week leaves planDay
  // undefined, hence the optional access below.
  const planDay = days.find((candidate) => planDayYmd(candidate) === day) ?? days[0];
  const bySlots = [
    readList(readPath(plan, 'meal_structure.meal_slots')),
    readRecords(planDay?.meals).map(({ meal_slot, slot }) => firstText(meal_slot, slot)),
  ].map(canonicalMealScheduleForPresentSlots);
  const count =
    readPath(plan, 'meal_structure.meals_per_day') ??
    firstPresentAt(profile, ['nutrition_preferences.meals_per_day', 'nutrition.meals_per_day']);
  // The count matters only when neither list gave a schedule. It is rounded, so 4.6 asks for five
  // meals, and an unreadable one for four.
  return (
    bySlots.find(({ length }) => length > 0) ??
    canonicalMealScheduleForCount(Math.round(readLenientNumber(count) ?? 4))
  );
}
