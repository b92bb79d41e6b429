/**
 * An edit of a logged meal takes up to three requests, and an addition has no id by which the service could
 * tell a repeat. So after a failure only the log can say what is left to do, and until it has been asked the edit
 * stays unsettled: also when its screen has been closed, or the app.
 */
import { hasDecided } from '../api/hasDecided';
import { type JsonRecord, readRecord, readRecords, readText } from '../read';
import { createSerialQueue } from '../serialQueue';
import {
  type ConfirmedMealEdit,
  type Helping,
  isSamePortion,
  knownUnsettledEdit,
  loadUnsettledEdit,
  type MealPlace,
  noteUnsettledEdit,
  readHelping,
} from './confirmedMealEdit';
import { NUTRITION_LOG_SCOPE_PLAN_DAY, NUTRITION_LOG_SCOPE_RATION_BUILDER } from './dayLog';
import {
  addNutritionLogItem,
  confirmNutritionMeal,
  deleteNutritionLogItem,
  getNutritionDayLog,
} from './dayLogClient';
import { isConfirmedNutritionItem, isInSlot, isPlanDayItem } from './loggedItems';

/** Asking again would get the same answer. */
const FINAL_STATUSES: unknown[] = [400, 403, 404, 409, 422];

/** That the held log shows the meal as a step has left it; or that an edit which seemed to have failed has been brought to its end. */
export type MealEditNews = { meal: MealPlace; kind: 'logged' | 'completed' };

const turns = createSerialQueue();
const settlings = new Map<string, Promise<ConfirmedMealEdit | null>>();
const listeners = new Set<(news: MealEditNews) => void>();

