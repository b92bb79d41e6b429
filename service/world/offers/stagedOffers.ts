import type { LocalDay } from '@/lib/localDay';
import { refusal } from '../../frame/answer';
import { isSameMeal, type Slot } from '../foodLog';
import { weighable } from '../foods/food';
import { foodById } from '../foods/foods';
import { formLike, substitutesFor } from '../foods/substitutes';
import { memberPart } from '../member';
import { itemsWithReplacement } from '../plan/foodReplacements';
import { mealFingerprint, type Meal, type MealItem } from '../plan/meal';
import { settingsOf } from '../plan/planWeeks';
import { dayBalance, macroAudit } from './dayBalance';
import { mealOn, type MealSheet } from './mealSheet';
import { makeOffer, mealsAfter, stableId, type Offer, type OfferKind } from './offer';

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

function offeredItems({ member }: MealSheet, meal: Meal, order: OfferOrder) {
  const [first] = meal.items;
  if (order.kind !== 'stock' || !first) {
    return withFirstItem(meal, (item) => ({ ...item, grams: order.to_grams ?? otherGrams(item) }));
  }
  const old = foodById(first.foodId);
  const [other = old] = substitutesFor(old, settingsOf(member).diet);
  return itemsWithReplacement(meal, first, formLike(old, other), {}).items;
}

/** Takes the place of the service's own offer of that kind, and of one staged before. */
export function stageOffers(sheet: MealSheet, order: OfferOrder): Offer[] {
  const { kind, slots = ['lunch'], food_id: foodId, from_grams: grams } = order;
  const date = sheet.dateOf(order.ymd ?? sheet.member.world.clock.today());
  if (!date) throw refusal(404, 'day_not_found');
  const placed = () =>
    sheet
      .meals(date)
      .flatMap((meal, mealIndex) =>
        slots.some((slot) => isSameMeal(slot, meal.slot)) ? [{ place: { ...date, mealIndex }, meal }] : [],
      );
  if (placed().length !== slots.length) throw refusal(404, 'meal_not_found');
  if (foodId || grams) {
    const prepared = (item: MealItem) => ({ foodId: foodId ?? item.foodId, grams: grams ?? item.grams });
    sheet.change(placed().map(({ place, meal }) => ({ place, items: withFirstItem(meal, prepared) })));
  }

  const proposals = placed().map((one) => ({ ...one, items: offeredItems(sheet, one.meal, order) }));
  const balance = dayBalance(sheet, date);
  const particulars = {
    kind,
    audit: macroAudit(balance, mealsAfter(balance.meals, proposals)),
    ...(kind === 'dish' && { recipe: { recipe_id: 'recipe_home_plate', recipe_title: 'Домашняя тарелка' } }),
    ...(kind === 'stock' && { previewId: stableId('preview_', sheet, proposals) }),
  };
  const offers = proposals.map((proposal) => makeOffer(sheet, proposal, particulars));
  stagedOf(sheet.member).set(kind, { offers, returns: order.returns });
  return offers;
}

/** Those that can still be taken, of the meals on this sheet. */
export function stagedOffers(sheet: MealSheet, kind: OfferKind): Offer[] {
  const { offers = [], returns } = stagedOf(sheet.member).get(kind) ?? {};
  return offers.filter((offer) => {
    const meal =
      offer.stream === sheet.stream && offer.day === sheet.dayAt(offer.place) && mealOn(sheet, offer.place);
    if (!meal || sheet.isEaten(offer.day, meal)) return false;
    return offer.applied ? returns : mealFingerprint(meal) === offer.fingerprint;
  });
}
