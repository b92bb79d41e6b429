import type { NutritionDayLog } from '@/lib/nutrition/dayLog';
import type { NutritionFood } from '@/lib/nutrition/libraryFood';
import type { MealScheduleEntry } from '@/lib/nutrition/mealSchedule';
import type { Macros } from '@/lib/nutrition/per100';
import type { FoodGroup } from '@/lib/nutrition/readyFoods';
import type { JsonRecord } from '@/lib/read';
import type { DayMeals } from '../draft/dayDrafts';
import type { AutoPlanDraftItem, DraftItems, DraftsBySlot } from '../draft/draftItem';
import type { ManualFields } from '../draft/newItems';

/** `AutoPlanRouteParams` as the router delivers them. One editor lives for one route. */
export type EditorRoute = Readonly<Record<string, string | string[] | undefined>>;

export interface AddSheet {
  visible: boolean;
  mode: 'search' | 'manual';
  query: string;
  results: readonly NutritionFood[];
  groups: readonly FoodGroup[];
  searching: boolean;
  errorText: string;
  chosenFood: NutritionFood | null;
  gramsText: string;
}

interface ReplacementSheet {
  source: AutoPlanDraftItem;
  candidates: DraftItems;
  chosen: AutoPlanDraftItem | null;
  note: string;
  loading: boolean;
}

/** What the editor holds. Everything else follows from it. */
export interface EditorFacts {
  isFocused: boolean;
  /** The signed-in member, whoever the hand-off names. Empty for the first moment. */
  currentUserId: string;
  storedSnapshot: JsonRecord | null;
  snapshotLoading: boolean;

  selectedSlot: string;
  /** The profile's, for a hand-off without the day's meals. */
  heldSchedule: readonly MealScheduleEntry[];
  /** A slot without an entry shows what was handed over. */
  slotDrafts: DraftsBySlot;
  /** Of the editor and the ration builder together. */
  dayLog: NutritionDayLog | null;
  loadedTargets: Macros | null;

  /** Null until loaded. From then on it beats the hand-off, also when it holds nothing. */
  loadedOffers: { contract: JsonRecord | null; hint: JsonRecord | null } | null;
  loadedApplyContext: JsonRecord | null;
  /** The offer is hidden. */
  rebalanceApplied: boolean;
  inventoryApplied: boolean;
  rebalanceApplying: boolean;
  inventoryApplying: boolean;
  outboxReconciled: boolean;

  /** The food log is being written. No edit is taken meanwhile. */
  saving: boolean;
  refreshing: boolean;
  addSheet: AddSheet;
  manualFields: ManualFields;
  /** Null while closed. */
  replacementSheet: ReplacementSheet | null;
}

/** Field by field the route's, else the stored snapshot's. */
export interface HandedInputs {
  snapshotKey: string;
  /** Empty when unknown. */
  ymd: string;
  familyPlan: boolean;
  openedSlot: string;
  openedTitle: string;
  openedTargetKcal: number | null;
  openedItems: DraftItems;
  dayMeals: DayMeals;
  /** Items or day meals were handed over, readable or not. */
  hasHandOff: boolean;
  routeDayTargets: Macros | null;
  handedContract: JsonRecord | null;
  handedApplyContext: JsonRecord | null;
  handedHint: JsonRecord | null;
}

export interface MealState {
  mealTitle: string;
  mealTargetKcal: number;
  mealSchedule: readonly MealScheduleEntry[];
  routeDraft: DraftItems;
  confirmedSlots: ReadonlySet<string>;
  confirmedInPlanner: boolean;
  confirmedInBuilder: boolean;
  slotConfirmed: boolean;
  editable: boolean;
  shownItems: DraftItems;
  activeItems: DraftItems;
  hasChanges: boolean;
  mealTotals: Macros;
  /** Titles. */
  otherOpenMeals: readonly string[];
  recountCardShown: boolean;
}

/** What the day's macro tank shows. */
export interface DayTank {
  /** Null while the day's log is unknown. */
  confirmedTotals: Macros | null;
  previewTotals: Macros;
  /** All 0 while unknown. */
  targets: Macros;
  contextLabel: string;
  mode: 'actual' | 'forecast';
}

/** The loaded value once there is one, else the handed one. */
export interface PlanContracts {
  rebalanceContract: JsonRecord | null;
  /** Its `user_id` may be the family head's: act for `activeUserId()`. */
  applyContext: JsonRecord | null;
  remainingDayHint: JsonRecord | null;
  patchId: string;
  previewId: string;
  familyMode: boolean;
}

/** Lists and records keep their identity for as long as they have not changed. */
export interface EditorState extends EditorFacts, HandedInputs, MealState, PlanContracts {
  tank: DayTank;
  manualPreview: AutoPlanDraftItem | null;
  addCandidate: AutoPlanDraftItem | null;
}

/** None of them fails: a failure ends in an alert. */
export interface EditorActions {
  refreshScreen(): Promise<void>;
  openMealSlot(slot: string): void;
  confirmDraft(): Promise<void>;
  removeDraftItem(item: AutoPlanDraftItem): Promise<void>;
  restoreDraftItem(itemId: string): void;
  showManualConfirmationLock(): void;

  openAddSheet(): void;
  setAddMode(mode: AddSheet['mode']): void;
  setSearchQuery(query: string): void;
  setSearchGrams(gramsText: string): void;
  setManualField(field: keyof ManualFields, text: string): void;
  selectSearchFood(food: NutritionFood): void;
  applyAddProduct(): Promise<void>;
  clearAddSheet(): void;

  openReplacementSheet(item: AutoPlanDraftItem): void;
  chooseReplacement(candidate: AutoPlanDraftItem): void;
  applyReplacement(): Promise<void>;
  clearReplacement(): void;

  openMealDetailForItem(item: AutoPlanDraftItem): void;
  openRationBuilder(): void;
  openSupplyForItem(item: AutoPlanDraftItem): void;
}
