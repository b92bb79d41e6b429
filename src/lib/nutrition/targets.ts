/*
 * Finds what a member should eat in a day, or works it out. Ready targets are looked for in the
 * plan first and in the profile next. Without them, energy comes from basal need × activity ×
 * goal, protein and fat from body weight, and carbs from the energy left over. Resolving never
 * gives null, because missing body data run into the lower limits. Nothing is stored or changed,
 * so the calls may come in any order.
 */
import { clamp } from '../numbers';
import {
  firstPresent,
  isRecord,
  type JsonRecord,
  readLenientNumber,
  readList,
  readPath,
  readRecord,
  readText,
} from '../read';
import type { Macros } from './per100';

/** What to eat in a day. `calories` repeats `kcal` for readers that know only that name. */
export type NutritionTargets = Macros & { calories: number };

/**
 * Order is precedence: a revision's targets win over the plan's own, and the nested daily form is
 * tried before its parent.
 */
const TARGET_PATHS = [
  'plan_revision.nutrition_targets.daily',
  'nutrition_targets.daily',
  'targets_per_day',
  'nutrition_targets',
  'nutrition.targets',
  'daily_targets',
  'day_targets',
  'targets',
  'plan_targets',
  'week_plan.targets',
  'week_plan.daily_targets',
];
const FIRST_DAY_TARGET_PATHS = ['nutrition_targets.daily', 'nutrition_targets', 'targets', 'day_targets'];

// "рњ" is "М" in profiles whose UTF-8 was once read as Windows-1251.
const MALE = ['м', 'm', 'male', 'рњ'];
const CUTTING = /пох|суш/;
const RECOMPOSITION = /рекомп|recomp/;

/**
 * Rows are tried from the top and the first match wins, so a text that fits several takes the
 * upper factor. The patterns are lower case because factorOf lowers the text.
 */
type Factors = [wording: RegExp, factor: number][];

const FACTOR_BY_EXPERIENCE: Factors = [
  [/нович/, 1.45],
  [/1[–-]2/, 1.5],
  [/3[–-]5/, 1.55],
  [/5\+/, 1.6],
];
const FACTOR_BY_ACTIVITY: Factors = [
  [/сид|кабинет|офис/, 1.25],
  [/низ/, 1.35],
  [/сред/, 1.5],
  [/выс/, 1.65],
];
const ENERGY_SHARE_BY_GOAL: Factors = [
  [CUTTING, 0.85],
  [/набор/, 1.1],
  [RECOMPOSITION, 0.97],
];

/** The day's targets: the plan's, else the profile's, else calculated from the member's body. */
export function resolveNutritionTargets(
  profile: unknown,
  plan: unknown,
  bodyFatPercent?: unknown,
  ymd?: string | null,
): NutritionTargets {
  return (
    extractNutritionTargets(plan, ymd) ??
    extractNutritionTargets(profile) ??
    calcNutritionTargets(profile, bodyFatPercent)
  );
}

/** The first targets in a plan or profile whose four values are all above 0. */
export function extractNutritionTargets(source: unknown, ymd?: string | null): NutritionTargets | null {
  const [firstDay] = readList(readPath(source, 'week_plan.days'));
  const candidates = [
    manualNutritionTargets(source, ymd),
    ...TARGET_PATHS.map((path) => readPath(source, path)),
    ...FIRST_DAY_TARGET_PATHS.map((path) => readPath(firstDay, path)),
    source,
  ];
  // A candidate with one value missing is passed over whole; values from different places are not
  // mixed.
  return candidates.map(targetFromObject).find(Boolean) ?? null;
}

/** What the member set for the day by hand, as a personal plan carries it. A trainer's targets are not theirs. */
export function manualNutritionTargets(source: unknown, ymd?: string | null): JsonRecord | null {
  const plan = readRecord(source);
  if (plan.family_effective_context || plan.family_id) return null;

  // A timestamp such as 2025-01-06T08:00 is cut to its date; without a day, the plan's own server
  // date is used.
  const day = readText(ymd || plan.server_today_ymd).slice(0, 10);
  if (!/^\d{4}-\d{2}-\d{2}$/.test(day)) return null;

  const manual = readRecord(plan.manual_nutrition_targets);
  // The comparison is strict: the number 42 does not match the text '42', and two absent ids are
  // refused by the middle check.
  if (manual.version !== 1 || !plan.user_id || plan.user_id !== manual.user_id) return null;

  const entry = readRecord(readRecord(manual.days)[day]);
  return entry.source !== 'trainer' && isRecord(entry.daily) ? entry.daily : null;
}

