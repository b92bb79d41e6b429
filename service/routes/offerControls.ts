/*
 * Puts plan offers in place on demand for a member found by email. The offers are staged on one of
 * the member's sheets and returned as the contracts that a client would send back to take them.
 */
import { z } from 'zod';
import { text, ymd } from '../frame/fields';
import { openRoute, type Area } from '../frame/route';
import { memberByEmail } from '../world/accounts';
import { slotSchema } from '../world/foodLog';
import { findFood } from '../world/foods/foods';
import { sheetsOf } from '../world/offers/familySheets';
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
    const { sheet, offers } = stageOffers(sheetsOf(memberByEmail(world, body.email)), body);
    // Contracts and base_revision come from the sheet that stageOffers chose, so they belong
    // together.
    const contracts = offers.map((offer) => patchPayload(sheet, offer));
    return { patch_contracts: contracts, base_revision: sheet.revision() };
  },
);

export const offerControlsArea: Area = { routes: [], controls: [stage] };
