/*
 * Builds the week's shopping list for one member or for a family. Planned meals are flattened into
 * sources, one for each eater and food item, and `shoppingWeekPayload` then gathers these into
 * rows together with the matching stock. Family sources also carry what the viewer may change. A
 * family's weeks and dates follow its owner's calendar, whoever is looking.
 */
import { displayNameOf, fenceOf, membersOf, type Family } from '../family/family';
import { isOwnFood, itemIndexOf, portionOf } from '../family/familyMeal';
import { familySwitchesOf } from '../family/familySwitches';
import { placedFamilyMeals } from '../family/familyWeeks';
import type { Member } from '../member';
import { placedMeals } from '../plan/placedMeals';
import { weekKeyOf } from '../plan/planCalendar';
import { shoppingWeekPayload, sourcePayload, type ShoppingBasis } from './shoppingWeek';
import { familyStock, personalStock } from './stock';

export type PersonalList = ReturnType<typeof personalList>;
export type FamilyList = ReturnType<typeof familyList>;

/** The family's list, or the viewer's own part of it. */
type ListKind = 'family' | 'own';

/**
 * Each source carries its position within the meal, so that a row of the list can be traced back
 * to the exact item in the plan.
 */
export function personalSources(member: Member, weekIndex: number) {
  return placedMeals(member, weekIndex).flatMap(({ place, meal }) =>
    meal.items.map((item, itemIndex) => ({
      user_id: member.userId,
      ...sourcePayload({ eater: member, calendar: member, place, meal, item, itemIndex }),
    })),
  );
}

/**
 * Rights for food that the whole family shares. `isViewers` only picks the scope's wording, while
 * `mayEdit` decides the rest, so the owner may change a shared item in another member's portion
 * too.
 */
function sharedFoodRights(isViewers: boolean, mayEdit: boolean) {
  return {
    family_item_scope: isViewers ? 'my_family_base_item' : 'family_member_base_item',
    can_replace_by_viewer: mayEdit,
    replace_denied_reason: mayEdit ? undefined : 'family_item_owner_required',
    family_base_editable_by_owner: mayEdit,
    member_restriction_editable_by_viewer: false,
  };
}

/** On the family's list even the head's own is locked: it would be sent as a change of what all others eat. */
function ownFoodRights(mayEdit: boolean) {
  // Here the scope follows `mayEdit` and not the eater: on a viewer's own list it is theirs to
  // change, and on the family's list it is locked for everyone.
  return {
    family_item_scope: mayEdit ? 'my_family_restriction' : 'family_member_restriction_replacement',
    can_replace_by_viewer: mayEdit,
    replace_denied_reason: mayEdit ? undefined : 'member_restriction_replacement',
    family_base_editable_by_owner: false,
    member_restriction_editable_by_viewer: mayEdit,
  };
}

/**
 * The two kinds of food open on opposite lists. On 'family' the owner may edit shared food and
 * nobody may edit own food; on 'own' the viewer may edit their own food, but shared food is locked
 * even for the owner.
 */
export function familySources(family: Family, viewer: Member, weekIndex: number, kind: ListKind) {
  const eaters = kind === 'own' ? [viewer] : membersOf(family);
  return placedFamilyMeals(family, weekIndex).flatMap(({ place, meal }) =>
    eaters.flatMap((eater) => {
      // Grams and items come from the eater's portion, not from the shared meal, so one dish gives
      // separate sources with separate amounts for each eater.
      const portion = portionOf(meal, eater);
      return portion.items.map((item) => {
        const itemIndex = itemIndexOf(meal, portion, item);
        // `eater === viewer` and `viewer === family.owner` compare objects, not ids. A copy of a
        // member would be treated as somebody else and lose its rights.
        return {
          ...sourcePayload({ eater, calendar: family.owner, place, meal: portion, item, itemIndex }),
          ...(isOwnFood(meal, item)
            ? ownFoodRights(kind === 'own')
            : sharedFoodRights(eater === viewer, kind === 'family' && viewer === family.owner)),
          family_base_replacement_id: item.marks?.family_base_replacement_id,
          family_base_replaced_from_food_id: item.marks?.family_base_replaced_from_food_id,
        };
      });
    }),
  );
}

/**
 * Unlike the family's list, this one takes both the week key and the dates from the member's own
 * calendar.
 */
export function personalList(member: Member, weekIndex: number) {
  const weekKey = weekKeyOf(member, weekIndex);
  const sources = personalSources(member, weekIndex);
  const list = shoppingWeekPayload({ weekKey, weekIndex, sources, stock: personalStock(member, weekKey) });
  return { ...list, user_id: member.userId };
}

/**
 * With 'own' the sources shrink to the viewer's portions and the stock becomes their personal one,
 * yet the week is still the owner's.
 */
export function familyList(family: Family, viewer: Member, weekIndex: number, kind: ListKind = 'family') {
  const weekKey = weekKeyOf(family.owner, weekIndex);
  const names = new Map(membersOf(family).map((member) => [member.userId, displayNameOf(member)]));
  const sources = familySources(family, viewer, weekIndex, kind);
  // Sources and stock must cover the same people: the personal stock subtracts only what the
  // viewer ate, the family's what all members ate. Without `nameOf` the rows of an own list get no
  // `members`.
  const shelf: Pick<ShoppingBasis, 'stock' | 'nameOf'> =
    kind === 'own'
      ? { stock: personalStock(viewer, weekKey) }
      : { stock: familyStock(family, weekKey), nameOf: (source) => names.get(source.portion_user_id) ?? '' };
  const fence = fenceOf(family, viewer);
  return {
    ...shoppingWeekPayload({ weekKey, weekIndex, sources, ...shelf }),
    user_id: viewer.userId,
    family_id: family.id,
    source: kind === 'own' ? 'my_family_week_plan_member_portions' : undefined,
    mutation_contract_version: familySwitchesOf(family).queuedWrites ? 1 : undefined,
    family_plan_revision: fence.family_plan_revision,
    member_projection_revision: fence.member_projection_revision,
  };
}
