/**
 * The service's last word on whether the member eats with a family. No menu may be shown until that is known, so
 * without this a stored plan would be of no use before the first answer, and of none at all offline.
 */
import { keyValueStore } from '@/platform/keyValueStore';
import { createSignal } from '@/platform/signal';
import { clock, DAY_MS } from '../clock';
import { errorFields, log } from '../log';
import { isRecord, parseJson, readPath, readRecord, readText } from '../read';
import { getAuthSession, signedInUserId } from '../session/authSession';
import { type FamilyState, getMyFamily } from './familyGroupClient';
import { invalidateFamilyWeekPlan } from './familyWeekInvalidation';
import { familyWeekExpectations, hasActiveNutritionFamilyFromState } from './nutritionFamily';

const KEY = 'dorvak:known-family:v1';
const SCHEMA_VERSION = 1;
/** As long as a stored plan lasts. */
const MAX_AGE_MS = DAY_MS;

const familyChanges = createSignal();

/** GET /family/me, remembered. Fails as `getMyFamily` does, and when it is no answer for this member. */
export async function askMyFamily(userId: string): Promise<FamilyState> {
  const state = await getMyFamily();
  // Taken for "no family", a page of some proxy would put a personal menu before a family member.
  if (!state || 'raw' in state) throw new Error('Не удалось загрузить семейную группу.');
  if (signedInUserId(await getAuthSession()) !== userId) throw new Error('family_account_changed');

  const record = {
    schema_version: SCHEMA_VERSION,
    userId,
    storedAt: clock.now(),
    state: gistOf(state, userId),
  };
  // An older answer must not outlive one that could not be written.
  keyValueStore
    .set(KEY, JSON.stringify(record))
    .catch(forgetKnownFamily)
    .catch((error: unknown) => log.warn('The family state was not stored', errorFields(error)));
  return state;
}

/** Null when nothing is known. Holds ids only, and a family of one reads as none. Never fails. */
export async function getKnownFamily(userId: string, maxAgeMs = MAX_AGE_MS): Promise<FamilyState | null> {
  const record = readRecord(parseJson(await keyValueStore.get(KEY).catch(() => null)));
  const isUsable =
    record.schema_version === SCHEMA_VERSION &&
    record.userId === userId &&
    Math.abs(clock.now() - Number(record.storedAt)) <= maxAgeMs;
  return isUsable && isRecord(record.state) ? record.state : null;
}

export function forgetKnownFamily(): Promise<void> {
  return keyValueStore.remove(KEY);
}

/**
 * For when the member has joined or left a family, or removed somebody. Screens keep their menu until an answer says
 * otherwise, which offline is never, so they are told to give it up. Never fails.
 */
export async function noteFamilyChanged(): Promise<void> {
  await Promise.allSettled([forgetKnownFamily(), invalidateFamilyWeekPlan()]);
  familyChanges.emit();
}

export const onFamilyChanged = familyChanges.listen;

function gistOf(state: FamilyState, userId: string): FamilyState {
  if (!hasActiveNutritionFamilyFromState(state)) return { has_family: false };
  const expected = familyWeekExpectations(state, userId);
  const viewer = { user_id: expected.expectedViewerUserId };
  const group = {
    id: expected.expectedFamilyId,
    owner_user_id: readText(readPath(state, 'family.group.owner_user_id')),
  };
  const members = expected.expectedActiveMemberUserIds.map((user_id) => ({ user_id, status: 'active' }));
  return { has_family: true, family: { group, members, viewer }, viewer };
}
