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
import {
  claimedBy,
  defaultProfileV2,
  profileAuthor,
  profileOwner,
  withUserId,
  type ProfileV2,
} from './profileRecord';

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

/** The profile of whoever holds the phone, without asking the service. */
export function getCachedProfile(): Promise<ProfileV2> {
  return profileWrites.run(async () => {
    const userId = await ownIdentity();
    try {
      const stored = await readStoredProfile();
      const usable = stored && mayUse(stored, userId) ? stored : null;
      const profile = await ensureCachedProfileUserId(usable ?? defaultProfileV2(), userId);
      await persistProfileCacheBestEffort(
        profile,
        usable ? 'getCachedProfile:normalize' : 'getCachedProfile:create',
      );
      return profile;
    } catch (error) {
      logProfileFailure('❌ Ошибка чтения профиля:', error);
      return ensureCachedProfileUserId(defaultProfileV2(), userId);
    }
  });
}

/** A member never gets another's answers. A guest who registers keeps their id, and with it their own. */
function mayUse(profile: ProfileV2, userId: string): boolean {
  return !userId || [userId, ''].includes(profileAuthor(profile));
}

async function ensureCachedProfileUserId(profile: ProfileV2, userId: string): Promise<ProfileV2> {
  if (userId) return claimedBy(profile, userId);
  return withUserId(profile, profileOwner(profile) || (await getOrCreateDeviceId()));
}

export async function readLocalProfileForUser(userId: string): Promise<ProfileV2 | null> {
  try {
    const profile = await profileWrites.run(readStoredProfile);
    return userId && profile && profileAuthor(profile) === userId ? claimedBy(profile, userId) : null;
  } catch (error) {
    logProfileFailure('readLocalProfileForUser unavailable', error);
    return null;
  }
}

/** Empty when there is no profile or it names nobody; null when the disk doesn't tell, or the profile is damaged. */
export function storedProfileAuthor(): Promise<string | null> {
  return profileWrites
    .run(async () => {
      const profile = await readStoredProfile();
      if (profile) return profileAuthor(profile);
      return (await keyValueStore.get(PROFILE_KEY)) === null ? '' : null;
    })
    .catch(() => null);
}

let discards = 0;

/** Changes with every discard, by which a profile read before it is known to be no longer wanted. */
export const countProfileDiscards = () => discards;

/** For an account switch or erasure. */
export function discardLocalProfile(): Promise<void> {
  return profileWrites.run(() => {
    discards += 1;
    return keyValueStore.remove(PROFILE_KEY);
  });
}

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
