/*
 * Lets the offer code work on a family's meals through the same `MealSheet` interface as on a
 * personal plan. Reads take the stored family meal and cut out one member's portion; writes turn
 * each change into a whole family meal and save the batch together. `portionSheet` touches one
 * member's share, `sharedSheet` the food cooked for everybody, and `familySheet` holds what they
 * have in common. `sheetsOf` chooses between these and the personal plan.
 */
import { activeFamilyOf, membershipOf, membersOf, type Family } from '../family/family';
import {
  dietOf,
  groupAmountOf,
  isOwnFood,
  portionOf,
  withPortion,
  withSharedReplaced,
  type FamilyMeal,
} from '../family/familyMeal';
import { portionItemsPayload } from '../family/portionPayload';
import {
  familyMealAt,
  familyMeals,
  hasEaten,
  saveFamilyMeals,
  targetsOf,
  type FamilyStream,
} from '../family/familyWeeks';
import { isMealConfirmed } from '../foodLog';
import { dietAllows } from '../foods/diet';
import { foodById } from '../foods/foods';
import type { Member } from '../member';
import { mealFingerprint } from '../plan/meal';
import { weekKeyOf } from '../plan/planCalendar';
import type { MealPlace } from '../plan/planWeeks';
import { familyStock } from '../shopping/stock';
import { personalSheet, swappedItems, type MealSheet, type SheetChange, type Swap } from './mealSheet';

/** What the two sheets of a family have in common; `eaters` are those whose food a change reaches. */
function familySheet(
  family: Family,
  member: Member,
  stream: FamilyStream,
  eaters: Member[],
  changed: (change: SheetChange) => FamilyMeal,
): Omit<MealSheet, 'revision' | 'fingerprint' | 'ingredients' | 'swapped'> {
  return {
    member,
    calendar: family.owner,
    stream,
    // These are functions, so that a sheet kept across a write reads the new state and not the one
    // it was made in.
    targets: () => targetsOf(family, member),
    meals: ({ weekIndex, dayIndex }) =>
      familyMeals(family, weekIndex)[dayIndex]?.map((meal) => portionOf(meal, member)) ?? [],
    // One eater who has confirmed the meal is enough to close it, while a food needs the consent
    // of every eater's diet. On the shared sheet that means the whole family.
    isEaten: (day, { slot }) => eaters.some((eater) => isMealConfirmed(eater, day, slot)),
    allows: (food) => eaters.every((eater) => dietAllows(dietOf(eater), food)),
    // Weeks are counted on the owner's calendar, as `calendar` above says, whichever member is
    // asking.
    stock: (weekIndex) => familyStock(family, weekKeyOf(family.owner, weekIndex)),
    // Uses the same `changed` as the write below, so the preview shows what would be saved.
    itemsPayload: (change) => portionItemsPayload(family, changed(change), member),
    change(changes) {
      // Each change starts from the stored meal, not from the result of the one before, so a batch
      // should name a place only once.
      const meals = changes.map((change) => ({ place: change.place, meal: changed(change) }));
      saveFamilyMeals(family, stream, member, meals);
    },
  };
}

/** One member's portions; nobody else's food changes. */
export function portionSheet(family: Family, member: Member): MealSheet {
  const changed = (change: SheetChange) => withPortion(familyMealAt(family, change.place), member, change);
  return {
    ...familySheet(family, member, 'family_member_projection', [member], changed),
    // The member's own counter, unlike the shared sheet, which goes by the revision of the family
    // plan.
    revision: () => membershipOf(family, member).projectionRevision,
    fingerprint: ({ meal }) => mealFingerprint(meal),
    swapped: swappedItems,
    ingredients({ place, meal: portion }) {
      const meal = familyMealAt(family, place);
      // The member's portion is already in `own`, and those who have eaten this meal need no more
      // food for it.
      const hungry = membersOf(family).filter(
        (other) => other !== member && !hasEaten(family, other, { place, meal }),
      );
      return { own: portion.items, others: hungry.flatMap((other) => portionOf(meal, other).items) };
    },
  };
}

/** The meals that are cooked for all, as the head sees them. */
export function sharedSheet(family: Family): MealSheet {
  const { owner } = family;
  const members = membersOf(family);

  // Swaps run in order on the stored meal, each seeing the result of the last. One whose old food
  // is not among the shared items is passed over.
  function withSwaps(place: MealPlace, swaps: readonly Swap[] = []): FamilyMeal {
    return swaps.reduce(
      (meal, { oldFoodId, newFoodId }) => {
        const old = meal.shared.items.find(({ foodId }) => foodId === oldFoodId);
        // Keeps the first food of a chain: if A became B earlier and B now becomes C, the mark
        // still says A.
        const marks = {
          family_base_replaced_from_food_id: old?.marks?.family_base_replaced_from_food_id ?? oldFoodId,
        };
        return old ? withSharedReplaced(meal, members, old, foodById(newFoodId), marks) : meal;
      },
      familyMealAt(family, place),
    );
  }

  // The swaps must come first, because they change what everybody is served. After that the owner
  // gets the `items` of the change, the others keep their portions as the swaps left them, and the
  // meal's marks go to each member.
  function changed({ place, swaps, items, marks }: SheetChange): FamilyMeal {
    return members.reduce(
      (meal, member) =>
        withPortion(meal, member, { items: member === owner ? items : portionOf(meal, member).items, marks }),
      withSwaps(place, swaps),
    );
  }

  return {
    ...familySheet(family, owner, 'family_plan', members, changed),
    revision: () => family.revisions.plan,
    // The head's portion alone would miss a change of food that the head does not eat.
    fingerprint: ({ place, meal }) =>
      mealFingerprint({ ...meal, items: [...familyMealAt(family, place).shared.items, ...meal.items] }),
    // Works out the owner's portion after the swaps without saving anything.
    swapped: ({ place }, swaps) => portionOf(withSwaps(place, swaps), owner).items,
    ingredients({ place }) {
      const meal = familyMealAt(family, place);
      // A shared food is counted once, with its amount for the whole group; one that comes to 0
      // grams is dropped. Foods that a member has apart from the shared dish go into `others`, so
      // that nothing is counted twice.
      const shared = meal.shared.items.map(({ foodId }) => ({
        foodId,
        grams: groupAmountOf(meal, members, foodId).grams,
      }));
      const served = members.flatMap((member) => portionOf(meal, member).items);
      return {
        own: shared.filter(({ grams }) => grams > 0),
        others: served.filter((item) => isOwnFood(meal, item)),
      };
    },
  };
}

/** Where a member's offers of each kind are made. */
export type OfferSheets = Record<'portions' | 'stock', MealSheet>;

/** The head rebuilds from stock for everybody, the others for themselves. */
export function familySheets(family: Family, member: Member): OfferSheets {
  // For anybody but the owner both kinds are the same sheet, so a rebuild from stock changes their
  // own portion and leaves the shared food alone.
  const portions = portionSheet(family, member);
  return { portions, stock: member === family.owner ? sharedSheet(family) : portions };
}

/** Of the meals that the member really eats: the family's, if they have one. */
export function sheetsOf(member: Member): OfferSheets {
  const family = activeFamilyOf(member);
  // Without an active family both kinds work on the personal plan.
  return family
    ? familySheets(family, member)
    : { portions: personalSheet(member), stock: personalSheet(member) };
}
