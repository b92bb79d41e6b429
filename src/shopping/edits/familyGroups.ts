import type { ShoppingSource } from '@/lib/shopping/shoppingWeek';
import {
  areNumbers,
  sourceCanEditFamilyBase,
  sourceCanEditMemberRestriction,
  sourceFoodId,
  sourceHasReplacementLock,
  sourceIsFamilyBase,
  sourceSlotKey,
  totalGramsOf,
} from './positions';

/** Portions that change together; `source` stands for all of them. */
type FamilyReplacementGroup = {
  source: ShoppingSource;
  grams: number;
  isEditable: boolean;
};

/** Splits a row of the family's list into what the head changes, meal by meal, and what has to stay. */
export function buildFamilyReplacementGroups(sources: ShoppingSource[], foodId: string, viewerId: string) {
  const placed = sources.filter(
    (source) => sourceFoodId(source) === foodId && areNumbers(source.day_index, source.meal_index),
  );
  const groups = [...new Set(placed.map(sourceSlotKey))]
    .map((key) => placed.filter((source) => sourceSlotKey(source) === key))
    .flatMap((portions) => groupsOfMeal(portions, viewerId))
    .filter(({ grams }) => grams > 0);
  const editable = groups.filter(({ isEditable }) => isEditable);
  return {
    positions: editable.map(({ source }) => source),
    editableGrams: totalGramsOf(editable),
    lockedGrams: totalGramsOf(groups.filter(({ isEditable }) => !isEditable)),
  };
}

function groupsOfMeal(portions: ShoppingSource[], viewerId: string): FamilyReplacementGroup[] {
  const shared = portions.filter(sourceIsFamilyBase);
  const base = shared.find((source) => sourceCanEditFamilyBase(source, viewerId));
  const single = (source: ShoppingSource) => {
    const mayEdit =
      sourceCanEditMemberRestriction(source) || (!base && sourceCanEditFamilyBase(source, viewerId));
    return {
      source,
      grams: totalGramsOf([source]),
      isEditable: mayEdit && !sourceHasReplacementLock(source),
    };
  };
  if (!base) return portions.map(single);
  const own = portions.filter((source) => !shared.includes(source));
  return [{ source: base, grams: totalGramsOf(shared), isEditable: true }, ...own.map(single)];
}
