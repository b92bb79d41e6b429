import { keyValueStore } from '@/platform/keyValueStore';
import { log } from '../log';
import { firstText, parseJson, readRecord } from '../read';
import { createSerialQueue } from '../serialQueue';
import { getAuthSession, removeAuthSessionStorage, signedInUserId } from '../session/authSession';
import { onClear } from '../session/memberData';
import { getOrCreateDeviceId, readDeviceId } from './deviceId';
import { upgradeStoredProfile } from './legacyProfile';
import { logProfileFailure } from './profileLog';
import { defaultProfileV2, profileOwner, withUserId, type ProfileV2 } from './profileRecord';

const PROFILE_KEY = 'velmo.profileData';

/** Every write of the profile takes its turn here, together with the reads that decide it. No request does. */
export const profileWrites = createSerialQueue();

export function writeProfile(profile: ProfileV2): Promise<void> {
  return keyValueStore.set(PROFILE_KEY, JSON.stringify(profile));
}

export async function persistProfileCacheBestEffort(profile: ProfileV2, scope: string): Promise<void> {
  await writeProfile(profile).catch((error: unknown) =>
    logProfileFailure(`${scope}: local profile cache unavailable`, error),
  );
}

async function readStoredProfile(): Promise<ProfileV2 | null> {
  const text = await keyValueStore.get(PROFILE_KEY);
  return text ? upgradeStoredProfile(JSON.parse(text)) : null;
}

/** The profile of whoever holds the phone, without asking the service. */
export function getCachedProfile(): Promise<ProfileV2> {
  return profileWrites.run(async () => {
    try {
      const userId = signedInUserId(await getAuthSession());
      const stored = await readStoredProfile();
      const usable = stored && (await mayUse(stored, userId)) ? stored : null;
      const profile = await ensureCachedProfileUserId(usable ?? defaultProfileV2(), userId);
      await persistProfileCacheBestEffort(
        profile,
        usable ? 'getCachedProfile:normalize' : 'getCachedProfile:create',
      );
      return profile;
    } catch (error) {
      logProfileFailure('❌ Ошибка чтения профиля:', error);
      return withUserId(defaultProfileV2(), await getOrCreateDeviceId());
    }
  });
}

/** A member may take over what a guest entered, but never another member's profile. */
async function mayUse(profile: ProfileV2, userId: string): Promise<boolean> {
  const owner = profileOwner(profile);
  return !userId || !owner || owner === userId || owner === (await readDeviceId());
}

async function ensureCachedProfileUserId(profile: ProfileV2, userId: string): Promise<ProfileV2> {
  return withUserId(profile, userId || profileOwner(profile) || (await getOrCreateDeviceId()));
}

export async function readLocalProfileForUser(userId: string): Promise<ProfileV2 | null> {
  try {
    const profile = await profileWrites.run(readStoredProfile);
    return userId && profile && profileOwner(profile) === userId ? profile : null;
  } catch (error) {
    logProfileFailure('readLocalProfileForUser unavailable', error);
    return null;
  }
}

/** Empty when there is no readable profile. */
export async function storedProfileOwner(): Promise<string> {
  const text = await profileWrites.run(() => keyValueStore.get(PROFILE_KEY)).catch(() => null);
  const stored = readRecord(parseJson(text));
  return firstText(readRecord(stored.basic).user_id, stored.user_id);
}

let discards = 0;

/** Changes with every discard, by which a profile read before it is known to be no longer wanted. */
export const countProfileDiscards = () => discards;

onClear('profile', () =>
  profileWrites.run(() => {
    discards += 1;
    return keyValueStore.remove(PROFILE_KEY);
  }),
);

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
