/**
 * The query of GET /plan. The service generates the plan from it, so one profile must always give the same
 * query. The plan tab and a substituted exercise word theirs otherwise, and the service takes those too. Profiles of
 * older shapes are still about, hence the several paths to each value.
 */
import { clock } from '../clock';
import { clamp } from '../numbers';
import { NO_WEIGHT_TEXT } from '../profile/profileRecord';
import {
  firstPresentAt,
  isPresent,
  readLenientNumber,
  readList,
  readRecord,
  readText,
  valuesAt,
} from '../read';
import type { StrengthGoalFields } from '../strength/strengthGoal';

/** Ordered pairs of name and value; "avoid_foods" repeats. */
export type PlanQuery = [name: string, value: string][];

export interface PlanQueryOptions {
  userId?: string | null;
  weekIndex?: number | string | null;
  /** False asks for exactly `weekIndex`; otherwise the service answers with the current week. */
  autoWeek?: boolean;
  planner?: string;
  debug?: boolean;
  /** Null sends no view at all. */
  view?: string | null;
  includeNextWeekPreview?: boolean;
  strengthGoal?: Partial<StrengthGoalFields> | null;
  includeCacheBuster?: boolean;
}

const PATHS = {
  userId: ['basic.user_id', 'basic.userId', 'user_id', 'userId', 'auth.user_id', 'account.user_id', 'id'],
  weight: [
    'basic.weight_kg',
    'basic.weight',
    'weight_kg',
    'weight',
    'body.weight_kg',
    'body.weight',
    'measurements.weight_kg',
    'measurements.weight',
  ],
  goal: ['goal.goal', 'goal.target', 'active_goal', 'goal'],
  experience: ['goal.experience', 'training.experience', 'training_experience', 'experience'],
  equipment: ['goal.equipment', 'training.equipment', 'training_equipment', 'equipment'],
  returning: ['goal.returning', 'training.returning', 'training_returning', 'returning'],
  preferredDays: [
    'goal.training_days_pref',
    'training.training_days_pref',
    'training_days_pref',
    'trainingDaysPref',
    'training.days_pref',
    'training.daysPref',
  ],
  dayCount: [
    'goal.days_per_week',
    'goal.daysPerWeek',
    'training.days_per_week',
    'training.daysPerWeek',
    'training_days_per_week',
    'days_per_week',
    'daysPerWeek',
    'training_days',
    'workouts_per_week',
    'workoutsPerWeek',
  ],
  avoidFoods: ['avoid_foods', 'avoidFoods', 'nutrition.avoid_foods', 'nutrition.avoidFoods'],
};

const DEFAULT_DAYS_PER_WEEK = 4;

const FOODS_BY_RESTRICTION = {
  glutenFree: ['gluten'],
  lactoseFree: ['dairy'],
  vegetarian: ['vegetarian'],
  noPork: ['pork'],
  halal: ['pork'],
  kosher: ['pork', 'seafood'],
};

const FOOD_BY_ALLERGY: [RegExp, string][] = [
  [/яйц|egg/, 'eggs'],
  [/рыб|fish/, 'fish'],
  [/морепр|seafood|shellfish/, 'seafood'],
  [/лакт|молоч|lact/, 'dairy'],
  [/глют|пшен|gluten/, 'gluten'],
  [/орех|nut/, 'nuts'],
];

/** A pair whose value is null or absent is not sent. */
type OptionalPair = [name: string, value: string | number | boolean | null | undefined];

/** Throws, with a text for the member, when the profile has no user or no weight. */
export function buildPlanQueryParams(profile: unknown, options: PlanQueryOptions = {}): PlanQuery {
  const userId = cleanString(options.userId) || getProfileUserId(profile);
  if (!userId) throw new Error('Не удалось определить пользователя для загрузки плана.');

  const pairs: OptionalPair[] = [
    ['user_id', userId],
    ['goal', planGoalToParam(firstString(profile, PATHS.goal))],
    ['weight_kg', requireProfileWeightKg(profile)],
    ['week_index', readLenientNumber(options.weekIndex)],
    ['auto_week', options.autoWeek === false ? null : 1],
    ['planner', options.planner || 'v2'],
    ['debug', options.debug ? 1 : 0],
    ['view', options.view === null ? null : options.view || 'mobile_plan'],
    ['include_next_week_preview', options.includeNextWeekPreview ? 1 : 0],
    ['snapshot_contract', 'personal_mobile_v1'],
    ...trainingPairs(profile),
    ...normalizedAvoidFoods(profile).map((food): OptionalPair => ['avoid_foods', food]),
    ...strengthGoalPairs(options.strengthGoal),
    ['t', options.includeCacheBuster === false ? null : clock.now()],
  ];
  return pairs.filter(([, value]) => isPresent(value)).map(([name, value]) => [name, String(value)]);
}

export function buildPlanUrl(base: string, profile: unknown, options?: PlanQueryOptions): string {
  return `${base}/plan?${new URLSearchParams(buildPlanQueryParams(profile, options))}`;
}

export function getProfileUserId(profile: unknown): string {
  return readText(valuesAt(profile, PATHS.userId).find(Boolean));
}

