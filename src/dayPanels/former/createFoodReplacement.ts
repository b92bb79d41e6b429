import { messageOf } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import {
  getFoodReplacementCandidates,
  makeFoodReplacementRequestId,
  replaceFood,
} from '@/lib/nutrition/foodReplacementClient';
import { firstText, firstTextAt, readLenientNumber, readPath, readRecord, readRecords } from '@/lib/read';
import { watchMember } from '@/lib/session/memberTurn';
import { alerts } from '@/platform/alerts';
import { type FoodChoice, foodCandidateToNutritionItem } from './foodChoice';
import type { FormerDayStore, PlannedItem } from './formerDayState';

const UNAVAILABLE = 'Замена недоступна';
const SUPPLEMENT_IDS = /creatine|casein|whey|amilo/;
const SUPPLEMENT_NAMES = /креатин|казеин|сывороточ|амилопектин|amilo/;

const NO_REPLACEMENT = {
  foodReplacementTarget: null,
  foodReplacementSearchQ: '',
  candidates: [],
  foodReplacementSelectedFood: null,
  foodReplacementErr: '',
};

export function getFoodId(item: unknown): string {
  const { food_id, id, item_id } = readRecord(item);
  return firstText(food_id, id, item_id);
}

/** The programme that supplies the item, and the item there; null unless both are named. */
export function getFoodSupplyLink(item: unknown) {
  const programId = firstTextAt(item, 'supply_link.program_id');
  const itemId = firstTextAt(item, 'supply_link.item_id');
  return programId && itemId ? { programId, itemId } : null;
}

export const isSupplement = (item: unknown, ...fields: ['kind', 'role'] | ['role', 'kind']) =>
  firstTextAt(item, ...fields).toLowerCase() === 'supplement';

export function canReplaceMealItem(item: unknown): boolean {
  const foodId = getFoodId(item).toLowerCase();
  if (!foodId || getFoodSupplyLink(item) || isSupplement(item, 'role', 'kind')) return false;
  return (
    !SUPPLEMENT_IDS.test(foodId) && !SUPPLEMENT_NAMES.test(firstTextAt(item, 'name', 'title').toLowerCase())
  );
}

export function createFoodReplacement(store: FormerDayStore, reload: () => Promise<void>) {
  const candidateRuns = createNewestRun();

  async function handleFoodReplacementPress(row: PlannedItem) {
    const { item } = row;
    const oldFoodId = getFoodId(item);
    const oldGrams = readLenientNumber(item.grams) ?? 0;
    if (getFoodSupplyLink(item))
      return alerts.show(
        'Снабжение',
        'Этот продукт относится к снабжению. Его нужно открывать через кнопку «Снабжение».',
      );
    if (!oldFoodId)
      return alerts.show(
        UNAVAILABLE,
        'У этого продукта нет food_id. Его нельзя безопасно заменить автоматически.',
      );
    if (oldGrams <= 0)
      return alerts.show(UNAVAILABLE, 'У продукта не указаны граммы. Автоматический пересчёт невозможен.');

    const target = {
      ...row,
      dayIndex: store.get().dayIndex,
      oldFoodId,
      oldFoodName: firstText(item.name, item.title, oldFoodId),
      oldGrams,
    };
    store.set({
      ...NO_REPLACEMENT,
      foodReplacementTarget: target,
      foodReplacementCandidatesLoading: true,
    });

    // The list of a row that was left for another one may come last.
    const run = candidateRuns.begin();
    const found = await candidatesFor(oldFoodId);
    if (run.isCurrent()) store.set({ ...found, foodReplacementCandidatesLoading: false });
  }

  async function submitFoodReplacement(candidate: FoodChoice) {
    const { foodReplacementTarget: target, foodReplacementPosting, plan } = store.get();
    if (!target || !candidate.id || foodReplacementPosting) return;
    const { meal, mealIndex, dayIndex, oldFoodId, oldFoodName, oldGrams } = target;
    const change = {
      day_index: dayIndex,
      meal_id: firstText(meal.meal_id, meal.id, meal.title, `meal_${mealIndex}`),
      old_food_id: oldFoodId,
      new_food_id: candidate.id,
    };

    const isSameMember = watchMember();
    store.set({ foodReplacementPosting: true, foodReplacementErr: '' });
    try {
      const answer = await replaceFood({
        request_id: makeFoodReplacementRequestId(change),
        plan_id: firstTextAt(plan, 'plan_id', 'id') || null,
        week_key: firstTextAt(plan, 'week_key', 'week_start_ymd', 'plan_start_ymd') || null,
        ...change,
        old_grams: oldGrams,
        selected_variant_id: null,
        reason: 'user_selected_replacement',
      });
      if (!isSameMember()) return;
      const newGrams = readPath(answer, 'replacement.new_grams') ?? readPath(answer, 'calculation.new_grams');
      store.set(NO_REPLACEMENT);
      alerts.show(
        'Продукт заменён',
        `${oldFoodName} → ${candidate.name}\nНовая граммовка: ${readLenientNumber(newGrams) ?? 0} г`,
      );
      void reload();
    } catch (error) {
      if (!isSameMember()) return;
      const text = messageOf(error) || String(error);
      store.set({ foodReplacementErr: text });
      alerts.show('Ошибка замены', text);
    } finally {
      store.set({ foodReplacementPosting: false });
    }
  }

  return {
    handleFoodReplacementPress,
    submitFoodReplacement,
    onSearchChange: (text: string) => store.set({ foodReplacementSearchQ: text }),
    onSelectReplacement: (food: FoodChoice) => store.set({ foodReplacementSelectedFood: food }),
    onCancelReplacement() {
      candidateRuns.cancel();
      store.set({ ...NO_REPLACEMENT, foodReplacementCandidatesLoading: false });
    },
  };
}

async function candidatesFor(oldFoodId: string) {
  try {
    const { items } = await getFoodReplacementCandidates(oldFoodId);
    const candidates = readRecords(items)
      .map(foodCandidateToNutritionItem)
      .filter(({ id }) => id && id !== oldFoodId);
    const none = 'Для этого продукта пока нет разрешённых вариантов замены.';
    return { candidates, foodReplacementErr: candidates.length > 0 ? '' : none };
  } catch (error) {
    return {
      candidates: [],
      foodReplacementErr: messageOf(error) || 'Не удалось загрузить варианты замены.',
    };
  }
}
