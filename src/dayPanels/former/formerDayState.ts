/** What the page of a single day knows, and what follows from it. */
import { type Address, addressDay, addressText, addressWholeNumber } from '@/lib/addressValues';
import { addDays, type LocalDay, localDayAt } from '@/lib/localDay';
import type { NutritionDayLog } from '@/lib/nutrition/dayLog';
import { canonicalMealOrderIndex, canonicalMealTitle } from '@/lib/nutrition/mealSchedule';
import { type PlanDay, planDayIndex, planDayMeals, todayGetWeek } from '@/lib/plan/planDay';
import {
  firstText,
  firstTextAt,
  type JsonRecord,
  readLenientNumber,
  readList,
  readPath,
  readRecord,
  readText,
} from '@/lib/read';
import { createWatchedStore } from '@/lib/watchedStore';
import { mealSlotForMeal } from '@/plan/mealOrder';
import type { FoodChoice } from './foodChoice';

const HIGHEST = 10_000;

export interface DayAddress {
  day: number;
  section: string;
  displayDay: number | null;
  weekIndex: string;
  ymd: LocalDay | null;
}

/**
 * A missing day becomes 0, but displayDay stays null, so that derive can tell an absent number
 * from a real 0. The section is lowercased, so 'Workout' and 'workout' count as the same.
 */
export function readDayAddress(address: Address): DayAddress {
  return {
    day: addressWholeNumber(address.day, HIGHEST) ?? 0,
    section: addressText(address.section).toLowerCase(),
    displayDay: addressWholeNumber(address.displayDay, HIGHEST),
    weekIndex: addressText(address.week_index),
    ymd: addressDay(address.ymd),
  };
}

export interface ShownMeal {
  meal: JsonRecord;
  /** The place in the order shown. */
  mealIndex: number;
  slot: string;
  title: string;
  items: JsonRecord[];
}

export interface PlannedItem extends Pick<ShownMeal, 'meal' | 'mealIndex'> {
  item: JsonRecord;
  itemIndex: number;
}

/**
 * Holds what is needed to know the row again. renderMealItem compares the day, both places and
 * oldFoodId, so the panel leaves a row once it holds another food.
 */
export interface FoodReplacementTarget extends PlannedItem {
  dayIndex: number;
  oldFoodId: string;
  oldFoodName: string;
  oldGrams: number;
}

/** As typed; the figures are per 100 g. */
export const EMPTY_FORM = {
  searchText: '',
  pickedFood: null as FoodChoice | null,
  name: '',
  grams: '',
  kcal: '',
  protein: '',
  fat: '',
  carbs: '',
};
export type FoodForm = typeof EMPTY_FORM;
/**
 * The fields that take plain typed text. The search text and the picked food are kept out because
 * they depend on each other.
 */
export type TypedField = Exclude<keyof FoodForm, 'searchText' | 'pickedFood'>;

/**
 * Facts is taken from this object's type, so the casts matter: without them a field that starts as
 * null or [] could not be given its later value.
 */
const AT_FIRST = {
  profile: null as object | null,
  plan: null as JsonRecord | null,
  loading: true,
  error: '',
  isNutritionOpen: true,
  isTrainingOpen: true,

  foodReplacementTarget: null as FoodReplacementTarget | null,
  foodReplacementSearchQ: '',
  candidates: [] as FoodChoice[],
  foodReplacementSelectedFood: null as FoodChoice | null,
  foodReplacementCandidatesLoading: false,
  foodReplacementPosting: false,
  foodReplacementErr: '',

  dayLog: null as NutritionDayLog | null,
  dayLogLoading: false,
  listError: '',
  busy: false,
  /** The meal under which the form stands. */
  openSlot: null as string | null,
  formTitle: '',
  form: EMPTY_FORM,
  searchResults: [] as FoodChoice[],
  searching: false,
};

type Facts = typeof AT_FIRST & { address: DayAddress };
export type FormerDayStore = ReturnType<typeof createFormerDayStore>;
export type FormerDayState = ReturnType<FormerDayStore['get']>;

