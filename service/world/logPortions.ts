import { z } from 'zod';
import { refusal } from '../frame/answer';
import { text } from '../frame/fields';
import type { ListScope, LogItem, Slot } from './foodLog';
import { macrosOf } from './foods/food';
import type { Member } from './member';
import { acceptPer100, knownPer100, refuseNegative, sentPer100Schema } from './ownFoods';

const detail = z.string().nullish();

export const portionSchema = z.object({
  food_id: z.string().nullable(),
  name: text,
  grams: z.number(),
  source: text,
  note: z.string().nullable().default(null),
  per100_override: sentPer100Schema.partial().nullish(),
  variant_id: detail,
  variant_group_id: detail,
  method: detail,
  state: detail,
});

type PlacedPortion = z.output<typeof portionSchema> & { meal_slot: Slot; list_scope: ListScope };

export function newLogItem(member: Member, { per100_override: override, ...sent }: PlacedPortion): LogItem {
  const known = knownPer100(member, sent.food_id);
  if (!known && !override) throw refusal(422, 'food_not_found');
  refuseNegative([sent.grams]);
  const per100 = acceptPer100({ kcal: 0, protein: 0, fat: 0, carbs: 0, ...known, ...override });
  const macros = macrosOf(per100, sent.grams);
  return { ...sent, id: member.world.newId('log_'), per100, macros, confirmed: false };
}
