import { z } from 'zod';
import { refusal, textRefusal } from '../../frame/answer';
import { text } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import type { Member } from '../../world/member';
import { quotasOf } from '../../world/quotas';
import {
  deliverTo,
  draftEnrollment,
  enrollmentRecord,
  enrollmentsOf,
  findEnrollment,
  RULES,
} from '../../world/supply/enrollments';
import { findPlace, savedPointsOf, type CarrierPoint } from '../../world/supply/pickupPoints';
import { askBank } from '../../world/supply/settlement';
import { needMembership } from './needMembership';
import { withSignInMessage } from './withSignInMessage';

const enrollment = { params: { id: text } };
const owner = { user_id: z.string().nullable() };
const notSent = z.null();

const choiceSchema = z.object({
  program_id: text,
  item_id: text,
  tier_id: text,
  flavor_id: text,
  delivery_option_id: text,
  payment_option_id: text,
});

const draft = route(
  'POST /supply/enrollments/draft',
  {
    body: z.strictObject({
      ...choiceSchema.shape,
      ...owner,
      rules_version: z.literal(RULES.version),
      weight_kg: z.number().nullable(),
      goal: z.enum(['maintenance', 'cut', 'gain']).nullable(),
      experience: z.string().nullable(),
      allergies: z.array(z.never()),
      religion: notSent,
      days_per_week: notSent,
      equipment: notSent,
      training_style: notSent,
      ramp_in_weeks: notSent,
      targets_per_day: notSent,
      macros: notSent,
      energy: notSent,
    }),
  },
  ({ member, body }) => {
    needMembership(member);
    return { ok: true, enrollment: { enrollment_id: draftEnrollment(member, choiceSchema.parse(body)).id } };
  },
);

function selectPoint(member: Member, enrollmentId: string, point: CarrierPoint | undefined) {
  needMembership(member);
  const chosen = findEnrollment(member, enrollmentId);
  if (!point) throw textRefusal(404, 'Pickup point not found');
  deliverTo(member, chosen, point);
  return { ok: true };
}

const selectOzonPoint = route(
  'POST /supply/enrollments/:id/select-ozon-pickup-point',
  { ...enrollment, body: z.strictObject({ ...owner, map_point_id: text }) },
  ({ member, params, body }) => {
    const place = { carrier_code: 'ozon', provider_point_id: body.map_point_id } as const;
    return selectPoint(member, params.id, findPlace(member, place));
  },
);

const selectFivepostPoint = route(
  'POST /supply/enrollments/:id/select-fivepost-pickup-point',
  { ...enrollment, body: z.strictObject({ ...owner, pickup_point_id: text }) },
  ({ member, params, body }) => {
    const point = savedPointsOf(member).find((each) => each.pickup_point_id === body.pickup_point_id);
    return selectPoint(member, params.id, point);
  },
);

const read = route('GET /supply/enrollments/:id', enrollment, ({ member, params }) => {
  const found = findEnrollment(member, params.id);
  askBank(member);
  return { ok: true, enrollment: enrollmentRecord(member, found) };
});

const readQuota = route('GET /supply/enrollments/:id/quota', enrollment, ({ member, params }) => {
  const quota = quotasOf(member).find((each) => each.enrollment_id === params.id);
  if (!quota) throw refusal(404, 'supply_quota_not_found', 'Квота ещё не открыта.');
  return { ok: true, quota: { totals: quota.total, remain: quota.remain, used: quota.used } };
});

export const supplyEnrollmentsArea: Area = {
  routes: [...[draft, selectOzonPoint, selectFivepostPoint].map(withSignInMessage), read, readQuota],
  describe: (member) => ({
    enrollments: enrollmentsOf(member).map((each) => enrollmentRecord(member, each)),
  }),
};
