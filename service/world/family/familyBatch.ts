import type { LocalDay } from '@/lib/localDay';
import { once } from '../../frame/once';
import { receiptReply, refuseStaleBase } from '../../frame/receipt';
import { memberPart, type Member } from '../member';
import { refuseUnknownWeek } from '../plan/planCalendar';
import { familyToWrite, membershipOf, refuseAllButOwner, type Family } from './family';
import { raiseStream, type FamilyStream } from './familyWeeks';

interface BatchBody {
  request_id: string;
  expected_family_id: string;
  week_key: LocalDay;
  week_index: number;
}

interface Batch {
  /** Such as "plan.family.base_food.replace.v1". */
  kind: string;
  stream: FamilyStream;
  /** The revision of that stream on which the write was made. */
  base: number;
}

/** By request id and base: the revision with which a moved write was answered. */
const movedWritesOf = memberPart('movedWrites', () => new Map<string, number>());

function revisionOf(family: Family, stream: FamilyStream, member: Member): number {
  return stream === 'family_plan' ? family.revisions.plan : membershipOf(family, member).projectionRevision;
}

/** The app moves a waiting write to a newer base and keeps its id, so no revision is part of its content. */
function contentOf(body: BatchBody) {
  const isRevision = (name: string) => /^(base|expected_\w+)_revision$/.test(name);
  return Object.fromEntries(Object.entries(body).filter(([name]) => !isRevision(name)));
}

/** The app accepts only a receipt that starts at the base it sent, so the stream takes one empty step. */
function revisionAfterMove(member: Member, body: BatchBody, { stream, base }: Batch): number {
  const key = `${body.request_id}@${base}`;
  const known = movedWritesOf(member).get(key);
  if (known !== undefined) return known;
  const family = familyToWrite(member, body.expected_family_id);
  const present = revisionOf(family, stream, member);
  if (base > present) refuseStaleBase(base, present);
  raiseStream(family, stream, member);
  const raised = revisionOf(family, stream, member);
  movedWritesOf(member).set(key, raised);
  return raised;
}

/**
 * A queued write of the family plan, with its checks, its receipt and its replays. `apply` changes the meals
 * through `saveFamilyMeals`, and returns the fields that this kind of write adds to the answer.
 */
export function familyBatch(
  member: Member,
  body: BatchBody,
  batch: Batch,
  apply: (family: Family) => object,
) {
  const { kind, stream, base } = batch;
  const receiptUpTo = (newRevision: number) =>
    receiptReply(member, {
      requestId: body.request_id,
      kind,
      stream,
      ownerId: body.expected_family_id,
      baseRevision: base,
      newRevision,
    });

  function write() {
    const family = familyToWrite(member, body.expected_family_id);
    if (stream === 'family_plan') refuseAllButOwner(family, member);
    refuseUnknownWeek(family.owner, body);
    refuseStaleBase(base, revisionOf(family, stream, member));
    const result = apply(family);
    const week = { family_id: family.id, week_key: body.week_key, week_index: body.week_index };
    return { ...receiptUpTo(revisionOf(family, stream, member)), ...week, ...result };
  }

  return once(member, body.request_id, contentOf(body), write, (first) =>
    first.base_revision === base
      ? first
      : { ...first, ...receiptUpTo(revisionAfterMove(member, body, batch)) },
  );
}