export function subscribeMealEdits(listener: (news: MealEditNews) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

const announce = (news: MealEditNews) => listeners.forEach((listener) => listener(news));

const placeOf = ({ userId, ymd, isRation }: MealPlace) =>
  ({
    user_id: userId,
    ymd,
    list_scope: isRation ? NUTRITION_LOG_SCOPE_RATION_BUILDER : NUTRITION_LOG_SCOPE_PLAN_DAY,
  }) as const;

/** Without items, the meal is confirmed as it stands in the log. */
export function sendConfirmation(meal: MealPlace, items_snapshot?: readonly object[]) {
  const request_id = meal.isRation ? undefined : ['meal_confirm', meal.userId, meal.ymd, meal.slot].join(':');
  return confirmNutritionMeal({ ...placeOf(meal), meal_slot: meal.slot, items_snapshot, request_id });
}

/**
 * Fails unless the edit stands in the log. An earlier one has to be settled first, since this takes its note.
 * `renew` reads the log and gives the edit as that has it; until then the first form is noted, lest the app end meanwhile.
 */
export function sendMealEdit(
  intended: ConfirmedMealEdit,
  renew?: () => Promise<ConfirmedMealEdit>,
): Promise<void> {
  const { userId } = intended.meal;
  return turns.run(async () => {
    const edit = renew ? await renewNoted(intended, renew) : intended;
    await noteUnsettledEdit(userId, edit);
    try {
      await carryOut(edit);
      await noteUnsettledEdit(userId, null);
    } catch (error) {
      const failed: ConfirmedMealEdit = { ...edit, stage: 'failed' };
      const stands = await settle(failed).catch(async () => {
        if (knownUnsettledEdit(userId)) await noteUnsettledEdit(userId, failed);
      });
      if (!stands) throw error;
    }
  });
}

async function renewNoted(intended: ConfirmedMealEdit, renew: () => Promise<ConfirmedMealEdit>) {
  await noteUnsettledEdit(intended.meal.userId, { ...intended, stage: 'unsent' });
  try {
    return await renew();
  } catch (error) {
    await noteUnsettledEdit(intended.meal.userId, null);
    throw error;
  }
}

/** Gives the member's unsettled edit if it has turned out to stand. Fails while the service cannot be reached. */
export function settleMealEdit(userId: string): Promise<ConfirmedMealEdit | null> {
  async function settleNoted() {
    const edit = await loadUnsettledEdit(userId);
    if (!edit || !(await settle(edit))) return null;
    announce({ meal: edit.meal, kind: 'completed' });
    return edit;
  }
  const settling = settlings.get(userId) ?? turns.run(settleNoted).finally(() => settlings.delete(userId));
  settlings.set(userId, settling);
  return settling;
}

async function settle(edit: ConfirmedMealEdit): Promise<boolean> {
  try {
    const stands = await (edit.stage === 'failed' ? mend(edit) : resume(edit));
    await noteUnsettledEdit(edit.meal.userId, null);
    return stands;
  } catch (error) {
    // A gateway's page refuses nothing: the old food must still come back.
    const isRefused = FINAL_STATUSES.includes(readRecord(error).status) && hasDecided(error);
    if (isRefused) await noteUnsettledEdit(edit.meal.userId, null);
    throw error;
  }
}

/** Carries out what the app's end broke off, as far as the log lacks it. If that is refused, it is undone. */
async function resume(noted: ConfirmedMealEdit): Promise<boolean> {
  const dayLog = await readLog(noted.meal);
  const edit = fitToLog(noted, dayLog);
  if (!edit) return false;
  await noteUnsettledEdit(edit.meal.userId, edit);
  try {
    await carryOut(edit, dayLog);
    return true;
  } catch (error) {
    if (readRecord(error).status) return mend(edit);
    throw error;
  }
}

/** Null when the meal has meanwhile become another one, on another phone: the edit was not meant for that. */
function fitToLog(edit: ConfirmedMealEdit, dayLog: unknown): ConfirmedMealEdit | null {
  const { meal, knownIds, remove, add, stage } = edit;
  const items = itemsOf(dayLog, meal);
  const eaten = items.filter(isConfirmedNutritionItem);
  const isOwn = (item: JsonRecord) => isPlanDayItem(item) === !meal.isRation;
  if (add && eaten.length > 0 && !eaten.some(isOwn)) return null;

  if (stage === 'unsent') {
    const removed =
      remove &&
      (items.find((item) => idOf(item) === remove.id) ??
        items.find((item) => isOwn(item) && isSamePortion(readHelping(item), remove.helping)));
    if (remove ? !removed : !meal.isRation && eaten.length === 0) return null;
    return {
      ...edit,
      knownIds: items.map(idOf),
      remove: remove && removed && { ...remove, id: idOf(removed) },
      isUneaten: meal.isRation && eaten.length === 0,
      stage: undefined,
    };
  }
  if (!add || findArrived(edit, add, dayLog)) return edit;
  const isSameMeal =
    eaten.length > 0 ? eaten.some((item) => knownIds.includes(idOf(item))) : remove || edit.isUneaten;
  return isSameMeal ? edit : null;
}

/** Given the log, it sends only what that lacks. */
async function carryOut(edit: ConfirmedMealEdit, dayLog?: unknown) {
  const { meal, remove, add } = edit;
  const isStanding = !dayLog || itemsOf(dayLog, meal).some((item) => idOf(item) === remove?.id);
  if (remove && isStanding) await deleteNutritionLogItem({ ...placeOf(meal), item_id: remove.id });
  if (add) await addConfirmedFactItem(edit, add, dayLog);
  else announce({ meal, kind: 'logged' });
}

/** Completes an edit whose food has arrived, and undoes a replacement that only took away. True when it stands. */
async function mend(edit: ConfirmedMealEdit): Promise<boolean> {
  const { meal, knownIds, remove, add } = edit;
  const dayLog = await readLog(meal);
  const eatenIds = itemsOf(dayLog, meal).filter(isConfirmedNutritionItem).map(idOf);
  const standingIds = meal.isRation ? readRecords(dayLog.items).map(idOf) : eatenIds;
  const isGone = !standingIds.some((id) => id === remove?.id);
  if (!add) return isGone;

  const hasArrived = findArrived(edit, add, dayLog) !== undefined;
  // A meal that had lost its only food may since have been confirmed anew, here or in the ration builder.
  const isAnotherMeal =
    !meal.isRation && eatenIds.length > 0 && !eatenIds.some((id) => knownIds.includes(id));
  if (hasArrived) await addConfirmedFactItem(edit, add, dayLog);
  else if (remove && isGone && !isAnotherMeal) {
    // Should the app end now, the new food must not come beside the old one.
    await noteUnsettledEdit(meal.userId, { ...edit, stage: 'failed' });
    await addConfirmedFactItem(edit, remove.helping, dayLog);
  }
  return hasArrived;
}

/** Given the log, it sends only what that lacks: an earlier try may have got halfway. */
async function addConfirmedFactItem(edit: ConfirmedMealEdit, helping: Helping, dayLog?: unknown) {
  const { meal } = edit;
  const arrived = findArrived(edit, helping, dayLog);
  if (!arrived) await addNutritionLogItem({ ...placeOf(meal), ...helping, meal_slot: meal.slot });
  if (!edit.isUneaten && !isConfirmedNutritionItem(arrived)) await refreshConfirmedMealFact(meal);
}

async function refreshConfirmedMealFact(meal: MealPlace) {
  await sendConfirmation(meal);
  announce({ meal, kind: 'logged' });
}

async function readLog(meal: MealPlace) {
  const dayLog = await getNutritionDayLog(meal.userId, meal.ymd);
  announce({ meal, kind: 'logged' });
  return dayLog;
}

const idOf = (item: JsonRecord) => readText(item.id);

/** Of both lists, confirmed or not. */
const itemsOf = (dayLog: unknown, { slot }: MealPlace) =>
  readRecords(readRecord(dayLog).items).filter((item) => isInSlot(item, slot));

/** The row that has come of that helping since the edit began. */
export function findArrived({ meal, knownIds }: ConfirmedMealEdit, helping: Helping, dayLog: unknown) {
  return itemsOf(dayLog, meal).find(
    (item) =>
      isPlanDayItem(item) === !meal.isRation &&
      !knownIds.includes(idOf(item)) &&
      isSamePortion(readHelping(item), helping),
  );
}
