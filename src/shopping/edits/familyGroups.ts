import type { ShoppingSource } from '@/lib/shopping/shoppingWeek';
import {
  areNumbers,
  isStandIn,
  sourceCanEditFamilyBase,
  sourceCanEditMemberRestriction,
  sourceFoodId,
  sourceHasReplacementLock,
  sourceIsFamilyBase,
  sourceMember,
  sourceSlotKey,
  totalGramsOf,
} from './positions';

/** Portions that change together; `source` stands for all of them. */
type FamilyReplacementGroup = {
  source: ShoppingSource;
  grams: number;
  /** "own": the head's stand-in for a food that they can't eat. */
  part: 'shared' | 'own' | 'locked';
};

/**
 * Splits a row of the family's list into what the head changes, meal by meal, and what has to stay. Their own
 * stand-ins stay beside shared food: sent along with it, they would change the food they stand in for, for everybody.
 */
export function buildFamilyReplacementGroups(sources: ShoppingSource[], foodId: string, viewerId: string) {
  const placed = sources.filter(
    (source) => sourceFoodId(source) === foodId && areNumbers(source.day_index, source.meal_index),
  );
  const groups = [...new Set(placed.map(sourceSlotKey))]
    .map((key) => placed.filter((source) => sourceSlotKey(source) === key))
    .flatMap((portions) => groupsOfMeal(portions, viewerId))
    .filter(({ grams }) => grams > 0);
  const changedPart = groups.some(({ part }) => part === 'shared') ? 'shared' : 'own';
  const editable = groups.filter(({ part }) => part === changedPart);
  return {
    isHeadsOwn: changedPart === 'own',
    positions: editable.map(({ source }) => source),
    editableGrams: totalGramsOf(editable),
    lockedGrams: totalGramsOf(groups.filter(({ part }) => part !== changedPart)),
  };
}

function groupsOfMeal(portions: ShoppingSource[], viewerId: string): FamilyReplacementGroup[] {
  const shared = portions.filter(sourceIsFamilyBase);
  const base = shared.find((source) => sourceCanEditFamilyBase(source, viewerId));

  function partOf(source: ShoppingSource): FamilyReplacementGroup['part'] {
    if (sourceHasReplacementLock(source)) return 'locked';
    if (!isStandIn(source)) return !base && sourceCanEditFamilyBase(source, viewerId) ? 'shared' : 'locked';
    return sourceMember(source) === viewerId && sourceCanEditMemberRestriction(source) ? 'own' : 'locked';
  }

  const single = (source: ShoppingSource) => ({
    source,
    grams: totalGramsOf([source]),
    part: partOf(source),
  });
  if (!base) return portions.map(single);
  const others = portions.filter((source) => !shared.includes(source));
  return [{ source: base, grams: totalGramsOf(shared), part: 'shared' }, ...others.map(single)];
}
