/*
 * Translates free-form profile text, Russian or English, into the fixed words of the apply
 * request. Goal and experience are matched by pattern and fall back to `maintain` and `beginner`;
 * equipment and days together decide whether there is any training.
 */
import { clamp } from '@/lib/numbers';
import { getNutritionGoalStr } from '@/lib/nutrition/targets';
import { firstPresentAt, firstTextAt, readText } from '@/lib/read';

const USUAL_TRAINING_DAYS = 4;

function resolveBackendGoal(profile: unknown, routeGoal: string) {
  const goal = (routeGoal || getNutritionGoalStr(profile)).trim().toLowerCase();
  // Gain is tested first, so «набор массы без жира» is a gain although it also mentions fat. The
  // anchors bind only the English words; the Russian stems match anywhere.
  if (/^gain$|набор|масс/.test(goal)) return 'gain';
  if (/^cut$|пох|суш|жир/.test(goal)) return 'cut';
  return /^recomp$|рекомп/.test(goal) ? 'recomp' : 'maintain';
}

function experienceToParam(experience: string) {
  if (/advanced|опытн|продвин/i.test(experience)) return 'advanced';
  return /intermediate|сред/i.test(experience) ? 'intermediate' : 'beginner';
}

/** What the request to rebuild a week says about the member. Its words differ from those of the plan's query. */
export function trainingFields(profile: unknown, routeGoal: string) {
  const days = Number(
    readText(firstPresentAt(profile, ['goal.days_per_week', 'goal.daysPerWeek']) ?? USUAL_TRAINING_DAYS),
  );
  const equipment = firstTextAt(profile, 'goal.equipment').toLowerCase();
  const common = {
    goal: resolveBackendGoal(profile, routeGoal),
    experience: experienceToParam(firstTextAt(profile, 'goal.experience', 'experience')),
    returning: firstTextAt(profile, 'returning', 'training.returning') || 'none',
  };
  // No equipment and no days imply each other: either one sets both. This runs before the gym
  // test, so `gym_off` means no training.
  if (/none|no_training|off|disabled/.test(equipment) || days <= 0) {
    return { ...common, days_per_week: 0, equipment: 'none' };
  }
  // Text that isn't a number gives NaN, which passes the check above and becomes 4 here; 10 is cut
  // to 7.
  return {
    ...common,
    days_per_week: clamp(days || USUAL_TRAINING_DAYS, 1, 7),
    equipment: equipment.includes('gym') ? 'gym' : 'home_basic',
  };
}
