import { z } from 'zod';
import { DONE } from '../../frame/controls';
import { text } from '../../frame/fields';
import { openRoute, route, type Area } from '../../frame/route';
import { pickupPointSchema, savedPointsOf, savePoint } from '../../world/supply/pickupPoints';
import { findItem, findProgramme } from '../../world/supply/programmes';
import { baseFeesOf, findTier, quoteDelivery, type CarrierCode } from '../../world/supply/tiers';
import type { World } from '../../world/world';
import { withSignInMessage } from './withSignInMessage';

const listPoints = route('GET /supply/profile/pickup-points', { query: { user_id: text } }, ({ member }) => ({
  ok: true,
  items: savedPointsOf(member),
}));

const keepPoint = route(
  'POST /supply/profile/pickup-points',
  { body: pickupPointSchema },
  ({ member, body }) => ({ ok: true, item: savePoint(member, body) }),
);

const parcelSchema = z.strictObject({
  program_id: text,
  item_id: text,
  tier_id: text,
  flavor_id: text.nullable(),
});

function previewTariff(world: World, carrier: CarrierCode, parcel: z.output<typeof parcelSchema>) {
  const programme = findProgramme(parcel.program_id);
  const item = findItem(programme, parcel.item_id);
  const tier = findTier(world, programme, item, parcel.flavor_id, parcel.tier_id);
  return { ok: true, ...quoteDelivery(world, carrier, tier) };
}

const previewOzon = openRoute(
  'POST /supply/delivery/ozon/preview-pickup-tariff',
  { body: parcelSchema.extend({ map_point_id: text }) },
  ({ world, body }) => previewTariff(world, 'ozon', body),
);

const previewFivepost = openRoute(
  'POST /supply/delivery/fivepost/c2c/preview-pickup-tariff',
  {
    body: parcelSchema.extend({
      pickup_point_id: text,
      provider_point_id: text.nullable(),
      pickup_point_city: text.nullable(),
    }),
  },
  ({ world, body }) => previewTariff(world, 'fivepost', body),
);

const setFee = openRoute(
  'POST /__control/supply/delivery-fee',
  { body: z.strictObject({ carrier_code: z.enum(['fivepost', 'ozon']), fee_rub: z.number().min(0) }) },
  ({ world, body }) => {
    baseFeesOf(world)[body.carrier_code] = body.fee_rub;
    return DONE;
  },
);

export const supplyDeliveryArea: Area = {
  routes: [listPoints, withSignInMessage(keepPoint), previewOzon, previewFivepost],
  controls: [setFee],
  describe: (member) => ({ pickup_points: savedPointsOf(member) }),
};
