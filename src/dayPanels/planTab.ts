/**
 * What the plan tab hands to the detailed day panels: its own record with its loaders (`PanelsPlanTab`, made by
 * `connectPlanTab`), and for each drawing of a day the options that the panel is a function of.
 *
 * Each panel part is made by `create…(tab)`, keeps what the member does in `tab.createState`, and gives its share of
 * the options from a function of the day.
 */
import type { ComponentType } from 'react';
import type { FamilyWeekPlan } from '@/lib/family/familyWeekClient';
import type { NutritionDayLog } from '@/lib/nutrition/dayLog';
import type { Macros, NutritionPer100 } from '@/lib/nutrition/per100';
import type { JsonRecord } from '@/lib/read';
import type { Stop } from '@/lib/watchedStore';
import type { memberPlanFields } from '@/plan/food/memberPlanFields';
import type { RefreshPlan } from '@/plan/state/planLoader';
import type { DayRow, PlanTabFacts, PlanTabState } from '@/plan/state/planTabState';
import type { FamilyTrainingPortionPreview } from './dish/familyTrainingPortion';

/** Goes back to what it was at first when another member takes the phone. */
export interface PanelState<State extends object> {
  get: () => State;
  patch: (changes: Partial<State>) => void;
  reset: () => void;
}

/** All writes of the day's food log, whichever part makes them: one runs at a time. */
export interface FoodLogWork {
  /** A food is being added or removed. */
  nutritionPosting: boolean;
  nutritionLogLoading: boolean;
  nutritionLogErr: string;
  /** `mealConfirmKey` of the meal that is being confirmed. */
  nutritionConfirmingMealKey: string | null;
}

export interface PanelsPlanTab {
  get: () => PlanTabState;
  /** Writes the tab's own facts, such as a plan or a family state that an answer has brought. */
  set: (changes: Partial<PlanTabFacts>) => void;
  /** Tells of the tab's changes and of those of every panel state. */
  subscribe: (listener: () => void) => Stop;
  /** Runs the effect now and whenever one of the inputs changes; what it returns is called before its next run. */
  watch: (inputsOf: (state: PlanTabState) => readonly unknown[], effect: () => Stop | void) => Stop;
  /** Call before the first wait; the function it returns tells whether the tab still shows the same member. */
  holdAccount: () => () => boolean;
  createState: <State extends object>(initial: State) => PanelState<State>;
  foodLogWork: PanelState<FoodLogWork>;

  /** The day that food is written to: the chosen one, else the service's today, else the phone's. */
  activeYmdForNutrition: () => string;
  /**
   * What every change of the personal plan tells the service of the member: `user_id`, `plan_id`, `week_key`,
   * `week_index`, `goal`, `weight_kg` up to the strength goal. The week's key is for request ids only.
   */
  planRequestFields: () => ReturnType<typeof memberPlanFields> & {
    user_id: string;
    week_key: string;
    week_index: number;
  };

  /** Fails when the plan cannot be loaded. After a write, pass `afterWrite`. */
  refreshPlan: RefreshPlan;
  /** Lays the queued edits over the plan and shows it. Never fails. */
  applyInstantPlanToScreen: (plan: unknown) => Promise<void>;
  /** Neither of these fails. */
  loadFamilyState: () => Promise<void>;
  loadFamilyWeekPlan: (options?: {
    compact?: boolean;
    force?: boolean;
    background?: boolean;
  }) => Promise<FamilyWeekPlan | null>;
  /** The "plan_day" list of the active day. A failure shows in `foodLogWork`. */
  reloadPlanDayLog: () => Promise<void>;
  /** All that was eaten on those days. Never fails. */
  reloadDayFoodLogs: (days: readonly string[]) => Promise<void>;
  /** Takes the log that a write was answered with, which may hold the day's other list too. */
  showPlanDayLog: (ymd: string, dayLog: unknown) => void;
  /** Opens that day's food with the meal in focus, and brings it into view. */
  openMeal: (ymd: string, mealSlot: string | null, mealIndex: number | null) => void;
}

export interface MealPlace {
  day: DayRow;
  meal: JsonRecord;
  mealIndex: number;
}

export interface NamedMeal extends MealPlace {
  mealSlot: string;
  mealTitle: string;
}

export interface MealWithItems extends NamedMeal {
  items: JsonRecord[];
}

export interface MealItemPlace extends MealPlace {
  item: JsonRecord;
  itemIndex: number;
}

/** One place of a food in the week, as the list that offers the change names it. */
export type FoodReplacementSource = JsonRecord;

/** What a press asks to replace. Without a mode it is one food of one meal, for that day only. */
export interface FoodReplacementPress extends MealItemPlace {
  mode?: 'week' | 'family_base' | 'my_family_restriction';
  dayIndex?: number;
  familySource?: FoodReplacementSource;
  familySourcesToReplace?: FoodReplacementSource[];
  myFamilyRestrictionSources?: FoodReplacementSource[];
  familyEditableGrams?: number;
  familyLockedGrams?: number;
  removalOnly?: boolean;
}