export function calcNutritionTargets(profile: unknown, bodyFatPercent?: unknown): NutritionTargets {
  const goal = getNutritionGoalStr(profile).toLowerCase();
  const weightKg = readAmount(getNutritionBasic(profile).weight);
  const dailyEnergy = nutritionMifflin(profile) * nutritionActivityMultiplier(profile);

  // An unrecognised goal leaves the energy as it is. The limits apply after the goal's share: 1037
  // kcal in a cut becomes 1400.
  const energy = clamp(dailyEnergy * (factorOf(goal, ENERGY_SHARE_BY_GOAL) ?? 1), 1400, 4200);
  const protein = clamp(leanMassKg(weightKg, bodyFatPercent) * (RECOMPOSITION.test(goal) ? 2.1 : 2), 90, 220);
  const fat = clamp(weightKg * 0.9, 45, 110);
  // Needs the limited but unrounded energy, protein and fat: (1400 - 4 × 90 - 9 × 45) / 4 =
  // 158.75, rounded to 159 below.
  const carbs = clamp((energy - 4 * protein - 9 * fat) / 4, 80, 650);

  const kcal = Math.round(energy);
  return {
    kcal,
    calories: kcal,
    protein: Math.round(protein),
    fat: Math.round(fat),
    carbs: Math.round(carbs),
  };
}

/** Basal energy in kcal a day, by the Mifflin-St Jeor equation. */
export function nutritionMifflin(profile: unknown): number {
  const { gender, age, height, weight } = getNutritionBasic(profile);
  // A gender not listed, an empty one included, gets the female term.
  const genderTerm = MALE.includes(readText(gender).toLowerCase()) ? 5 : -161;
  return 10 * readAmount(weight) + 6.25 * readAmount(height) - 5 * readAmount(age) + genderTerm;
}

export function nutritionActivityMultiplier(profile: unknown): number {
  const { version, experience, goal } = readRecord(profile);
  if (version !== 2) return factorOf(experience, FACTOR_BY_EXPERIENCE) ?? 1.45;
  const isCutting = CUTTING.test(getNutritionGoalStr(profile).toLowerCase());
  // Without a recognised activity, a cut assumes the lower factor.
  return factorOf(readRecord(goal).activity, FACTOR_BY_ACTIVITY) ?? (isCutting ? 1.25 : 1.35);
}

/** Gender, age, height and weight, which profiles before version 2 keep at their top level. */
export function getNutritionBasic(profile: unknown): JsonRecord {
  const { version, basic, gender, age, height, weight } = readRecord(profile);
  return version === 2 && isRecord(basic) ? basic : { gender, age, height, weight };
}

export function getNutritionGoalStr(profile: unknown): string {
  const { goal } = readRecord(profile);
  const text = isRecord(goal) ? goal.goal : goal;
  return typeof text === 'string' ? text : '';
}

function targetFromObject(candidate: unknown): NutritionTargets | null {
  // The first name present decides, so a kcal of 0 is not made good by calories.
  const amount = (...names: string[]) => readAmount(firstPresent(candidate, names));
  const kcal = amount('kcal', 'calories', 'kcal_from_macros', 'daily_kcal', 'target_kcal');
  const targets = {
    kcal,
    calories: kcal,
    protein: amount('protein', 'protein_g', 'p', 'target_protein'),
    fat: amount('fat', 'fat_g', 'f', 'target_fat'),
    carbs: amount('carbs', 'carb', 'carbs_g', 'carb_g', 'c', 'target_carbs'),
  };
  return Object.values(targets).every((value) => value > 0) ? targets : null;
}

/**
 * Takes a finite number alone; a text leaves the full weight. The share is held between 5 and 45
 * percent: 90 kg at 60 gives 90 × 0.55 = 49.5 kg.
 */
function leanMassKg(weightKg: number, bodyFatPercent: unknown): number {
  if (typeof bodyFatPercent !== 'number' || !Number.isFinite(bodyFatPercent)) return weightKg;
  return weightKg * (1 - clamp(bodyFatPercent, 5, 45) / 100);
}

function factorOf(value: unknown, factors: Factors): number | undefined {
  const text = readText(value).toLowerCase();
  return factors.find(([wording]) => wording.test(text))?.[1];
}

function readAmount(value: unknown): number {
  return readLenientNumber(value) ?? 0;
}
