import { z } from 'zod';
import { DONE } from '../frame/controls';
import { text, ymd } from '../frame/fields';
import { openRoute, type Area } from '../frame/route';
import { memberByEmail } from '../world/accounts';
import { slotSchema } from '../world/foodLog';
import { findFood } from '../world/foods/foods';
import { eatPlannedMeal } from '../world/mealConfirmation';
import { personalSheet } from '../world/offers/mealSheet';
import { patchPayload } from '../world/offers/patchPayload';
import { stageOffers } from '../world/offers/stagedOffers';

const amount = z.number().positive().optional();

const stage = openRoute(
  'POST /__control/plan/offer',
  {
    body: z.strictObject({
      email: text,
      kind: z.enum(['portions', 'stock', 'dish']),
      slots: z.array(slotSchema).min(1).optional(),
      ymd: ymd.optional(),
      food_id: text.refine(findFood, 'Expected a food of the catalogue').optional(),
      from_grams: amount,
      to_grams: amount,
      returns: z.boolean().optional(),
    }),
  },
  ({ world, body }) => {
    const sheet = personalSheet(memberByEmail(world, body.email));
    const contracts = stageOffers(sheet, body).map((offer) => patchPayload(sheet, offer));
    return { patch_contracts: contracts, base_revision: sheet.revision() };
  },
);

/** As if on another phone. With a `share` other than 1 the day drifts, and the service makes its own offers. */
const eat = openRoute(
  'POST /__control/plan/eat',
  {
    body: z.strictObject({
      email: text,
      slots: z.array(slotSchema).min(1),
      ymd: ymd.optional(),
      share: amount,
    }),
  },
  ({ world, body }) => {
    const member = memberByEmail(world, body.email);
    for (const slot of body.slots) eatPlannedMeal(member, body.ymd ?? world.clock.today(), slot, body.share);
    return DONE;
  },
);

export const offerControlsArea: Area = { routes: [], controls: [stage, eat] };
