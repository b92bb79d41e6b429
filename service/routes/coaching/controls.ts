import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { text, ymd } from '../../frame/fields';
import { openRoute, type Area } from '../../frame/route';
import { memberByEmail } from '../../world/accounts';
import { endLink } from '../../world/coaching/endLink';
import {
  grant,
  linkOfWard,
  raiseRole,
  SCOPES,
  setTrainerStatus,
  standingOf,
} from '../../world/coaching/links';
import { termsOf } from '../../world/coaching/programTerms';
import { rolePayload } from '../../world/coaching/role';
import { addPlainWorkout, workoutsOf } from '../../world/coaching/workouts';
import type { Member } from '../../world/member';

const scopes = z.array(z.enum(SCOPES));

function linkOf(ward: Member) {
  const link = linkOfWard(ward);
  if (!link) throw refusal(409, 'coaching_not_linked');
  return link;
}

/** As if the trainer had ended it. */
const end = openRoute(
  'POST /__control/coaching/end',
  { body: z.strictObject({ ward: text }) },
  ({ world, body }) => {
    const ward = memberByEmail(world, body.ward);
    endLink(linkOf(ward));
    return rolePayload(ward);
  },
);

const changeTrainer = openRoute(
  'POST /__control/coaching/trainer',
  {
    body: z.strictObject({
      email: text.default('trainer'),
      status: z.enum(['none', 'active', 'suspended', 'closed']),
    }),
  },
  ({ world, body }) => {
    const trainer = memberByEmail(world, body.email);
    setTrainerStatus(trainer, body.status);
    return rolePayload(trainer);
  },
);

/** `blocked` leaves the share fund and the member's own publications; `may_return` is about becoming a trainer. */
const changeSection = openRoute(
  'POST /__control/coaching/section',
  {
    body: z.strictObject({
      email: text.default('trainer'),
      blocked: z.boolean().default(false),
      may_return: z.boolean().default(true),
    }),
  },
  ({ world, body }) => {
    const member = memberByEmail(world, body.email);
    Object.assign(standingOf(member), { isBlocked: body.blocked, mayNotReturn: !body.may_return });
    raiseRole(member);
    return rolePayload(member);
  },
);

/** As if on the ward's other phone. */
const changeConsent = openRoute(
  'POST /__control/coaching/consent',
  { body: z.strictObject({ ward: text, scopes }) },
  ({ world, body }) => {
    const ward = memberByEmail(world, body.ward);
    linkOf(ward);
    grant(ward, body.scopes);
    return { scopes: body.scopes };
  },
);

/** One more workout by the trainer, with that many sets; today unless a day is given. */
const addWorkout = openRoute(
  'POST /__control/coaching/workout',
  {
    body: z.strictObject({
      ward: text,
      day: ymd.optional(),
      title: text.default('Дополнительная тренировка'),
      sets: z.int().min(1).max(200).default(6),
    }),
  },
  ({ world, body }) => {
    const ward = memberByEmail(world, body.ward);
    return addPlainWorkout(ward, linkOf(ward).trainer, { day: world.clock.today(), ...body });
  },
);

const changeTerms = openRoute(
  'POST /__control/coaching/terms',
  { body: z.strictObject({ version: text.optional(), published: z.boolean().optional() }) },
  ({ world, body }) => Object.assign(termsOf(world), body),
);

export const coachingControlsArea: Area = {
  routes: [],
  controls: [end, changeTrainer, changeSection, changeConsent, addWorkout, changeTerms],
  describe: (member) => ({
    coaching: { role: rolePayload(member), workouts: [...workoutsOf(member).values()] },
  }),
};
