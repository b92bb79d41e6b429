import { isSamePortion } from '@/lib/nutrition/confirmedMealEdit';
import type { AutoPlanDraftItem, DraftItems } from './draftItem';

/** Of a meal that stands in the food log. With both it is a replacement. */
export interface MealEdit {
  remove?: AutoPlanDraftItem;
  add?: AutoPlanDraftItem;
}

/**
 * The member's changes to a meal that has been confirmed without them: after a lost answer, on another phone, or in the
 * ration builder, whose meal is another one and can only take what was added.
 */
export function leftOutOf(draft: DraftItems, eaten: DraftItems, isOtherMeal: boolean): MealEdit[] {
  const unclaimed = [...eaten];
  function claim(isWanted: (item: AutoPlanDraftItem) => boolean): AutoPlanDraftItem | undefined {
    const place = unclaimed.findIndex(isWanted);
    return place < 0 ? undefined : unclaimed.splice(place, 1)[0];
  }
  const missing = draft.filter(
    (item) => item.state !== 'removed' && !claim((other) => isSamePortion(other, item)),
  );
  return draft.flatMap((item): MealEdit[] => {
    if (item.state === 'added') return missing.includes(item) ? [{ add: item }] : [];
    if (isOtherMeal || item.state === 'planned') return [];
    if (item.state === 'replaced' && !missing.includes(item)) return [];
    const remove = claim((other) =>
      item.state === 'removed' ? isSamePortion(other, item) : other.name === item.beforeName,
    );
    const add = item.state === 'replaced' ? item : undefined;
    return remove || add ? [{ remove, add }] : [];
  });
}
