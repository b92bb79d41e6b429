/** The tab's own GET /plan. */
import { API_BASE } from '@/lib/api/apiAccess';
import { clock } from '@/lib/clock';
import { strengthGoalPairs } from '@/lib/plan/planQuery';
import { NO_WEIGHT_TEXT } from '@/lib/profile/profileRecord';
import { firstPresentAt, readText } from '@/lib/read';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import {
  avoidFoodsFromProfile,
  getGoalStr,
  goalToParam,
  profileWeightKg,
  requestTrainingParams,
} from '../profileParams';

/**
 * What a caller needs to fetch a plan and to recognise an equal request.
 */
interface PlanRequest {
  /** The same for two requests that the service would answer alike. */
  key: string;
  /**
   * Carries the time of building as `t`, so it differs between calls even when the key does not.
   */
  url: string;
}

/** Throws, with a text for the member, when the profile names nobody. */
export function requirePlanUserId(profile: unknown): string {
  const userId = readText(firstPresentAt(profile, ['basic.user_id', 'user_id', 'userId', 'id']));
  if (!userId) throw new Error('Чтобы продолжить, войдите по email в профиле.');
  return userId;
}

/** Throws, with a text for the member, when the profile has no weight. */
export function requireWeightKg(profile: unknown): number {
  // A weight of 0 counts as none and throws too.
  const weightKg = profileWeightKg(profile);
  if (!weightKg) throw new Error(NO_WEIGHT_TEXT);
  return weightKg;
}

/**
 * Throws what the two checks above throw. The user is checked first, so a profile with neither
 * user nor weight yields the text about signing in.
 */
export function buildPlanRequest(profile: unknown, strengthGoal: StrengthGoal | null): PlanRequest {
  const userId = requirePlanUserId(profile);
  const goal = goalToParam(getGoalStr(profile));
  const weightKg = requireWeightKg(profile);
  const training = requestTrainingParams(profile);
  const avoidFoods = avoidFoodsFromProfile(profile);

  const fields = {
    user_id: userId,
    goal,
    ...Object.fromEntries(strengthGoalPairs(strengthGoal)),
    weight_kg: weightKg,
    auto_week: 1,
    planner: 'v2',
    debug: 0,
    view: 'mobile_plan',
    include_next_week_preview: 0,
    snapshot_contract: 'personal_mobile_v1',
    ...training,
    avoid_foods: avoidFoods,
    t: clock.now(),
  };
  // A list gives one pair per value, so pork and eggs become two `avoid_foods` pairs and an empty
  // list none. Null and undefined leave the name out, while 0 stays, as `debug=0` shows.
  const pairs = Object.entries(fields).flatMap(([name, values]) =>
    [values ?? []].flat().map((value) => [name, String(value)]),
  );
  // Leaves out `t`, which would make every key unique. The foods are sorted in a copy, so the list
  // from the profile keeps its order. A new parameter that changes the answer must be added here
  // as well as to the fields above.
  const key = [
    userId,
    goal,
    weightKg,
    ...Object.values(training),
    [...avoidFoods].sort().join(','),
    strengthKey(strengthGoal),
    'mobile_plan',
    'preview0',
  ].join('|');
  return { key, url: `${API_BASE}/plan?${new URLSearchParams(pairs)}` };
}

/**
 * A null goal and a switched-off one give different texts. Empty fields keep their place between
 * the colons, so a number cannot pass for its neighbour, and `updated_at` changes the key even
 * when the numbers stay the same.
 */
function strengthKey(goal: StrengthGoal | null): string {
  if (!goal) return 'strength:false';
  return [
    Number(goal.enabled),
    goal.exercise_id,
    Number(goal.knows_current_level),
    goal.current_weight_kg,
    goal.current_extra_weight_kg,
    goal.current_reps,
    goal.goal_weight_kg,
    goal.goal_extra_weight_kg,
    goal.goal_reps,
    goal.updated_at,
  ].join(':');
}
