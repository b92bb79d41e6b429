/**
 * The service's last word on whether the member eats with a family. No menu may be shown until that is known, so
 * without this a stored plan would be of no use before the first answer, and of none at all offline.
 */
import { createSignal } from '@/platform/signal';
import { clock, DAY_MS } from '../clock';
import { isRecord, readPath, readText } from '../read';
import { ownIdentity } from '../session/authSession';
import { createStoredRecord } from '../storedRecord';
import { type FamilyState, getMyFamily } from './familyGroupClient';
import { invalidateFamilyWeekPlan } from './familyWeekInvalidation';
import { familyWeekExpectations, hasActiveNutritionFamilyFromState } from './nutritionFamily';

/** As long as a stored plan lasts. */
const MAX_AGE_MS = DAY_MS;

const knownFamily = createStoredRecord<{ state: FamilyState }>('knownFamily', {
  version: 1,
  maxChars: 10_000,
  decode: ({ state }) => (isRecord(state) ? { state } : null),
});

const familyChanges = createSignal();

/** GET /family/me, remembered. Fails as `getMyFamily` does, and when it is no answer for this member. */
export async function askMyFamily(userId: string): Promise<FamilyState> {
  const state = await getMyFamily();
  // Taken for "no family", an empty answer would put a personal menu before a family member.
  if (!state) throw new Error('Не удалось загрузить семейную группу.');
  if ((await ownIdentity()) !== userId) throw new Error('family_account_changed');

  void knownFamily.write(userId, { state: gistOf(state, userId) });
  return state;
}

/** Null when nothing is known. Holds ids only, and a family of one reads as none. Never fails. */
export async function getKnownFamily(userId: string, maxAgeMs = MAX_AGE_MS): Promise<FamilyState | null> {
  const known = await knownFamily.read(userId);
  return known && Math.abs(clock.now() - known.storedAt) <= maxAgeMs ? known.state : null;
}

/**
 * For when the member has joined or left a family, or removed somebody. Screens keep their menu until an answer says
 * otherwise, which offline is never, so they are told to give it up. Never fails.
 */
export async function noteFamilyChanged(): Promise<void> {
  // The phone keeps one such record, so it goes whoever's it is.
  await Promise.allSettled([knownFamily.remove(''), invalidateFamilyWeekPlan()]);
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