const MAX_SHOWN_CANDIDATES = 10;

export const createFormerDayStore = (address: DayAddress) =>
  createWatchedStore({ ...AT_FIRST, address }, derive);

/**
 * Adds to the stored facts what follows from them, so derived values needn't be kept in step by
 * hand. The address comes before the plan, and the plan before the profile. `??` lets a displayDay
 * of 0 win; otherwise week 2 and day 2 give 2 * 7 + 2 = 16.
 */
function derive(facts: Facts) {
  const { address, plan, profile } = facts;
  // Undefined until the plan has come, or when it has no such day. dayIndex then falls back to the
  // address.
  const day = todayGetWeek(plan)[address.day];
  return {
    ...facts,
    day,
    dayIndex: planDayIndex(day) ?? address.day,
    meals: mealsInOrder(day),
    ymd: firstText(address.ymd, readText(day?.ymd).slice(0, 10), startDate(profile, address.day)),
    dayNumber: address.displayDay ?? weekNumber(facts) * 7 + address.day,
    memberId: readText(plan?.user_id) || firstTextAt(profile, 'basic.user_id', 'user_id', 'userId'),
    foodReplacementSearchResults: shownCandidates(facts),
  };
}

/** The profile's first day stands for the plan's, when the plan's days have no dates. */
function startDate(profile: unknown, day: number): string {
  // A missing date is parsed from empty text, which gives NaN and so ends as '' below.
  const createdAt = Date.parse(readText(readPath(profile, 'meta.createdAt')));
  return Number.isFinite(createdAt) ? addDays(localDayAt(createdAt), day) : '';
}

function weekNumber({ address, plan }: Facts): number {
  // `||` passes over an empty week in the address, while the text '0' still counts as named.
  const named = address.weekIndex || (plan?.week_index ?? plan?.weekIndex);
  return readLenientNumber(named) ?? 0;
}

function mealsInOrder(day: PlanDay | undefined): ShownMeal[] {
  const meals = planDayMeals(day).map(readRecord);
  // map hands over each meal's index as well, so here a meal without a telling name gets a slot
  // from its place in the plan.
  const slots = meals.map(mealSlotForMeal);
  // Far behind the schedule's end, only the meal's own words can name its slot.
  const orderOf = (meal: JsonRecord) => canonicalMealOrderIndex(mealSlotForMeal(meal, 99), slots);
  // Sorting is stable, so meals of equal order stay as the plan has them. mealIndex is counted
  // after the sort and may differ from the meal's place in the plan.
  return meals
    .map((meal) => ({ meal, order: orderOf(meal) }))
    .sort((one, other) => one.order - other.order)
    .map(({ meal }, mealIndex) => {
      // The slot is worked out again with the final place. An unnamed meal that ends third is
      // given the slot for index 2, not the one for 99 that only served to sort it.
      const slot = mealSlotForMeal(meal, mealIndex);
      // items_full wins whenever it is an array, even an empty one; items is looked at only when
      // it is not.
      return {
        meal,
        mealIndex,
        slot,
        title: canonicalMealTitle(slot, firstText(meal.title, `Приём пищи ${mealIndex + 1}`)),
        items: readList([meal.items_full, meal.items].find(Array.isArray)).map(readRecord),
      };
    });
}

/**
 * With no target there is nothing to show, so candidates left from an earlier row stay hidden. An
 * empty search fits every food. The filter runs before the cut to ten, so a search also reaches
 * candidates beyond the first ten.
 */
function shownCandidates({ foodReplacementTarget, foodReplacementSearchQ, candidates }: Facts) {
  const wanted = foodReplacementSearchQ.trim().toLowerCase();
  const fits = ({ name, id }: FoodChoice) => [name, id].some((text) => text.toLowerCase().includes(wanted));
  return foodReplacementTarget ? candidates.filter(fits).slice(0, MAX_SHOWN_CANDIDATES) : [];
}
