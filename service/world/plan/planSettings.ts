import { clamp } from '@/lib/numbers';
import { dietAvoiding, type Diet } from '../foods/diet';
import type { Macros } from '../foods/food';
import type { Profile } from '../profile';

const GOALS = {
  Похудение: 'cut',
  'Рекомпозиция тела': 'recomp',
  'Набор массы': 'gain',
  Поддержание: 'maintain',
} as const;

const EXPERIENCES = {
  'Опыта нет': 'beginner',
  'Новичок (1–2 года)': 'beginner',
  'Средний (3–5 лет)': 'intermediate',
  'Опытный (5+ лет)': 'advanced',
} as const;

const EQUIPMENT = { gym_basic: 'gym', home_basic: 'home_basic', none: 'none' } as const;

const FLAG_AVOIDS = [
  ['glutenFree', 'gluten'],
  ['lactoseFree', 'dairy'],
  ['vegetarian', 'vegetarian'],
  ['noPork', 'pork'],
  ['halal', 'pork'],
  ['kosher', 'pork seafood'],
] as const;

const USUAL_TRAINING_DAYS = [0, 2, 4];
const ENERGY_FACTORS = { cut: 0.82, recomp: 0.94, maintain: 1, gain: 1.1 };
const PROTEIN_PER_KG = { cut: 1.9, recomp: 2, maintain: 1.8, gain: 2.1 };
const FAT_SHARE = 0.3;

export interface MenuSettings {
  mealsPerDay: 2 | 3 | 4 | 5;
  diet: Diet;
  targets: Macros;
}

/** Everything a plan is built from. It comes from the stored profile alone, never from a request. */
export interface PlanSettings extends MenuSettings {
  goal: (typeof GOALS)[keyof typeof GOALS];
  experience: (typeof EXPERIENCES)[keyof typeof EXPERIENCES];
  equipment: (typeof EQUIPMENT)[keyof typeof EQUIPMENT];
  returning: NonNullable<Profile['goal']['returning']>;
  weightKg: number;
  isMale: boolean;
  /** Day indices of the plan week, ascending. */
  trainingDays: number[];
  eatsIn8Hours: boolean;
}

function readTrainingDays(preference: string | null): number[] {
  const named = preference?.split(',').map((piece) => piece.trim());
  const days = [0, 1, 2, 3, 4, 5, 6].filter((day) => named?.includes(String(day)));
  return days.length > 0 ? days : USUAL_TRAINING_DAYS;
}

/** The share of energy that protein can reach with ordinary helpings of what the diet leaves. */
function highestProteinShare({ ingredients }: Diet): number {
  if (!ingredients.includes('meat')) return 0.29;
  if (!ingredients.includes('dairy')) return 0.21;
  return ingredients.includes('soy') ? 0.15 : 0.18;
}

function dailyTargets(basic: Profile['basic'], plan: Omit<PlanSettings, 'targets'>): Macros {
  const heightCm = basic.height || 170;
  const restingKcal = 10 * plan.weightKg + 6.25 * heightCm - 5 * (basic.age || 35) + (plan.isMale ? 5 : -161);
  const activity = 1.3 + (plan.equipment === 'none' ? 0 : 0.04 * Math.min(plan.trainingDays.length, 5));
  const kcal = 10 * Math.round(clamp(restingKcal * activity * ENERGY_FACTORS[plan.goal], 1400, 3800) / 10);
  const proteinKcal = clamp(
    4 * PROTEIN_PER_KG[plan.goal] * plan.weightKg,
    0.22 * kcal,
    highestProteinShare(plan.diet) * kcal,
  );
  const protein = Math.round(proteinKcal / 4);
  const fat = Math.round((FAT_SHARE * kcal) / 9);
  return { kcal, protein, fat, carbs: Math.round((kcal - 4 * protein - 9 * fat) / 4) };
}

/** Null without a weight: there is no plan then. */
export function planSettingsOf(profile: Profile | null): PlanSettings | null {
  const weightKg = profile?.basic.weight ?? 0;
  if (!profile || weightKg <= 0) return null;
  const { basic, goal, dietary, nutrition_preferences: eating } = profile;
  const flagged = FLAG_AVOIDS.filter(([flag]) => dietary[flag]).map(([, avoided]) => avoided);
  const plan = {
    goal: GOALS[goal.goal || 'Поддержание'],
    experience: EXPERIENCES[goal.experience || 'Опыта нет'],
    equipment: EQUIPMENT[goal.equipment ?? 'home_basic'],
    returning: goal.returning ?? 'none',
    weightKg,
    isMale: basic.gender === 'М',
    trainingDays: readTrainingDays(goal.training_days_pref),
    mealsPerDay: eating.meals_per_day,
    eatsIn8Hours: eating.eating_window === '16_8',
    diet: dietAvoiding([...flagged, ...dietary.allergies]),
  };
  return { ...plan, targets: dailyTargets(basic, plan) };
}
