import { addDays, type LocalDay } from '@/lib/localDay';
import { clamp } from '@/lib/numbers';
import { activeFamilyOf, membersOf, raiseFamilyRevision, type Family } from '../family/family';
import { loggedItems } from '../foodLog';
import { findFood, purchaseOf } from '../foods/foods';
import type { Member } from '../member';
import { DAY_INDICES } from '../plan/planCalendar';
import { partOf } from '../world';

interface Entry {
  /** Everything ever bought in the week, whatever became of it. */
  purchasedGrams: number;
  /** What was at home at the last entry, and how much had been eaten by then. */
  countedGrams: number;
  consumedBeforeGrams: number;
  purchasedAt: string | null;
}

interface Balance {
  purchasedGrams: number;
  consumedGrams: number;
  availableGrams: number;
  /** Null while the food is not ticked. Eating it up leaves the tick. */
  purchasedAt: string | null;
}

export type Stock = ReturnType<typeof stockOf>;

const NOTHING: Entry = { purchasedGrams: 0, countedGrams: 0, consumedBeforeGrams: 0, purchasedAt: null };

/** By week, then by the id of a food as it is bought, which is also the key of its shopping row. */
const shelvesOf = partOf('stock', (_owner: Member | Family) => new Map<LocalDay, Map<string, Entry>>());

/** Read from the food logs, so that a meal taken back returns to the shelf. */
function consumedInWeek(eaters: Member[], weekKey: LocalDay): Map<string, number> {
  const days = DAY_INDICES.map((dayIndex) => addDays(weekKey, dayIndex));
  const consumed = new Map<string, number>();
  for (const item of eaters.flatMap((member) => days.flatMap((day) => loggedItems(member, day)))) {
    const eaten = item.confirmed && findFood(item.food_id ?? '');
    if (!eaten) continue;
    const { food, grams } = purchaseOf(eaten, item.grams);
    consumed.set(food.id, (consumed.get(food.id) ?? 0) + grams);
  }
  return consumed;
}

/** One week's food at home, as it stands at the moment of asking: take a new one for each request. */
function stockOf(owner: Member | Family, eaters: Member[], weekKey: LocalDay, family: Family | undefined) {
  const shelf = shelvesOf(owner).get(weekKey) ?? new Map<string, Entry>();
  shelvesOf(owner).set(weekKey, shelf);
  const consumed = consumedInWeek(eaters, weekKey);

  function balanceOf(foodId: string): Balance {
    const { purchasedGrams, countedGrams, consumedBeforeGrams, purchasedAt } = shelf.get(foodId) ?? NOTHING;
    const consumedGrams = consumed.get(foodId) ?? 0;
    const availableGrams = clamp(countedGrams - (consumedGrams - consumedBeforeGrams), 0, countedGrams);
    return { purchasedGrams, consumedGrams, availableGrams, purchasedAt };
  }

  /** More than there was counts as bought; less leaves the history of purchases as it is. */
  function count(foodId: string, grams: number, isPurchased = grams > 0) {
    const before = balanceOf(foodId);
    shelf.set(foodId, {
      purchasedGrams: before.purchasedGrams + Math.max(0, grams - before.availableGrams),
      countedGrams: grams,
      consumedBeforeGrams: before.consumedGrams,
      purchasedAt: isPurchased ? (before.purchasedAt ?? owner.world.clock.iso()) : null,
    });
    if (family) raiseFamilyRevision(family, 'inventory');
  }

  return {
    balanceOf,
    /** Every food that was ever entered. */
    foodIds: () => [...shelf.keys()],
    set: (foodId: string, grams: number) => count(foodId, grams),
    add: (foodId: string, grams: number) => count(foodId, balanceOf(foodId).availableGrams + grams),
    /** A tick on a row that has one already buys nothing more. */
    tick(foodId: string, plannedGrams: number) {
      if (!balanceOf(foodId).purchasedAt) count(foodId, plannedGrams, true);
    },
  };
}

/** Also holds the marks of a member's own list in a family. */
export function personalStock(member: Member, weekKey: LocalDay): Stock {
  return stockOf(member, [member], weekKey, activeFamilyOf(member));
}

export function familyStock(family: Family, weekKey: LocalDay): Stock {
  return stockOf(family, membersOf(family), weekKey, family);
}

/** Whoever joins has eaten from another kitchen until then, and whoever leaves takes nothing back. */
export function withSameStock(family: Family, changeMembers: () => void) {
  const before = [...shelvesOf(family)].map(([weekKey, shelf]) => {
    const { balanceOf, foodIds } = familyStock(family, weekKey);
    return { weekKey, shelf, left: foodIds().map((id) => [id, balanceOf(id).availableGrams] as const) };
  });
  changeMembers();
  for (const { weekKey, shelf, left } of before) {
    const { balanceOf } = familyStock(family, weekKey);
    for (const [id, countedGrams] of left) {
      const consumedBeforeGrams = balanceOf(id).consumedGrams;
      shelf.set(id, { ...(shelf.get(id) ?? NOTHING), countedGrams, consumedBeforeGrams });
    }
  }
}
