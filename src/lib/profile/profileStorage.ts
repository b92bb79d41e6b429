import { keyValueStore } from '@/platform/keyValueStore';
import { createSignal } from '@/platform/signal';
import { log } from '../log';
import { isRecord, parseJson } from '../read';
import { createSerialQueue } from '../serialQueue';
import { ownIdentity, removeAuthSessionStorage } from '../session/authSession';
import { onClear } from '../session/memberData';
import { getOrCreateDeviceId } from './deviceId';
import { upgradeStoredProfile } from './legacyProfile';
import { logProfileFailure } from './profileLog';
import { defaultProfileV2, profileOwner, withUserId, type ProfileV2 } from './profileRecord';

const PROFILE_KEY = 'velmo.profileData';

/** Every write of the profile takes its turn here, together with the reads that decide it. No request does. */
export const profileWrites = createSerialQueue();

export function writeProfile(profile: ProfileV2): Promise<void> {
  return keyValueStore.set(PROFILE_KEY, JSON.stringify(profile));
}

/** Whether it was stored. */
export async function persistProfileCacheBestEffort(profile: ProfileV2, scope: string): Promise<boolean> {
  try {
    await writeProfile(profile);
    return true;
  } catch (error) {
    logProfileFailure(`${scope}: local profile cache unavailable`, error);
    return false;
  }
}

const arrivals = createSignal();

/** The service's profile has replaced a local one that said something else, or none. */
export const onProfileArrived = arrivals.listen;

/** Call it in a turn of `profileWrites`. */
export async function keepRemoteProfile(profile: ProfileV2, scope: string): Promise<void> {
  const answersOf = (one: ProfileV2 | null) => JSON.stringify({ ...one, meta: null });
  const before = await readStoredProfile().catch(() => null);
  const isStored = await persistProfileCacheBestEffort(profile, scope);
  if (isStored && answersOf(before) !== answersOf(profile)) arrivals.emit();
}

/** A damaged profile counts as none. Fails when the disk does. Call it in a turn of `profileWrites`. */
export async function readStoredProfile(): Promise<ProfileV2 | null> {
  const stored = parseJson(await keyValueStore.get(PROFILE_KEY));
  return isRecord(stored) ? upgradeStoredProfile(stored) : null;
}

/**
 * The stored profile, if it is this user's own. One from an older version of the app may name nobody. Fails when the
 * disk does. Call it in a turn of `profileWrites`.
 */
export async function readOwnProfile(userId: string): Promise<ProfileV2 | null> {
  const stored = await readStoredProfile();
  return stored && [userId, ''].includes(profileOwner(stored)) ? withUserId(stored, userId) : null;
}

/**
 * What to show whoever holds the phone, without asking the service. A guest sees the answers that a member has left,
 * until they save their own.
 */
export function getCachedProfile(): Promise<ProfileV2> {
  return profileWrites.run(async () => {
    const memberId = await ownIdentity();
    const userId = memberId || (await getOrCreateDeviceId());
    try {
      const own = await readOwnProfile(userId);
      const left = own || memberId ? null : await readStoredProfile();
      if (left) return asLeftBehind(left, userId);
      const profile = own ?? withUserId(defaultProfileV2(), userId);
      await persistProfileCacheBestEffort(profile, `getCachedProfile:${own ? 'normalize' : 'create'}`);
      return profile;
    } catch (error) {
      logProfileFailure('❌ Ошибка чтения профиля:', error);
      return withUserId(defaultProfileV2(), userId);
    }
  });
}

/** The member's plan has fixed their measurements, not the guest's. */
function asLeftBehind({ plan_baseline_state: _plan, ...profile }: ProfileV2, guestId: string): ProfileV2 {
  return { ...withUserId(profile, guestId), detached_from: profileOwner(profile) };
}

export async function readLocalProfileForUser(userId: string): Promise<ProfileV2 | null> {
  try {
    return userId ? await profileWrites.run(() => readOwnProfile(userId)) : null;
  } catch (error) {
    logProfileFailure('readLocalProfileForUser unavailable', error);
    return null;
  }
}

/** Empty when there is no profile or it names nobody; null when the disk doesn't tell, or the profile is damaged. */
export function storedProfileOwner(): Promise<string | null> {
  return profileWrites
    .run(async () => {
      const profile = await readStoredProfile();
      if (profile) return profileOwner(profile);
      return (await keyValueStore.get(PROFILE_KEY)) === null ? '' : null;
    })
    .catch(() => null);
}

/** For an account switch or erasure. */
export const discardLocalProfile = () => profileWrites.run(() => keyValueStore.remove(PROFILE_KEY));

onClear('profile', discardLocalProfile);

export async function clearProfile(): Promise<void> {
  try {
    await profileWrites.run(() => keyValueStore.remove(PROFILE_KEY));
    log.debug('🧹 Профиль очищен');
  } catch (error) {
    logProfileFailure('❌ Ошибка очистки профиля:', error);
  }
}

/** Removes every "velmo." key, among them profile, device id and session, and the session's token. */
export async function clearAllVelmoLocalDataForDev(): Promise<void> {
  try {
    await profileWrites.run(async () => {
      const keys = (await keyValueStore.keys()).filter((key) => key.startsWith('velmo.'));
      await keyValueStore.removeMany(keys);
      await removeAuthSessionStorage();
      log.debug('🧹 Полный локальный Velmo dev-reset выполнен:', { count: keys.length, keys });
    });
  } catch (error) {
    logProfileFailure('❌ Ошибка полного локального dev-reset:', error);
  }
}
