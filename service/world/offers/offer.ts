import { createHash } from 'node:crypto';
import type { LocalDay } from '@/lib/localDay';
import { memberPart } from '../member';
import type { PlacedMeal } from '../plan/placedMeals';
import type { Marks, Meal } from '../plan/meal';
import { dayAt } from '../plan/planCalendar';
import type { MacroAudit } from './dayBalance';
import { mealOn, type MealSheet, type SheetChange } from './mealSheet';

export const PATCH_KINDS = {
  portions: 'rebalance_remaining_meal_portions',
  stock: 'inventory_today_rebuild_meal',
  dish: 'chef_recipe_meal',
} as const;

export type OfferKind = keyof typeof PATCH_KINDS;

/** Other items for one meal, before they have an id. `meal` is as it was when they were computed. */
export interface Proposal extends PlacedMeal, Pick<SheetChange, 'items' | 'swaps'> {}

interface Particulars {
  kind: OfferKind;
  /** Of the day, once the offer and those made with it are taken. */
  audit: MacroAudit;
  recipe?: { recipe_id: string; recipe_title: string };
  previewId?: string;
}

export interface Offer extends Proposal, Particulars {
  id: string;
  stream: MealSheet['stream'];
  day: LocalDay;
  fingerprint: string;
  createdAt: string;
  applied?: true;
}

/** Every offer that was ever made, by id: a phone sends only the id back, and may do so days later. */
export const offersOf = memberPart('offers', () => new Map<string, Offer>());

/** Follows from the state alone, so it stays the same between reads and is new with every revision. */
export function stableId(prefix: string, sheet: MealSheet, basis: unknown): string {
  const text = JSON.stringify([sheet.member.userId, sheet.stream, sheet.revision(), basis]);
  return prefix + createHash('sha256').update(text).digest('hex').slice(0, 16);
}

export function makeOffer(sheet: MealSheet, proposal: Proposal, particulars: Particulars): Offer {
  const { member, stream } = sheet;
  const { place, items } = proposal;
  const day = dayAt(sheet.calendar, place);
  const fingerprint = sheet.fingerprint(proposal);
  const id = stableId('patch_', sheet, [
    particulars.kind,
    particulars.previewId,
    day,
    place,
    fingerprint,
    items,
  ]);
  const createdAt = member.world.clock.iso();
  const offer = offersOf(member).get(id) ?? {
    id,
    stream,
    day,
    fingerprint,
    createdAt,
    ...proposal,
    ...particulars,
  };
  // More may have been eaten since the same amounts were first offered.
  offer.audit = particulars.audit;
  offersOf(member).set(id, offer);
  return offer;
}

/** The offer's meal as it is now; none when the offer was made for another sheet, or for a plan that is gone. */
export function targetOf(sheet: MealSheet, { stream, day, place }: Offer): PlacedMeal | undefined {
  const meal = stream === sheet.stream && day === dayAt(sheet.calendar, place) && mealOn(sheet, place);
  return meal ? { place, meal } : undefined;
}

/** One day's meals once these proposals for that day are taken. */
export function mealsAfter(meals: readonly Meal[], proposals: readonly Proposal[]): Meal[] {
  return meals.map((meal, at) => {
    const proposal = proposals.find(({ place }) => place.mealIndex === at);
    return proposal ? { ...meal, items: proposal.items } : meal;
  });
}

export const idempotencyKeyOf = (offer: Offer) => `key_${offer.id}`;

/** A dish is cooked by its recipe: nothing else may change its foods or their amounts. */
export const isDish = (meal: Meal) => meal.marks?.recipe_patch_applied === true;

/** What an applied offer leaves on its meal and on each item; the app sets the same when it shows one early. */
export function marksOf({ id, kind, recipe, createdAt }: Offer): Record<'meal' | 'item', Marks> {
  const patch = { nutrition_plan_patch_id: id, nutrition_plan_patch_kind: PATCH_KINDS[kind] };
  const own: Record<OfferKind, [meal: Marks, item: Marks]> = {
    portions: [
      { portion_rebalance_patch_applied: true, portion_rebalance_patch_id: id },
      { portion_rebalance_patch_id: id, portion_rebalance_adjusted: true },
    ],
    stock: [
      { inventory_rebuild_patch_applied: true, inventory_rebuild_patch_id: id },
      { inventory_rebuild_patch_created_at: createdAt },
    ],
    dish: [
      { recipe_patch_applied: true, recipe_patch_id: id, recipe_patch_kind: PATCH_KINDS.dish, ...recipe },
      { recipe_patch_id: id, ...recipe },
    ],
  };
  const [meal, item] = own[kind];
  return { meal: { nutrition_plan_patch_applied: true, ...patch, ...meal }, item: { ...patch, ...item } };
}