export interface FoodReplacementTarget extends FoodReplacementPress {
  /** The food on the row, which may itself stand in for another. */
  oldVisibleFoodId: string;
  /** The food that was planned at first. */
  oldFoodId: string;
  oldFoodName: string;
  oldGrams: number;
}

export interface FoodReplacementCandidate {
  id: string;
  food_id?: string;
  name: string;
  per100: NutritionPer100 | null;
  /** As the service sent it. */
  raw: JsonRecord;
  replacementVariantId?: string;
  replacementKind?: 'variant';
  suggestedGrams?: number;
  suggestedMacros?: Macros;
}

/** As the service sent it. It travels to the recipe's screen as JSON. */
export type DishCandidate = JsonRecord;

export interface MealDishAdvice {
  loading: boolean;
  error: string | null;
  /** The meal's foods when the advice was asked for. */
  signature: string;
  advice: JsonRecord | null;
}

export interface DayOptions {
  /** A day of the coming week: nothing can be changed. */
  readOnly: boolean;
  /** The service's today; empty before the first plan. */
  confirmableYmd: string;
  /** The "plan_day" list of this very day. */
  nutritionLog: NutritionDayLog | null;
  /** All that was eaten on this day. */
  actualNutritionLog: NutritionDayLog | null;
  focusMealSlot: string | null;
  focusMealIndex: number | null;
  remainingDayShadow: JsonRecord | null;
  onSelectMealTab?: (tab: { mealIndex: number; mealSlot: string }) => void;
  onOpenSupply?: (item: JsonRecord, day: DayRow) => void;
  onEditMealItemGrams?: (place: MealItemPlace & NamedMeal) => void;
  onRemoveNutritionItem?: (itemId: string) => void;
}

export interface ConfirmationOptions {
  onConfirmMeal?: (meal: MealWithItems) => void;
  onOpenMealDetail?: (meal: MealWithItems & { initialFoodKey?: string; initialItemIndex?: number }) => void;
}

export interface DishOptions {
  mealDishAdviceByKey: Readonly<Record<string, MealDishAdvice>>;
  onSuggestDishForMeal?: (meal: MealWithItems & { adviceKey: string }) => void;
  onOpenRecipe?: (candidate: DishCandidate) => void;
  onDismissDishAdvice?: (adviceKey: string) => void;
  recipePatchContractForMeal?: (meal: MealPlace) => JsonRecord | null;
  recipePatchPostingId: string | null;
  onApplyRecipePatch?: (contract: JsonRecord) => void;
  remainingMealRebalancePostingId: string | null;
  onApplyRemainingMealRebalance?: (contract: JsonRecord) => void;
  familyTrainingMemberPortionPreviewForMeal?: (meal: MealPlace) => FamilyTrainingPortionPreview | null;
  familyTrainingMemberPortionPostingKey: string | null;
  onApplyFamilyTrainingMemberPortion?: (preview: FamilyTrainingPortionPreview) => void;
}

/** The foods that may stand in for another, and the one chosen among them. */
export interface ReplacementChoice<Food> {
  foodReplacementCandidatesLoading: boolean;
  foodReplacementSearchQ: string;
  foodReplacementSearchResults: readonly Food[];
  foodReplacementSelectedFood: Food | null;
  foodReplacementPosting: boolean;
  foodReplacementErr: string;
  onSearchChange?: (text: string) => void;
  onSelectReplacement?: (food: Food) => void;
  onSubmitReplacement?: (food: Food) => void;
  onCancelReplacement?: () => void;
}

export interface ReplacementOptions extends ReplacementChoice<FoodReplacementCandidate> {
  foodReplacementTarget: FoodReplacementTarget | null;
  onReplaceFood?: (press: FoodReplacementPress) => void;
}

/** The form's fields are its own: the panel only has to know for which meal it is open. */
export interface AddFoodOptions {
  openAddNutrition: boolean;
  activeAddNutritionMealSlot: string;
  onOpenAddNutrition?: (meal: NamedMeal) => void;
}

/** What other parts draw inside a meal's card, so that the card needs none of them to stand. */
export interface MealCardParts {
  /** In place of the opener, while the form is open for this meal. */
  AddFoodForm?: ComponentType<{ meal: NamedMeal }>;
  DishAdvice?: ComponentType<{
    advice: MealDishAdvice | null;
    onOpenRecipe?: (candidate: DishCandidate) => void;
    onDismiss: () => void;
    contract: JsonRecord | null;
    isApplying: boolean;
    isApplied: boolean;
    onApplyRecipePatch?: (contract: JsonRecord) => void;
  }>;
  FamilyTrainingPortion?: ComponentType<{
    preview: FamilyTrainingPortionPreview;
    isApplying: boolean;
    onApply?: (preview: FamilyTrainingPortionPreview) => void;
  }>;
}

export type ExpandedFoodPanelOptions = DayOptions &
  FoodLogWork &
  ConfirmationOptions &
  DishOptions &
  ReplacementOptions &
  AddFoodOptions & { parts: MealCardParts };
