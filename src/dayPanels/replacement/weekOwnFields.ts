/*
 * Collects the member's goal, weight, restrictions and training settings for a whole-week
 * replacement. The profile goes before the plan where both may hold a training field, and absent
 * settings become null.
 */
import { readRecord, readTexts } from '@/lib/read';
import type { PanelsPlanTab } from '../planTab';
import { firstGiven, givenNumber, givenText } from './writtenFood';

/** What a replacement in the whole week tells of the member. It names the restrictions in words of its own. */
export function weekOwnFields(tab: PanelsPlanTab) {
  const plan = readRecord(tab.get().apiPlan);
  const { goal: ownGoal, dietary: ownDietary } = readRecord(tab.get().profile);
  const [training, dietary] = [readRecord(ownGoal), readRecord(ownDietary)];
  const allergies = readTexts(dietary.allergies);
  // The keys are the words sent in `avoid_foods`, and the flags decide which are kept: `noPork`
  // with the allergy "Яйца" gives `no_pork` and `eggs`.
  const avoided = {
    vegetarian: dietary.vegetarian,
    no_pork: dietary.noPork,
    gluten_free: dietary.glutenFree,
    lactose_free: dietary.lactoseFree,
    eggs: allergies.some((allergy) => /яйц|egg/i.test(allergy)),
  };
  const { goal, weight_kg } = tab.planRequestFields();
  const trainingField = (name: string) => firstGiven(training[name], plan[name]) ?? null;

  // Halal wins if both religious flags are set. `days_per_week` is 4 when neither source gives it,
  // but a given 0 is sent as null.
  return {
    goal: String(goal),
    weight_kg: weight_kg ? String(weight_kg) : '',
    week_index: givenNumber(plan.week_index),
    auto_week: 1 as const,
    allergies,
    religion: dietary.halal ? 'halal' : dietary.kosher ? 'kosher' : null,
    avoid_foods: Object.entries(avoided).flatMap(([name, isAvoided]) => (isAvoided ? name : [])),
    food_style: givenText(plan.food_style, 'standard'),
    days_per_week: givenNumber(training.days_per_week, plan.days_per_week, 4) || null,
    experience: trainingField('experience'),
    equipment: trainingField('equipment'),
    returning: plan.returning ?? null,
    training_days_pref: trainingField('training_days_pref'),
    training_style: plan.training_style ?? null,
    ramp_in_weeks: givenNumber(plan.ramp_in_weeks) || null,
  };
}
