import { type JsonRecord, readPath } from '@/lib/read';
import { foodIdOf } from '../day/itemFacts';
import type { FoodReplacementPress, FoodReplacementSource, FoodReplacementTarget } from '../planTab';
import { givenNumber, givenText } from './writtenFood';

/** A replaced food still stands for the one that was planned at first. */
export function foodReplacementTargetOf(press: FoodReplacementPress): FoodReplacementTarget {
  const { item } = press;
  const oldVisibleFoodId = foodIdOf(item);
  const oldFoodId = givenText(
    item.replaced_from_food_id,
    item.family_base_replaced_from_food_id,
    item.replacement_base_food_id,
    item.base_food_id,
    oldVisibleFoodId,
  );
  return {
    ...press,
    oldVisibleFoodId,
    oldFoodId,
    oldFoodName: givenText(item.name, oldVisibleFoodId, oldFoodId, 'продукт'),
    oldGrams: givenNumber(
      item.replaced_from_grams,
      item.replacement_old_grams,
      readPath(item, 'old_item_snapshot.grams'),
      item.grams,
    ),
  };
}

/** The first of the lists that has any place, else the single place. */
export function sourcesOf(
  { familySource }: FoodReplacementTarget,
  ...lists: (FoodReplacementSource[] | undefined)[]
): FoodReplacementSource[] {
  return lists.find((list) => list && list.length > 0) ?? (familySource ? [familySource] : []);
}

/** "День 3 · Обед · ещё 2"; empty for a replacement that names no places. */
export function impactOf({ familySourcesToReplace, familySource }: FoodReplacementTarget): string {
  const sources = familySourcesToReplace ?? (familySource ? [familySource] : []);
  const labels = [...new Set(sources.map(placeLabel))];
  const others = labels.length > 3 ? [`ещё\u00a0${labels.length - 3}`] : [];
  return [...labels.slice(0, 3), ...others].join(' · ');
}

function placeLabel(source: JsonRecord): string {
  const dayIndex = givenText(source.day_index, source.dayIndex, source.day);
  const day = dayIndex && Number.isFinite(Number(dayIndex)) ? `День\u00a0${dayIndex}` : 'День';
  const meal = givenText(source.meal_title, source.meal_name, source.meal_id, source.meal);
  // Where the line has to wrap, a place stays whole.
  return meal ? `${day}\u00a0·\u00a0${meal}` : day;
}
