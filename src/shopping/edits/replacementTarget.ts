import { readPositive } from '@/lib/mutationOutbox/readNumber';
import { firstText, readRecords, readText } from '@/lib/read';
import type { ShoppingItem, ShoppingSource } from '@/lib/shopping/shoppingWeek';
import type { ListContext } from '../list/listState';
import { isViewerRestrictionSource } from '../list/restrictionSource';
import { hasSupplyHint } from '../rowTexts';
import { buildFamilyReplacementGroups } from './familyGroups';
import { isStandIn, lastOfEach, sourceFoodId, sourceSlotKey, totalGramsOf } from './positions';

/** The part of a row that is about to be replaced or removed. */
export interface ReplacementTarget {
  /** The member's own week, the food that the family shares, or the member's stand-ins for that food. */
  mode: 'week' | 'family_base' | 'my_family_restriction';
  item: ShoppingItem;
  /** Never empty in the two family modes. Of shared food, one for each meal. */
  positions: ShoppingSource[];
  /** Shared food goes by its name in the plan: boiled rice, where the list says dry rice. */
  oldFoodId: string;
  oldVisibleFoodId: string;
  oldFoodName: string;
  oldGrams: number;
  familyEditableGrams: number;
  familyLockedGrams: number;
  removalOnly: boolean;
}

export type Refusal = { title: string; text: string };

/** Whose list it is, and who looks at it. */
type Viewer = Pick<ListContext, 'hasActiveFamily' | 'isFamilyList' | 'isHead' | 'viewerId'>;

type Part = Pick<ReplacementTarget, 'mode' | 'positions' | 'familyEditableGrams' | 'familyLockedGrams'>;

const NO_FAMILY_GRAMS = { familyEditableGrams: 0, familyLockedGrams: 0 };

export function replacementTargetOf(
  item: ShoppingItem,
  wantsRemoval: boolean,
  { context, isRemovalBlocked }: { context: Viewer; isRemovalBlocked: boolean },
): ReplacementTarget | Refusal {
  const foodId = readText(item.food_id);
  if (!foodId) return { title: 'Замена продукта', text: 'Не удалось определить продукт для замены.' };
  const removalOnly = wantsRemoval || hasSupplyHint(item);
  if (context.isFamilyList && removalOnly && isRemovalBlocked) {
    return {
      title: 'Список обновляется',
      text: 'Удаление будет доступно сразу после обновления количества продуктов.',
    };
  }

  const sources = readRecords(item.sources);
  const part = context.isFamilyList
    ? familyPart(sources, foodId, removalOnly, context)
    : ownPart(sources, context);
  if ('title' in part) return part;

  const [first = {}] = part.positions;
  return {
    ...part,
    item,
    oldFoodId:
      part.mode === 'family_base' ? firstText(first.plan_food_id, first.source_food_id, foodId) : foodId,
    oldVisibleFoodId: foodId,
    oldFoodName: firstText(item.name, foodId),
    oldGrams: readPositive(first.grams) ?? readPositive(item.total_grams) ?? 0,
    removalOnly,
  };
}

function ownPart(sources: ShoppingSource[], { hasActiveFamily, viewerId }: Viewer): Part | Refusal {
  if (!hasActiveFamily) return { mode: 'week', positions: sources, ...NO_FAMILY_GRAMS };
  const positions = sources.filter((source) => isViewerRestrictionSource(source, viewerId));
  if (positions.length > 0) return { mode: 'my_family_restriction', positions, ...NO_FAMILY_GRAMS };
  return {
    title: 'Редактирование недоступно',
    text: 'В режиме группы в личном списке можно менять только продукты, которые появились из-за ваших ограничений.',
  };
}

function familyPart(
  sources: ShoppingSource[],
  foodId: string,
  removalOnly: boolean,
  { isHead, viewerId }: Viewer,
): Part | Refusal {
  if (!isHead) {
    return { title: 'Замена недоступна', text: 'Семейный список может редактировать только глава группы.' };
  }
  const groups = buildFamilyReplacementGroups(sources, foodId, viewerId);
  const removable = sources.filter(
    (source) =>
      sourceFoodId(source) === foodId && source.family_base_editable_by_owner === true && !isStandIn(source),
  );
  const positions = removalOnly ? lastOfEach(removable, sourceSlotKey) : groups.positions;
  if (positions.length === 0) {
    return removalOnly
      ? {
          title: 'Удаление недоступно',
          text: 'Этот продукт сейчас нельзя удалить из общего семейного рациона.',
        }
      : {
          title: 'Замена недоступна',
          text: 'Этот продукт сейчас нельзя заменить без изменения личных ограничений участников.',
        };
  }
  return {
    mode: groups.isHeadsOwn && !removalOnly ? 'week' : 'family_base',
    positions,
    // One position is sent for a meal, but everybody's portion of it goes.
    familyEditableGrams: removalOnly ? totalGramsOf(removable) : groups.editableGrams,
    familyLockedGrams: groups.lockedGrams,
  };
}
