/*
 * Carries out account deletions in two ways: by a request with a receipt whose status can be asked
 * for, and at once. A request is recorded in the world and takes its successive statuses from a
 * queue there, one when accepted and one per check. Reaching 'completed' is what removes the
 * member; the record outlives them, so later checks still find it. A control route replaces the
 * queue.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import { MINUTE_MS } from '@/lib/clock';
import { refusal } from '../frame/answer';
import { sessionBehind } from '../frame/authorization';
import { DONE } from '../frame/controls';
import { text } from '../frame/fields';
import { openRoute, refusingInText, route, type Area } from '../frame/route';
import { removeMember } from '../world/accounts';
import type { Member } from '../world/member';
import { worldPart, type World } from '../world/world';

/**
 * The age must exceed this to be refused: a sign-in at 09:00 still serves at 09:15:00.000 and no
 * longer a millisecond later.
 */
const RECENT_SIGN_IN_MS = 15 * MINUTE_MS;

const statusSchema = z.enum(['submitted', 'processing', 'manual_hold', 'failed', 'completed']);
type Status = z.output<typeof statusSchema>;

interface Deletion {
  member: Member;
  requestId: string;
  id: string;
  statusToken: string;
  acceptedAt: string;
  status: Status;
}

/** Kept by the world, not the member: the status is asked for after the account is gone. */
const deletionsOf = worldPart('deletions', () => ({
  all: [] as Deletion[],
  /** What the receipt and then each check report; the last one stays. */
  comingStatuses: ['submitted', 'completed'] as Status[],
}));

/**
 * Upper-case letters are refused, since ids are later compared character by character.
 */
const requestId = z.templateLiteral(['ader_', z.uuidv4()]).refine((id) => id === id.toLowerCase());

/**
 * Takes the next status from the queue, which all deletions of the world share, and leaves its
 * last entry in place. With ['submitted', 'completed'] the receipt says 'submitted', the first
 * check 'completed', and the queue stays ['completed']. The early return makes completion final
 * and keeps the member from being removed twice.
 */
function advance(world: World, deletion: Deletion) {
  if (deletion.status === 'completed') return;
  const { comingStatuses } = deletionsOf(world);
  deletion.status = (comingStatuses.length > 1 ? comingStatuses.shift() : comingStatuses[0]) ?? 'completed';
  if (deletion.status === 'completed') removeMember(deletion.member);
}

function accept(world: World, member: Member, ownRequestId: string): Deletion {
  const deletion: Deletion = {
    member,
    requestId: ownRequestId,
    id: world.newId('adr_', 32),
    statusToken: `adst_v1_${randomBytes(32).toString('hex')}`,
    acceptedAt: world.clock.iso(),
    status: 'submitted',
  };
  // Recorded before the first advance, which may already complete the deletion and remove the
  // member. That advance also replaces the initial 'submitted' with the queue's first status.
  deletionsOf(world).all.push(deletion);
  advance(world, deletion);
  return deletion;
}

const progressOf = ({ status }: Deletion) => ({ status, auth_revoked: status === 'completed' });

const requestDeletion = route(
  'POST /account-deletion-requests',
  {
    headers: { authorization: z.string().optional() },
    body: z.object({
      request_id: requestId,
      reason_code: z.literal('user_requested_account_erasure'),
      confirmation_version: z.literal('account_erasure_v1'),
    }),
  },
  ({ world, member, headers, body }) => {
    // Looked up before the sign-in's age is judged, so a repeat gets its receipt even when the
    // sign-in is no longer recent. A repeat does not advance the status.
    const known = deletionsOf(world).all.find(
      (each) => each.member === member && each.requestId === body.request_id,
    );
    const signInAgeMs = world.clock.now() - sessionBehind(world, headers.authorization).signedInAtMs;
    if (!known && signInAgeMs > RECENT_SIGN_IN_MS)
      throw refusal(401, 'account_deletion_recent_auth_required');
    const deletion = known ?? accept(world, member, body.request_id);
    return {
      request_id: deletion.requestId,
      deletion_request_id: deletion.id,
      status_token: deletion.statusToken,
      decision: 'auto_approved',
      membership_status: 'closed',
      membership_closed_at: deletion.acceptedAt,
      accepted_at: deletion.acceptedAt,
      local_cleanup_authorized: true,
      ...progressOf(deletion),
    };
  },
);

/**
 * Open, because the tokens of a removed member no longer work. The three values from the receipt
 * take their place, and a mismatch in one of them gives the same 404 as an unknown deletion.
 */
const checkStatus = openRoute(
  'POST /account-deletion-requests/status',
  { body: z.object({ deletion_request_id: text, request_id: requestId, status_token: text }) },
  ({ world, body }) => {
    const deletion = deletionsOf(world).all.find(
      (each) =>
        each.id === body.deletion_request_id &&
        each.requestId === body.request_id &&
        each.statusToken === body.status_token,
    );
    if (!deletion) throw refusal(404, 'account_deletion_request_not_found');
    // Moves on first and reports then, so a check shows the status it has just brought about.
    advance(world, deletion);
    return progressOf(deletion);
  },
);

/**
 * Asks for no recent sign-in and leaves no deletion record, so there is no status to check
 * afterwards.
 */
const eraseAtOnce = route('POST /dev/user/delete-me-hard', {}, ({ member }) => {
  removeMember(member);
  return { ok: true };
});

export const accountDeletionArea: Area = {
  routes: [requestDeletion, checkStatus, refusingInText(eraseAtOnce)],
  controls: [
    openRoute(
      'POST /__control/deletion-statuses',
      { body: z.strictObject({ statuses: z.array(statusSchema).min(1) }) },
      ({ world, body }) => {
        // The list becomes the queue itself and is shortened as statuses are taken. At least one
        // entry is required, so there is always a last one to stay.
        deletionsOf(world).comingStatuses = body.statuses;
        return DONE;
      },
    ),
  ],
};
