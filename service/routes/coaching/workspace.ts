/*
 * The trainer's workspace: a paged roster of wards, the card of one ward's day, a ward's profile,
 * and one command route for reports, targets and aliases. The `kind` of a command selects both its
 * schema and the function that carries it out, and each of these returns the new revision for the
 * client to send next time. Who may do what differs by kind, so access is decided in those
 * functions and not in the route.
 */
import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { revision, text, ymd } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import {
  accessTo,
  accessWith,
  refuseOtherConsent,
  refuseStale,
  trainerAccess,
} from '../../world/coaching/access';
import { dayCard, rosterCard } from '../../world/coaching/dayCard';
import { isInForce, linkInForce, linksOfTrainer, newRevision } from '../../world/coaching/links';
import { takeWorkoutReport } from '../../world/coaching/reports';
import { assignTargets, targetRevisionOf } from '../../world/coaching/targets';
import type { Member } from '../../world/member';
import { macrosSchema } from '../../world/ownFoods';
import { applyOnce, coachingRoutes, folded, requestId, typedNumber } from './coachingRoutes';

const PAGE = 20;
const ICONS = [
  '',
  'smile',
  'dinosaur',
  'ghost',
  'archer',
  'dumbbell',
  'banana',
  'steak',
  'holy-bomb',
  'web',
] as const;

/** Whatever else the planned set carried comes back with it. */
const reportedSet = z.looseObject({
  exercise_index: z.int().min(0),
  set_index: z.int().min(0),
  reps: typedNumber.optional(),
  seconds: typedNumber.optional(),
  load_kg: typedNumber,
  rir: typedNumber,
  rest_seconds: typedNumber,
});

const common = z.strictObject({ request_id: requestId, ward_id: text, base_revision: revision });

/**
 * `common` is strict and stays so when extended, so a field of one kind sent with another is
 * refused instead of ignored.
 */
const commandSchema = z.discriminatedUnion('kind', [
  common.extend({
    kind: z.literal('report'),
    workout_id: text,
    workout_revision: revision,
    status: z.enum(['completed', 'partial', 'skipped']),
    sets: z.array(reportedSet),
    note: z.string(),
  }),
  common.extend({
    kind: z.literal('targets'),
    link_id: text.nullable(),
    consent_revision: revision.nullable(),
    effective_day: ymd,
    ...macrosSchema.shape,
  }),
  common.extend({ kind: z.literal('alias'), link_id: text, alias: z.string(), icon: z.enum(ICONS) }),
]);

type Command = z.output<typeof commandSchema>;

function report(member: Member, command: Extract<Command, { kind: 'report' }>) {
  // A report is accepted only from the ward it is about; a trainer cannot send one on a ward's
  // behalf.
  if (command.ward_id !== member.userId) throw refusal(422, 'coaching_report_invalid');
  return takeWorkoutReport(member, command);
}

function setTargets(member: Member, command: Extract<Command, { kind: 'targets' }>) {
  const access = accessWith(member, command.ward_id, 'food.assign');
  // Members set their own targets only while no link is in force. With one, the trainer decides,
  // and this is tested before consent and revision.
  if (access.isOwn && linkInForce(member)) throw refusal(403, 'coaching_targets_set_by_trainer');
  refuseOtherConsent(access, command);
  // The revision belongs to the ward's targets, not to the caller, so a trainer and a ward
  // changing them are measured against the same number.
  refuseStale(command.base_revision, targetRevisionOf(access.ward));
  const { kcal, protein, fat, carbs, effective_day: effectiveDay } = command;
  const daily = { kcal, protein, fat, carbs };
  // Zero is refused too, for each of the four values: 2000 kcal with 0 carbs does not pass.
  if (Object.values(daily).some((value) => value <= 0)) throw refusal(422, 'coaching_targets_invalid');
  if (effectiveDay < member.world.clock.today()) throw refusal(409, 'coaching_day_passed');
  return assignTargets(access.ward, { effectiveDay, source: access.isOwn ? 'self' : 'trainer', daily });
}

function rename(member: Member, command: Extract<Command, { kind: 'alias' }>) {
  const { link } = trainerAccess(member, command.ward_id);
  // Used on an id instead of a revision: if the link has been replaced since the client read it,
  // the alias must not land on the new one.
  refuseStale(command.link_id, link.id);
  refuseStale(command.base_revision, link.alias.revision);
  // The alias has a revision of its own, so renaming is checked only against earlier renames.
  link.alias = { name: command.alias.trim(), icon: command.icon, revision: newRevision(member) };
  return link.alias.revision;
}

/**
 * The kinds `report` and `targets` are tested by name and `alias` is what remains, so a fourth
 * kind needs a branch here.
 */
function carryOut(member: Member, command: Command): number {
  if (command.kind === 'report') return report(member, command);
  return command.kind === 'targets' ? setTargets(member, command) : rename(member, command);
}

const readRoster = route(
  'GET /coaching/workspace/roster',
  { query: { day: ymd, q: z.string(), after: z.string().regex(/^\d*$/) } },
  ({ member, query }) => {
    // Cards are built and filtered before paging, so the cursor counts matching cards. The search
    // looks at alias and name together, folded the same way as the query.
    const cards = linksOfTrainer(member)
      .filter(isInForce)
      .map((link) => rosterCard(link, query.day))
      .filter(({ full_name: name, alias }) => folded(`${alias} ${name}`).includes(folded(query.q.trim())));
    // The cursor is an offset. An empty one becomes 0, so with 30 cards the first page is 0 to 20
    // and returns '20'; the second ends at 40, past the last card, and returns null.
    const end = Number(query.after) + PAGE;
    return {
      items: cards.slice(end - PAGE, end),
      next_cursor: end < cards.length ? String(end) : null,
    };
  },
);

const readDetail = route(
  'GET /coaching/workspace/detail',
  { query: { ward_id: text, day: ymd } },
  ({ member, query }) => dayCard(accessTo(member, query.ward_id), query.day),
);

/**
 * Profiles keep these answers in Russian, while the client receives fixed English codes.
 */
const GENDERS = { М: 'male', Ж: 'female' } as const;
const GOALS = {
  Похудение: 'lose',
  'Рекомпозиция тела': 'recomp',
  'Набор массы': 'gain',
  Поддержание: 'maintain',
} as const;

const readProfile = route(
  'GET /coaching/wards/:ward_id/profile',
  { params: { ward_id: text } },
  ({ member, params }) => {
    const { profile, userId } = accessWith(member, params.ward_id, 'profile.read').ward;
    // A ward without a profile, or with answers left out, yields null for each missing value, so
    // the shape of the reply stays the same.
    const { gender = null, age = null, height = null, weight = null } = profile?.basic ?? {};
    const goal = profile?.goal.goal;
    return {
      schema_version: 'coaching_profile_projection_v1',
      ward_id: userId,
      editable: false,
      basic: { gender: gender && GENDERS[gender], age, height, weight },
      goal: { goal: goal ? GOALS[goal] : null },
    };
  },
);

const sendCommand = route('POST /coaching/workspace/command', { body: commandSchema }, ({ member, body }) =>
  applyOnce(member, body, () => ({ revision: carryOut(member, body) })),
);

export const coachingWorkspaceArea: Area = {
  routes: coachingRoutes([readRoster, readDetail, readProfile, sendCommand]),
};
