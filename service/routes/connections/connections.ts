/*
 * Serves a member's connection pages and two control routes that change parcels and quotas. The
 * pages share one builder, which takes a path and a reader of the member, so a new page needs only
 * those two. Changes are made in the member's own records, which the pages and the area's
 * description then read.
 */
import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { text } from '../../frame/fields';
import { openRoute, route, type Area } from '../../frame/route';
import { memberByEmail } from '../../world/accounts';
import { acceptancesOf, historyOf } from '../../world/connections/history';
import { advance, shipmentsOf, STAGES, type Stage } from '../../world/connections/shipments';
import type { Member } from '../../world/member';
import { quotaRecords, quotasOf } from '../../world/quotas';
import { askBank } from '../../world/supply/settlement';

/** What a member page shows, as it stands once the bank has been asked. */
const page = (path: `/connections/${string}`, read: (member: Member) => object) =>
  route(`GET ${path}`, { query: { user_id: text } }, ({ member }) => {
    // The order matters: what the bank's answer changes in the member has to be there before the
    // page is read.
    askBank(member);
    return read(member);
  });

/** Moves the member's latest parcel, or the one named, with its dates and its push notice. */
const moveShipment = openRoute(
  'POST /__control/shipments',
  {
    body: z.strictObject({
      email: text,
      shipment_id: text.optional(),
      stage: z.enum(Object.keys(STAGES) as Stage[]),
    }),
  },
  ({ world, body }) => {
    const member = memberByEmail(world, body.email);
    askBank(member);
    // Without a shipment_id the condition holds for every parcel, so the last in the list is
    // taken. An id that fits none of the member's parcels ends in the 404.
    const shipment = shipmentsOf(member).findLast(
      ({ shipment_id }) => !body.shipment_id || shipment_id === body.shipment_id,
    );
    if (!shipment) throw refusal(404, 'shipment_not_found');
    advance(member, shipment, body.stage);
    return shipment;
  },
);

/** Leaves that share of the member's quotas; with none, they have run out. */
const setQuotas = openRoute(
  'POST /__control/quotas',
  { body: z.strictObject({ email: text, remain_share: z.number().min(0).max(1) }) },
  ({ world, body }) => {
    const quotas = quotasOf(memberByEmail(world, body.email));
    for (const { total, used, remain } of quotas) {
      for (const metric of Object.keys(total) as (keyof typeof total)[]) {
        // What is used is derived from the rounded remainder, so the two still add up to the
        // total: a total of 5 with a share of 0.5 leaves 3 and counts 2 as used. A metric without
        // a total counts as 0.
        const amount = total[metric] ?? 0;
        remain[metric] = Math.round(amount * body.remain_share);
        used[metric] = amount - remain[metric];
      }
    }
    return quotas;
  },
);

export const connectionsArea: Area = {
  routes: [
    page('/connections/summary', (member) => ({ history_events_count: historyOf(member).length })),
    page('/connections/shipments', shipmentsOf),
    page('/connections/acceptances', acceptancesOf),
    page('/connections/history', historyOf),
    page('/connections/quotas', quotaRecords),
  ],
  controls: [moveShipment, setQuotas],
  describe: (member) => ({ quotas: quotasOf(member), shipments: shipmentsOf(member) }),
};
