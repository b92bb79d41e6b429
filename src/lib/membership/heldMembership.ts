import { hasDecided } from '../api/hasDecided';
import { ownIdentity } from '../session/authSession';
import { onClear } from '../session/memberData';
import { watchMember } from '../session/memberTurn';
import { createStoredRecord } from '../storedRecord';
import {
  fetchMembershipProfile,
  fetchMembershipStatus,
  readMembershipProfile,
  readMembershipStatus,
} from './membershipRecords';

export interface MembershipRead<Value> {
  /** Null for a guest, after a refusal, and when nothing is known. */
  value: Value | null;
  /** If not, `value` is the last known one, and after a restart it lacks the personal data. */
  answered: boolean;
}

let standingChanges = 0;

/** Grows whenever a member's standing turns out to be another one: they have applied or left, or the council decided. */
export const countStandingChanges = () => standingChanges;

/** A record that outlasts a dead connection, so that being offline doesn't turn a member into a guest. */
function createHeldRecord<Value extends { state: string }>(
  name: string,
  fetchValue: (sender: { userId: string }) => Promise<Value>,
  decode: (stored: unknown) => Value,
  withoutPersonalData: (value: Value) => object,
) {
  const kept = createStoredRecord<Value>('membership', {
    version: 1,
    maxChars: 8_000,
    maxRecords: 2,
    decode,
  });
  let last: { userId: string; value: Value | null } | undefined;
  let startedReads = 0;
  let heldRead = 0;
  onClear('membership', () => void (last = undefined));

  async function recall(userId: string): Promise<Value | null> {
    return last?.userId === userId ? last.value : kept.read(userId, name);
  }

  /** Never fails. Only the signed-in member's record is asked for. */
  async function read(userId: string): Promise<MembershipRead<Value>> {
    const isSameMember = watchMember();
    const number = ++startedReads;
    if (!userId || userId !== (await ownIdentity())) return { value: null, answered: true };

    let value: Value | null = null;
    try {
      value = await fetchValue({ userId });
    } catch (error) {
      if (!hasDecided(error)) return { value: await recall(userId), answered: false };
    }
    if (isSameMember() && number > heldRead) {
      heldRead = number;
      await hold(userId, value);
    }
    return { value, answered: true };
  }

  async function hold(userId: string, value: Value | null) {
    const known = recall(userId);
    last = { userId, value };
    await (value ? kept.write(userId, decode(withoutPersonalData(value)), name) : kept.remove(userId, name));
    if ((await known)?.state !== value?.state) standingChanges += 1;
  }

  /** For what a write has changed; null when its answer doesn't tell. A read begun earlier no longer counts. */
  async function replace(userId: string, value: Value | null) {
    heldRead = startedReads;
    await hold(userId, value);
  }

  return { read, recall, replace };
}

export const { read: refreshMembershipStatus, ...heldStatus } = createHeldRecord(
  'status',
  fetchMembershipStatus,
  readMembershipStatus,
  (status) => {
    const { membership_status, member_id, member_since } = status.user;
    return { ...status, user: { membership_status, member_id, member_since } };
  },
);

export const { read: refreshMembershipProfile, ...heldProfile } = createHeldRecord(
  'profile',
  fetchMembershipProfile,
  readMembershipProfile,
  (record) => ({ ...record, profile: {} }),
);
