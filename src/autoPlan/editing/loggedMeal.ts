/**
 * Writes to one meal of the food log. An edit of a confirmed meal takes up to three requests, and an addition has
 * no id by which the service could tell a repeat. So after a failure only the log can say what is left to do.
 */
import { NUTRITION_LOG_SCOPE_PLAN_DAY } from '@/lib/nutrition/dayLog';
import {
  addNutritionLogItem,
  confirmNutritionMeal,
  deleteNutritionLogItem,
} from '@/lib/nutrition/dayLogClient';
import { isConfirmedNutritionItem } from '@/lib/nutrition/loggedItems';
import { type JsonRecord, readRecord, readRecords } from '@/lib/read';
import {
  confirmedDraftItemsForSlot,
  draftFromLogItem,
  isInSlot,
  isPlanDayItem,
} from '../draft/confirmedItems';
import { type AutoPlanDraftItem, findAgain, isSamePortion } from '../draft/draftItem';
import { per100ForDraftItem } from '../draft/draftMacros';
import type { EditorCore } from '../state/editorCore';

export interface LoggedMeal {
  userId: string;
  ymd: string;
  slot: string;
}

/** With both it is a replacement. */
export interface MealEdit {
  remove?: AutoPlanDraftItem;
  add?: AutoPlanDraftItem;
}

interface Attempt extends MealEdit {
  meal: LoggedMeal;
  /** What the meal held before; any other item is this attempt's work. */
  knownIds: string[];
}

const placeOf = ({ userId, ymd }: LoggedMeal) =>
  ({ user_id: userId, ymd, list_scope: NUTRITION_LOG_SCOPE_PLAN_DAY }) as const;

/** Without items, the meal is confirmed as it stands in the log. */
export function sendConfirmation(meal: LoggedMeal, items_snapshot?: readonly object[]) {
  const request_id = ['meal_confirm', meal.userId, meal.ymd, meal.slot].join(':');
  return confirmNutritionMeal({ ...placeOf(meal), meal_slot: meal.slot, items_snapshot, request_id });
}

function sendAddition(meal: LoggedMeal, item: AutoPlanDraftItem) {
  return addNutritionLogItem({
    ...placeOf(meal),
    food_id: item.food_id || null,
    name: item.name,
    variant_id: item.variant_id || null,
    grams: item.grams,
    source: item.source || 'plan_day_fact_edit',
    meal_slot: meal.slot,
    note: item.note || null,
    per100_override: per100ForDraftItem(item),
  });
}

/** Confirmed or not. */
function itemsOf(dayLog: unknown, { slot }: LoggedMeal) {
  return readRecords(readRecord(dayLog).items)
    .filter((item) => isPlanDayItem(item) && isInSlot(item, slot))
    .map((item, position) => ({
      ...draftFromLogItem(item, slot, position),
      isConfirmed: isConfirmedNutritionItem(item),
    }));
}

const isSameItem = (one?: AutoPlanDraftItem, other?: AutoPlanDraftItem) =>
  one && other ? isSamePortion(one, other) : one === other;

/** Asking again would get the same answer. */
function isRefusedForGood(error: unknown): boolean {
  return [400, 403, 404, 409, 422].some((status) => status === readRecord(error).status);
}

export type ConfirmedMealEditor = ReturnType<typeof createConfirmedMealEditor>;

/** One call at a time. */
export function createConfirmedMealEditor(editor: EditorCore) {
  /** Failed on the way, and the log has not yet been brought to its state before or after. */
  let unsettled: Attempt | null = null;

  async function refreshConfirmedMealFact(meal: LoggedMeal) {
    editor.showDayLog((await sendConfirmation(meal)).day_log);
  }

  /** Sends only what the log lacks: an earlier try, also one of an earlier visit, may have got halfway. */
  async function addConfirmedFactItem(attempt: Attempt, item: AutoPlanDraftItem, dayLog: JsonRecord | null) {
    const arrived = findArrived(attempt, item, dayLog);
    if (!arrived) await sendAddition(attempt.meal, item);
    if (!arrived?.isConfirmed) await refreshConfirmedMealFact(attempt.meal);
  }

  function findArrived({ meal, knownIds }: Attempt, item: AutoPlanDraftItem, dayLog: JsonRecord | null) {
    return itemsOf(dayLog, meal).find(
      (logged) => !knownIds.includes(logged.id) && isSamePortion(logged, item),
    );
  }

  async function send(attempt: Attempt) {
    const { meal, remove, add } = attempt;
    if (remove) await deleteNutritionLogItem({ ...placeOf(meal), item_id: remove.id });
    if (add) await addConfirmedFactItem(attempt, add, editor.get().dayLog);
    else await editor.refreshFullDayFact(meal.userId);
  }

  /** Completes an edit whose food has arrived, and undoes a replacement that only took away. True when it stands. */
  async function mend(attempt: Attempt): Promise<boolean> {
    const { meal, remove, add } = attempt;
    const dayLog = await editor.refreshFullDayFact(meal.userId);
    const isGone = !itemsOf(dayLog, meal).some(({ id }) => id === remove?.id);
    if (!add) return isGone;

    const hasArrived = findArrived(attempt, add, dayLog) !== undefined;
    if (hasArrived) await addConfirmedFactItem(attempt, add, dayLog);
    else if (remove && isGone) await addConfirmedFactItem(attempt, remove, dayLog);
    return hasArrived;
  }

  /** Gives the unsettled edit if it has turned out to stand. Fails while the service cannot be reached. */
  async function settle(): Promise<Attempt | null> {
    const attempt = unsettled;
    if (!attempt) return null;
    try {
      const stands = await mend(attempt);
      unsettled = null;
      return stands ? attempt : null;
    } catch (error) {
      if (isRefusedForGood(error)) unsettled = null;
      throw error;
    }
  }

  /** Fails unless the edit stands in the log. After a failure it may be tried again, and then counts once. */
  async function edit(meal: LoggedMeal, { remove, add }: MealEdit) {
    const earlier = await settle();
    if (
      earlier?.meal.slot === meal.slot &&
      isSameItem(earlier.remove, remove) &&
      isSameItem(earlier.add, add)
    )
      return;

    const shown = confirmedDraftItemsForSlot(editor.get().dayLog, meal.slot);
    // An item that was put back has a new id.
    const attempt = {
      meal,
      add,
      remove: remove && findAgain(shown, remove),
      knownIds: shown.map(({ id }) => id),
    };
    try {
      await send(attempt);
    } catch (error) {
      unsettled = attempt;
      if (!(await settle().catch(() => null))) throw error;
    }
  }

  return {
    edit,
    settle,
    unsettledSlot: () => unsettled?.meal.slot ?? null,
    /** A confirmation with items says anew what the meal was. */
    forget(slot: string) {
      if (unsettled?.meal.slot === slot) unsettled = null;
    },
  };
}
