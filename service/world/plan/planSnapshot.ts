import type { LocalDay } from '@/lib/localDay';
import { Answer } from '../../frame/answer';
import { memberPart, type Member } from '../member';

/** By scope and week: the payload last given out, and the revision that names it. */
const snapshotsOf = memberPart('snapshots', () => new Map<string, { text: string; revision: number }>());

/** Every payload that differs from the last gets a new revision, so no write has to remember to raise it. */
function revisionOf(member: Member, name: string, payload: object): number {
  const text = JSON.stringify([payload, member.personalRevision]);
  const last = snapshotsOf(member).get(name);
  if (last?.text === text) return last.revision;
  const revision = member.world.revisions.start();
  snapshotsOf(member).set(name, { text, revision });
  return revision;
}

/** 200, or 304 when the tag still fits; both with all headers, since one missing makes the plan read-only. */
export function snapshotAnswer(
  member: Member,
  scope: 'personal' | 'family',
  payload: { week_index: number; week_key: LocalDay },
  heldTag: string | undefined,
): Answer {
  const name = `${scope}-w${payload.week_index}`;
  const revision = revisionOf(member, name, payload);
  const snapshotId = `${member.userId}-${name}-${revision}`;
  const headers = {
    ETag: `"${snapshotId}"`,
    'X-Plan-Snapshot-Schema-Version': '1',
    'X-Plan-Mutation-Contract-Version': '1',
    'X-Plan-Personal-Revision': String(member.personalRevision),
    'X-Plan-Snapshot-Revision': String(revision),
    'X-Plan-Dependency-Revision': String(revision),
    'X-Plan-Snapshot-Id': snapshotId,
    'X-Plan-Week-Key': payload.week_key,
    'X-Plan-Generated-At': member.world.clock.iso(),
  };
  return heldTag === headers.ETag ? new Answer(304, undefined, headers) : new Answer(200, payload, headers);
}
