/** What the builder knows, and what follows from it. */
import { memoize } from '@/lib/memoize';
import { confirmedItemsOf, isConfirmedNutritionLogItem, type NutritionDayLog } from '@/lib/nutrition/dayLog';
import type { NutritionFood } from '@/lib/nutrition/libraryFood';
import { macrosBy, sumMacros } from '@/lib/nutrition/macros';
import {
  alignMealSlotToSchedule,
  FOUR_MEAL_SCHEDULE,
  type MealScheduleEntry,
} from '@/lib/nutrition/mealSchedule';
import type { Macros } from '@/lib/nutrition/per100';
import type { FoodGroup } from '@/lib/nutrition/readyFoods';
import type { JsonRecord } from '@/lib/read';
import { createWatchedStore } from '@/lib/watchedStore';
import type { SupplyQuotaState } from '../advice/supplyQuotas';
import type { NutritionTip } from '../advice/tipsClient';
import type { CoachedRationContext } from '../coachedRationContext';
import { previewPortion } from '../diary/dayLogChanges';
import { emptyTotals, sumItems } from '../values/foodValues';
import { getMealSlot, isMealConfirmed, itemsOf } from '../values/mealSlots';
import { type AddForm, EMPTY_FORM, readForm } from './addForm';

const DEFAULT_TARGETS: Macros = { kcal: 2300, protein: 160, fat: 70, carbs: 260 };
const NO_TARGETS = emptyTotals();

export interface FoodHits {
  foods: NutritionFood[];
  groups: FoodGroup[];
  /** Why nothing could be searched. */
  failure?: string;
}
export const NO_HITS: FoodHits = { foods: [], groups: [] };

export interface Failure {
  of: 'load' | 'write';
  /** Says in plain words what `text` says in a client's. Else empty. */
  title: string;
  text: string;
  /** The day to open first. */
  waitingDay?: string;
}

interface Facts {
  coached: CoachedRationContext | undefined;
  ymd: string;
  /** Empty until it is known whose day this is. */
  userId: string;
  profile: object;
  /** Null while the defaults stand in. */
  planTargets: Macros | null;
  areTargetsEstimated: boolean;
  schedule: readonly MealScheduleEntry[];
  /** The builder's own rows, in the order shown. */
  rationLog: NutritionDayLog | null;
  /** With the plan's rows. Null while it is unknown what the day holds. */
  dayLog: NutritionDayLog | null;
  /** Shown while it is being saved. */
  newPortion: { item: JsonRecord; grams: number } | null;
  /** Stays as it was asked for: a schedule that comes later may have that meal. */
  wantedSlot: string;
  loading: boolean;
  refreshing: boolean;
  busy: boolean;
  confirmingSlot: string | null;
  error: Failure | null;
  isAdding: boolean;
  form: AddForm;
  /** Null while a search is under way. */
  hits: FoodHits | null;
  quotas: SupplyQuotaState | null;
  tip: NutritionTip | null;
  tipLoading: boolean;
}

export interface RationMeal extends MealScheduleEntry {
  items: JsonRecord[];
  isConfirmed: boolean;
}

const NO_MEAL: RationMeal = { slot: 'breakfast', title: 'Завтрак', items: [], isConfirmed: false };

export interface RationDay {
  meals: RationMeal[];
  confirmedItems: JsonRecord[];
  /** Of the confirmed food. */
  totals: Macros;
  targets: Macros;
  remaining: Macros;
  over: Macros;
}

function dayOf(
  rationLog: NutritionDayLog | null,
  dayLog: NutritionDayLog | null,
  newPortion: Facts['newPortion'],
  schedule: Facts['schedule'],
  targets: Macros,
  isCoached: boolean,
): RationDay {
  const [ration, whole] = [rationLog, dayLog].map((log) =>
    newPortion ? previewPortion(log, newPortion.item, newPortion.grams) : log,
  );
  const slots = schedule.map(({ slot }) => slot);
  const meals = schedule.map(({ slot, title }) => {
    const items = itemsOf(ration).filter(
      (item) => alignMealSlotToSchedule(getMealSlot(item, isCoached), slots) === slot,
    );
    return {
      slot,
      title,
      items,
      isConfirmed: items.some(isConfirmedNutritionLogItem) || isMealConfirmed(whole, slot, isCoached),
    };
  });
  const confirmedItems = confirmedItemsOf(whole);
  const totals = sumItems(confirmedItems);
  const remaining = macrosBy((name) => Math.max(0, targets[name] - totals[name]));
  const over = macrosBy((name) => Math.max(0, totals[name] - targets[name]));
  return { meals, confirmedItems, totals, targets, remaining, over };
}

/** The day as it would be with the open meal confirmed, the form's food included. */
function forecastOf(
  { totals }: RationDay,
  meal: RationMeal,
  editedItem: JsonRecord | null,
  typed: Macros | null,
): Macros {
  if (meal.isConfirmed) return totals;
  const waiting = meal.items.filter((item) => !editedItem || item.id !== editedItem.id);
  return sumMacros([totals, sumItems(waiting), typed ?? emptyTotals()]);
}

export type RationStore = ReturnType<typeof createRationStore>;
export type RationState = ReturnType<RationStore['get']>;

export function createRationStore(opening: Pick<Facts, 'coached' | 'ymd' | 'wantedSlot'>) {
  const kept = { day: memoize(dayOf), reading: memoize(readForm), forecast: memoize(forecastOf) };

  function derive(facts: Facts) {
    const { coached, schedule, form } = facts;
    const targets = coached ? (coached.targets ?? NO_TARGETS) : (facts.planTargets ?? DEFAULT_TARGETS);
    const day = kept.day(facts.rationLog, facts.dayLog, facts.newPortion, schedule, targets, !!coached);
    const slot = alignMealSlotToSchedule(
      facts.wantedSlot,
      schedule.map((entry) => entry.slot),
    );
    const meal = day.meals.find((each) => each.slot === slot) ?? day.meals[0] ?? NO_MEAL;
    const reading = kept.reading(form);
    const forecast = facts.isAdding
      ? kept.forecast(day, meal, form.editedItem, reading.preview)
      : kept.forecast(day, meal, null, null);
    return { ...facts, day, meal, reading, forecast };
  }

  const initial: Facts = {
    ...opening,
    userId: '',
    profile: {},
    planTargets: null,
    areTargetsEstimated: true,
    schedule: FOUR_MEAL_SCHEDULE,
    rationLog: null,
    dayLog: null,
    newPortion: null,
    loading: true,
    refreshing: false,
    busy: false,
    confirmingSlot: null,
    error: null,
    isAdding: false,
    form: EMPTY_FORM,
    hits: NO_HITS,
    quotas: null,
    tip: null,
    tipLoading: false,
  };
  return createWatchedStore(initial, derive);
}
