import { z } from 'zod';
import { refusal } from '../frame/answer';
import { per100Of, type Per100 } from './foods/food';
import { findFood } from './foods/foods';
import { memberPart, type Member } from './member';
import { SUPPLY_FOODS } from './supplyFoods';

export const macrosSchema = z.object({
  kcal: z.number(),
  protein: z.number(),
  fat: z.number(),
  carbs: z.number(),
});

/** As the app sends it: the short names `p`, `f` and `c` are ours to add. */
export const sentPer100Schema = macrosSchema.extend({
  fiber_g: z.number().optional(),
  sugar_g: z.number().optional(),
  calcium_mg: z.number().optional(),
  iron_mg: z.number().optional(),
  omega3_g: z.number().optional(),
  sodium_mg: z.number().optional(),
});

export interface OwnFood {
  library_food_id: string;
  title: string;
  brand: string | null;
  barcode?: string | null;
  per100: Per100;
  default_amount: number | null;
  default_unit: 'g' | 'ml' | 'pcs';
  source: 'manual' | 'fooddb_copy' | 'supply_catalog_copy';
  source_food_id: string | null;
  tags: string[];
  visibility: 'private';
  request_id: string;
  deleted_at?: string;
}

/** Newest first, deleted ones included. */
export const ownFoodsOf = memberPart('ownFoods', (): OwnFood[] => []);

/** From the catalogue, the supply goods or the member's own library. */
export function knownPer100(member: Member, foodId: string | null): Per100 | undefined {
  if (!foodId) return undefined;
  const food =
    findFood(foodId) ??
    SUPPLY_FOODS.find(({ id }) => id === foodId) ??
    ownFoodsOf(member).find((own) => own.library_food_id === foodId);
  return food?.per100;
}

/** Numbers come as the member typed them, so a negative one is a refusal and no breach of the contract. */
export function refuseNegative(amounts: (number | undefined)[]) {
  if (amounts.some((amount = 0) => amount < 0)) {
    throw refusal(422, 'negative_amount', 'Значения не могут быть отрицательными.');
  }
}

export function acceptPer100(sent: z.output<typeof sentPer100Schema>): Per100 {
  refuseNegative(Object.values(sent));
  return per100Of(sent);
}