/** 0 when the profile has no weight. */
export function getProfileWeightKg(profile: unknown): number {
  return firstPositiveNumber(...valuesAt(profile, PATHS.weight));
}

export function requireProfileWeightKg(profile: unknown): number {
  const weightKg = getProfileWeightKg(profile);
  if (!weightKg) throw new Error(NO_WEIGHT_TEXT);
  return weightKg;
}

/** 0 when none of the values is one. */
export function firstPositiveNumber(...values: unknown[]): number {
  return values.map((value) => readLenientNumber(value) ?? 0).find((number) => number > 0) ?? 0;
}

export function planGoalToParam(goal: unknown) {
  const text = wording(goal);
  if (/рекомп|recomp/.test(text)) return 'recomp';
  if (/похуд|суш|cut|fat_loss/.test(text)) return 'cut';
  return /набор|мас|gain/.test(text) ? 'gain' : 'maintenance';
}

export function planExperienceToParam(experience: unknown) {
  const text = wording(experience);
  if (text.includes('опыта нет')) return 'beginner';
  if (/сред|intermediate/.test(text)) return 'intermediate';
  return /опыт|advanced/.test(text) ? 'advanced' : 'beginner';
}

export function planEquipmentToParam(equipment: unknown) {
  const text = wording(equipment);
  if (/none|no_training|without_training|off|disabled|без трениров/.test(text)) return 'none';
  return /gym|зал/.test(text) ? 'gym' : 'home_basic';
}

/** How long the member has been away from training. */
export function planReturningToParam(returning: unknown) {
  const text = wording(returning);
  const mentions = (...words: string[]) => words.every((word) => text.includes(word));
  if (/^3m_plus$|более 3|3m\+/.test(text)) return '3m_plus';
  if (/^1[_-]3m$/.test(text) || mentions('1', '3', 'мес')) return '1_3m';
  if (/^2[_-]4w$/.test(text) || (mentions('2', '4') && /нед|week/.test(text))) return '2_4w';
  return 'none';
}

function trainingPairs(profile: unknown): OptionalPair[] {
  const preferredDays = normalizedTrainingDaysPref(profile);
  const equipment = planEquipmentToParam(firstString(profile, PATHS.equipment));
  const dayCount = preferredDays.length || firstPositiveNumber(...valuesAt(profile, PATHS.dayCount));
  return [
    ['days_per_week', equipment === 'none' || !dayCount ? DEFAULT_DAYS_PER_WEEK : clamp(dayCount, 1, 7)],
    ['experience', planExperienceToParam(firstString(profile, PATHS.experience))],
    ['equipment', equipment],
    ['training_days_pref', preferredDays.join(',') || null],
    ['returning', planReturningToParam(firstString(profile, PATHS.returning))],
  ];
}

function normalizedTrainingDaysPref(profile: unknown): number[] {
  const days = commaSeparated(firstString(profile, PATHS.preferredDays)).map(Number);
  return [...new Set(days.filter((day) => day >= 0 && day <= 6))].sort((a, b) => a - b);
}

/** Each food once: by the dietary flags, then by the words of the allergies, then the member's own list. */
export function normalizedAvoidFoods(profile: unknown, foodByAllergy = FOOD_BY_ALLERGY): string[] {
  const dietary = readRecord(readRecord(profile).dietary);
  const restricted = Object.entries(FOODS_BY_RESTRICTION).flatMap(([flag, foods]) =>
    dietary[flag] ? foods : [],
  );
  const allergenic = readList(dietary.allergies).flatMap((allergy) =>
    foodByAllergy.filter(([pattern]) => pattern.test(wording(allergy))).map(([, food]) => food),
  );
  const own = firstPresentAt(profile, PATHS.avoidFoods);
  const disliked = typeof own === 'string' ? commaSeparated(own) : readList(own).map(cleanString);
  return [...new Set([...restricted, ...allergenic, ...disliked.filter(Boolean)])];
}

export function strengthGoalPairs(goal: PlanQueryOptions['strengthGoal']): OptionalPair[] {
  if (!goal) return [['strength_focus_enabled', false]];
  const known = goal.knows_current_level ? goal : {};
  return [
    ['strength_focus_enabled', Boolean(goal.enabled)],
    ['strength_exercise_id', cleanString(goal.exercise_id)],
    ['strength_knows_current_level', Boolean(goal.knows_current_level)],
    ['strength_current_weight_kg', known.current_weight_kg],
    ['strength_current_extra_weight_kg', known.current_extra_weight_kg],
    ['strength_current_reps', known.current_reps],
    ['strength_goal_weight_kg', goal.goal_weight_kg],
    ['strength_goal_extra_weight_kg', goal.goal_extra_weight_kg],
    ['strength_goal_reps', goal.goal_reps],
  ];
}

function firstString(profile: unknown, paths: string[]): string {
  return valuesAt(profile, paths).map(cleanString).find(Boolean) ?? '';
}

/** A section or a list is no text: "goal" is a section in new profiles and a text in old ones. */
function cleanString(value: unknown): string {
  return typeof value === 'object' ? '' : readText(value);
}

function wording(value: unknown): string {
  return cleanString(value).toLowerCase();
}

function commaSeparated(text: string): string[] {
  return text.split(',').map(readText).filter(Boolean);
}
