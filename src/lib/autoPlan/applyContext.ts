/**
 * The member's plan and profile as every accepted offer has to repeat them to the service. It crosses screens as
 * JSON, and only the plan tab sends all of it: the editor fills in what another opener has left out.
 */
export interface RemainingRebalanceApplyContext {
  user_id: string;
  /** The four family fields are null or 0 for a personal plan. */
  family_id: string | null;
  family_plan_revision: number | null;
  family_mutation_contract_version: number;
  /** As the service sent it: `normalizeFamilyDependencyFence` tells whether it is whole. */
  family_dependency_fence: unknown;
  /** Added by the editor. */
  personal_inventory_mutation_contract?: object | null;
  /** Of the personal plan, in a family too. */
  plan_id: string | null;
  /** Added by the editor. */
  base_plan_revision_id?: string | null;
  /** The week's first day, or empty. In a family it is the family's week. */
  week_key: string;
  week_index: number;
  /** From the plan tab: "gain", "cut", "recomp" or "maintain". */
  goal: string;
  /** 0 when the profile has none. */
  weight_kg: number;
  auto_week: number;
  planner: string;
  allergies: string[];
  religion: string | null;
  avoid_foods: string[];
  food_style: string;
  /** 0 when the member does not train. */
  days_per_week: number;
  experience: string;
  equipment: string;
  returning: string;
  /** Indices of week days, such as "0,2,4". */
  training_days_pref: string | null;
  training_style: unknown;
  ramp_in_weeks: unknown;
  strength_focus_enabled: boolean | null;
  strength_exercise_id: string | null;
  strength_knows_current_level: boolean | null;
  strength_current_weight_kg: number | null;
  strength_current_extra_weight_kg: number | null;
  strength_current_reps: number | null;
  strength_goal_weight_kg: number | null;
  strength_goal_extra_weight_kg: number | null;
  strength_goal_reps: number | null;
}
