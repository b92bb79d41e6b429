import type { LocalDay } from '@/lib/localDay';
import { refusal } from '../../frame/answer';
import { isSameMeal, type Slot } from '../foodLog';
import { weighable } from '../foods/food';
import { foodById } from '../foods/foods';
import { memberPart } from '../member';
import type { PlacedMeal } from '../plan/placedMeals';
import type { Meal, MealItem } from '../plan/meal';
import { planDateOf } from '../plan/planCalendar';
import { dayBalance, macroAudit } from './dayBalance';
import type { OfferSheets } from './familySheets';
import { placedOn, type MealSheet } from './mealSheet';
import {
  makeOffer,
  mealsAfter,
  stableId,
  targetOf,
  type Offer,
  type OfferKind,
  type Proposal,
} from './offer';
import { standInsFor } from './stockAllocation';

/** An offer made to order, for tests and for trying screens. It concerns the first item of each meal. */
export interface OfferOrder {
  kind: OfferKind;
  /** Lunch unless given. */
  slots?: Slot[];
  /** Today unless given. */
  ymd?: LocalDay;
  /** Put in the plan first, which is a write of its own. */
  food_id?: string;
  from_grams?: number;
  /** Of portions and dishes; a rebuild from stock brings another food. */
  to_grams?: number;
  /** Stays on offer after it was taken, as with a service that lags behind. */
  returns?: boolean;
}

const stagedOf = memberPart(
  'stagedOffers',
  () => new Map<OfferKind, { offers: Offer[]; returns?: boolean }>(),
);

function withFirstItem({ items }: Meal, change: (item: MealItem) => MealItem): MealItem[] {
  const [first, ...others] = items.map((item, at) => (at === 0 ? change(item) : item));
  return first ? [first, ...others.filter((item) => item.foodId !== first.foodId)] : [];
}

function otherGrams({ foodId, grams }: MealItem): number {
  const food = foodById(foodId);
  const fewer = weighable(food, 0.8 * grams);
  return fewer < grams ? fewer : weighable(food, 2 * grams);
}

function otherAmount(placed: PlacedMeal, grams?: number): Proposal {
  return {
    ...placed,
    items: withFirstItem(placed.meal, (item) => ({ ...item, grams: grams ?? otherGrams(item) })),
  };
}

function otherFood(sheet: MealSheet, placed: PlacedMeal): Proposal {
  const onThePlate = placed.meal.items.map(({ foodId }) => foodId);
  const { own } = sheet.ingredients(placed);
  const onTheTable = [...onThePlate, ...own.map(({ foodId }) => foodId)];
  const swaps = own
    .filter(({ foodId }) => onThePlate.includes(foodId))
    .flatMap((item) =>
      standInsFor(sheet, item, onTheTable).map(({ foodId }) => ({
        oldFoodId: item.foodId,
        newFoodId: foodId,
      })),
    )
    .slice(0, 1);
  return { ...placed, swaps, items: sheet.swapped(placed, swaps) };
}

/** Takes the place of the service's own offer of that kind, and of one staged before. */
export function stageOffers(sheets: OfferSheets, order: OfferOrder) {
  const { kind, slots = ['lunch'], food_id: foodId, from_grams: grams } = order;
  const sheet = kind === 'stock' ? sheets.stock : sheets.portions;
  const date = planDateOf(sheet.calendar, order.ymd ?? sheet.member.world.clock.today());
  if (!date) throw refusal(404, 'day_not_found');
  const ordered = () =>
    placedOn(sheet, date).filter(({ meal }) => slots.some((slot) => isSameMeal(slot, meal.slot)));
  if (ordered().length !== slots.length) throw refusal(404, 'meal_not_found');
  if (foodId || grams) {
    const prepared = (item: MealItem) => ({ ...(foodId ? { foodId } : item), grams: grams ?? item.grams });
    sheets.portions.change(
      ordered().map(({ place, meal }) => ({ place, items: withFirstItem(meal, prepared) })),
    );
  }

  const proposals = ordered().map((placed) =>
    kind === 'stock' ? otherFood(sheet, placed) : otherAmount(placed, order.to_grams),
  );
  const balance = dayBalance(sheet, date);
  const particulars = {
    kind,
    audit: macroAudit(balance, mealsAfter(balance.meals, proposals)),
    ...(kind === 'dish' && { recipe: { recipe_id: 'recipe_home_plate', recipe_title: 'Домашняя тарелка' } }),
    ...(kind === 'stock' && { previewId: stableId('preview_', sheet, proposals) }),
  };
  const offers = proposals.map((proposal) => makeOffer(sheet, proposal, particulars));
  stagedOf(sheet.member).set(kind, { offers, returns: order.returns });
  return { sheet, offers };
}

/** Those that can still be taken, of the meals on this sheet. */
export function stagedOffers(sheet: MealSheet, kind: OfferKind): Offer[] {
  const { offers = [], returns } = stagedOf(sheet.member).get(kind) ?? {};
  return offers.filter((offer) => {
    const target = targetOf(sheet, offer);
    if (!target || offer.day < sheet.member.world.clock.today() || sheet.isEaten(offer.day, target.meal))
      return false;
    return offer.applied ? returns : sheet.fingerprint(target) === offer.fingerprint;
  });
}
