/*
 * Gathers the request parameters for a personal shopping list from the plan and the profile.
 * Values of the plan mostly win, the profile fills the gaps, and fixed defaults come last, so the
 * list fits the plan it belongs to.
 */
import {
  firstPresentAt,
  firstText,
  firstTextAt,
  readPath,
  readRecord,
  readText,
  readTexts,
} from '@/lib/read';
import type { ShoppingWeekParams } from '@/lib/shopping/shoppingListClient';
import { experienceToParam, profileWeightKg, resolveBackendGoal } from '@/plan/profileParams';

const DEFAULT_DAYS_PER_WEEK = 4;

/**
 * Flags of the profile's diet on the left, the codes sent for them on the right.
 */
const AVOIDED_BY_FLAG = {
  vegetarian: 'vegetarian',
  noPork: 'no_pork',
  glutenFree: 'gluten_free',
  lactoseFree: 'lactose_free',
};

/** What the service works a member's own list out from. Null for a member without an id or a weight. */
export function personalListParams(
  planPayload: unknown,
  profile: unknown,
  week: { week_index: number; auto_week: number; planner: string },
): ShoppingWeekParams | null {
  const plan = readRecord(planPayload);
  const dietary = readRecord(readPath(profile, 'dietary'));
  const user_id = readText(plan.user_id);
  // A weight of 0 turns into an empty text and so counts as missing.
  const weight_kg = String(profileWeightKg(profile) || '');
  if (!user_id || !weight_kg) return null;

  const allergies = readTexts(dietary.allergies);
  const avoided = Object.entries(AVOIDED_BY_FLAG).flatMap(([flag, code]) => (dietary[flag] ? [code] : []));
  // Allergies are free text in Russian or English, so "Яйца" and "egg white" both match and add
  // 'eggs' to the avoided foods.
  const hasEggAllergy = allergies.some((allergy) => /яйц|egg/i.test(allergy));
  // Only a missing value falls through to the next. A 0 in the plan is kept here and sent as null.
  const days =
    plan.days_per_week ??
    firstPresentAt(profile, ['goal.days_per_week', 'goal.daysPerWeek']) ??
    DEFAULT_DAYS_PER_WEEK;
  const experience = firstText(
    plan.experience,
    plan.training_experience,
    readPath(profile, 'goal.experience'),
    'beginner',
  );
  const equipment = firstText(
    plan.equipment,
    plan.training_equipment,
    readPath(profile, 'goal.equipment'),
    'home_basic',
  );
  return {
    ...week,
    user_id,
    weight_kg,
    goal: resolveBackendGoal(profile, plan),
    allergies,
    religion: dietary.halal ? 'halal' : dietary.kosher ? 'kosher' : null,
    avoid_foods: hasEggAllergy ? [...avoided, 'eggs'] : avoided,
    food_style: readText(plan.food_style) || 'standard',
    days_per_week: Number(days) || null,
    experience: experienceToParam(experience),
    equipment: equipmentParam(equipment.toLowerCase()),
    returning: readText(plan.returning) || 'none',
    training_days_pref:
      readText(plan.training_days_pref) ||
      firstTextAt(profile, 'goal.training_days_pref', 'goal.trainingDaysPref'),
    training_style: readText(plan.training_style),
    ramp_in_weeks: Number(plan.ramp_in_weeks) || null,
  };
}

function equipmentParam(equipment: string): string {
  // Tested before the gym, so a text that holds both 'none' and 'gym' gives 'none'. Whatever
  // matches neither counts as home equipment.
  if (/none|no_training|off|disabled/.test(equipment)) return 'none';
  return equipment.includes('gym') ? 'gym' : 'home_basic';
}
