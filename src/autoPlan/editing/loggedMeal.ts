/** Edits of a confirmed meal, from the editor's items to the food log and back. */
import { type Helping, isSamePortion, type MealPlace, readHelping } from '@/lib/nutrition/confirmedMealEdit';
import {
  type MealEditNews,
  sendMealEdit,
  settleMealEdit,
  subscribeMealEdits,
} from '@/lib/nutrition/confirmedMealWrites';
import { getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { confirmedDraftItemsForSlot } from '../draft/confirmedItems';
import { type AutoPlanDraftItem, findAgain } from '../draft/draftItem';
import { per100ForDraftItem } from '../draft/draftMacros';
import { carryOn } from '../state/carryOn';
import type { EditorCore } from '../state/editorCore';

/** With both it is a replacement. */
export interface MealEdit {
  remove?: AutoPlanDraftItem;
  add?: AutoPlanDraftItem;
}

const helpingOf = (item: AutoPlanDraftItem) =>
  readHelping({ ...item, per100_override: per100ForDraftItem(item) });

const isSameFood = (one?: Helping, other?: AutoPlanDraftItem) =>
  one && other ? isSamePortion(one, other) : one === other;

/** Fails unless the edit stands in the log. After a failure it may be tried again, and then counts once. */
export async function editConfirmedMeal(editor: EditorCore, meal: MealPlace, { remove, add }: MealEdit) {
  const earlier = await settleMealEdit(meal.userId);
  const isOfMeal =
    earlier?.meal.ymd === meal.ymd && earlier.meal.slot === meal.slot && !earlier.meal.isRation;
  if (isOfMeal && isSameFood(earlier.remove?.helping, remove) && isSameFood(earlier.add, add)) return;

  const removalOf = (item?: AutoPlanDraftItem) => item && { id: item.id, helping: helpingOf(item) };
  const edit = { meal, knownIds: [], remove: removalOf(remove), add: add && helpingOf(add) };
  await sendMealEdit(edit, async () => {
    // Another phone may have changed the meal since it was shown.
    const dayLog = await getNutritionDayLog(meal.userId, meal.ymd).catch(() => editor.get().dayLog);
    const shown = confirmedDraftItemsForSlot(dayLog, meal.slot);
    // An item that was put back has a new id.
    const logged = remove && findAgain(shown, remove);
    if (add && remove && !logged) {
      editor.showDayLog();
      throw new Error('Этого продукта уже нет в приёме пищи.');
    }
    return { ...edit, knownIds: shown.map(({ id }) => id), remove: removalOf(logged) };
  });
}

/** `onCompleted`: an edit that was reported as failed has gone through, and must not be sent a second time. */
export function followMealEdits(editor: EditorCore, onCompleted: () => void) {
  function follow(news: MealEditNews) {
    const { currentUserId, ymd, saving } = editor.get();
    if (news.meal.userId !== currentUserId || news.meal.ymd !== ymd) return;
    if (news.kind === 'logged') editor.showDayLog();
    else if (!saving && !news.meal.isRation) onCompleted();
  }

  editor.watch(
    () => [],
    () => subscribeMealEdits(follow),
  );
  editor.afterLoad(async () => {
    const userId = await editor.activeUserId();
    if (userId) settleMealEdit(userId).catch(carryOn);
  });
}
