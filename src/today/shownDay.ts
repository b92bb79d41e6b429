import type { NutritionDayLog } from '@/lib/nutrition/dayLog';
import type { Macros } from '@/lib/nutrition/per100';
import type { PlanDay } from '@/lib/plan/planDay';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import type { NutritionSummary } from './todayNutrition';

/** The day as the screen has it; what it opens is opened on exactly this. */
export interface ShownDay {
  userId: string;
  ymd: string;
  plan: PlanPayload | null;
  todayDay: PlanDay | null;
  planDayNumber: number | null;
  nutritionSummary: NutritionSummary;
  macroTargets: Macros;
  log: NutritionDayLog | null;
}
