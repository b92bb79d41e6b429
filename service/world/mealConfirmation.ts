import { z } from 'zod';
import type { LocalDay } from '@/lib/localDay';
import { roundTo } from '@/lib/numbers';
import { refusal } from '../frame/answer';
import { text } from '../frame/fields';
import { activeFamilyOf, raiseFamilyRevision } from './family/family';
import { mealsToEat } from './family/familyWeeks';
import { dayLogOf, isMealConfirmed, isSameMeal, type ListScope, type LogItem, type Slot } from './foodLog';
import { MACRO_KEYS, macrosOf, MICRONUTRIENT_KEYS, type Per100 } from './foods/food';
import type { Member } from './member';
import { acceptPer100, knownPer100, macrosSchema, refuseNegative, sentPer100Schema } from './ownFoods';
import { itemPayload } from './plan/mealPayload';

const PLAN_COPY = 'plan_day_snapshot';

export const snapshotItemSchema = z.looseObject({
  id: text,
  food_id: z.string().nullable(),
  name: text,
  grams: z.number(),
  per100: sentPer100Schema,
  macros: macrosSchema,
});

type SnapshotItem = z.output<typeof snapshotItemSchema>;

interface Meal {
  day: LocalDay;
  scope: ListScope;
  slot: Slot;
}

export function markEaten(item: LogItem, slot: Slot) {
  item.confirmed = true;
  item.consumption_status = 'confirmed';
  item.meal_slot = slot;
  item.confirmation_meal_slot = slot;
}

/** The ration builder shows items without a meal of their own under breakfast. */
function belongsTo({ scope, slot }: Meal, item: LogItem): boolean {
  const isLoose = scope === 'ration_builder' && ['other', 'extra'].includes(item.meal_slot);
  return (
    item.list_scope === scope &&
    (isSameMeal(item.meal_slot, slot) || (isLoose && isSameMeal('breakfast', slot)))
  );
}

/** In a snapshot a micronutrient of 0 means unknown, and of a made-up food only the amounts are to be trusted. */
function per100From(member: Member, { food_id: foodId, grams, per100, macros }: SnapshotItem): Per100 {
  const known = knownPer100(member, foodId);
  const values = macrosSchema.parse(per100);
  if (!known && grams > 0)
    for (const key of MACRO_KEYS) values[key] = roundTo((macros[key] * 100) / grams, 2);
  const micronutrients = MICRONUTRIENT_KEYS.flatMap((key) => {
    const value = known ? known[key] : per100[key] || undefined;
    return value === undefined ? [] : [[key, value] as const];
  });
  return acceptPer100({ ...values, ...Object.fromEntries(micronutrients) });
}

function plannedItems(member: Member, { day, slot }: Meal, share = 1): SnapshotItem[] {
  const planned = mealsToEat(member, day).find((meal) => isSameMeal(meal.slot, slot));
  const items = planned?.items.map((item) => itemPayload({ ...item, grams: item.grams * share })) ?? [];
  return items.map((item) => ({ ...item, macros: macrosOf(item.per100, item.grams) }));
}

/** Takes the place of earlier copies, and of food added by hand that the snapshot has as well. */
function copyFromPlan(member: Member, meal: Meal, snapshot: SnapshotItem[]) {
  refuseNegative(snapshot.map((item) => item.grams));
  const log = dayLogOf(member, meal.day);
  const isInSnapshot = (item: LogItem) => snapshot.some(({ food_id: id }) => id && id === item.food_id);
  const replaced = log.items.filter(
    (item) => belongsTo(meal, item) && (item.source === PLAN_COPY || (!item.confirmed && isInSnapshot(item))),
  );
  const copies = snapshot.map((sent, index): LogItem => {
    const per100 = per100From(member, sent);
    const earlier = replaced[index];
    return {
      note: null,
      ...sent,
      // After a repeat the app may still delete by the ids of the first answer.
      id: earlier?.food_id === sent.food_id ? earlier.id : member.world.newId('log_'),
      per100,
      macros: macrosOf(per100, sent.grams),
      meal_slot: meal.slot,
      list_scope: 'plan_day',
      source: PLAN_COPY,
      confirmed: false,
    };
  });
  log.items = [...log.items.filter((item) => !replaced.includes(item)), ...copies];
}

function refuseFutureMeal(member: Member, day: LocalDay) {
  if (day > member.world.clock.today()) {
    throw refusal(422, 'future_meal_confirmation_not_allowed', 'Этот день ещё не наступил.');
  }
}

/** In the meal given, else each in its own. `closesDay`: it was the last meal of the day, for the first time. */
export function eatItems(member: Member, day: LocalDay, items: LogItem[], slot?: Slot) {
  for (const item of items) markEaten(item, slot ?? item.meal_slot);
  const family = activeFamilyOf(member);
  if (family) raiseFamilyRevision(family, 'dayLog');

  const log = dayLogOf(member, day);
  // Every schedule ends with dinner, under one name or the other.
  const closesDay = !log.lastMealWasConfirmed && isMealConfirmed(member, day, 'dinner');
  log.lastMealWasConfirmed ||= closesDay;
  return { closesDay };
}

/** Marks what the meal holds as eaten. */
export function confirmMeal(member: Member, meal: Meal, snapshot?: SnapshotItem[] | null) {
  const { day, scope, slot } = meal;
  if (scope === 'plan_day') refuseFutureMeal(member, day);
  if (isMealConfirmed(member, day, slot, scope === 'plan_day' ? 'ration_builder' : 'plan_day')) {
    throw refusal(
      409,
      'meal_already_confirmed_elsewhere',
      'Этот приём пищи уже подтверждён в другом списке.',
    );
  }
  const log = dayLogOf(member, day);
  const itemsOfMeal = () => log.items.filter((item) => belongsTo(meal, item));
  if (scope === 'plan_day') {
    if (snapshot) copyFromPlan(member, meal, snapshot);
    else if (itemsOfMeal().length === 0) copyFromPlan(member, meal, plannedItems(member, meal));
  }
  return eatItems(member, day, itemsOfMeal(), slot);
}

/** Confirms a meal as it is planned, or with that share of every amount. */
export function eatPlannedMeal(member: Member, day: LocalDay, slot: Slot, share?: number) {
  const meal = { day, slot, scope: 'plan_day' } as const;
  confirmMeal(member, meal, plannedItems(member, meal, share));
}
