import { log } from '../log';
import type { JsonRecord } from '../read';
import { createSerialQueue } from '../serialQueue';
import { authHeadersOf, loadAuthSession, signedInUserId, type AuthHeaders } from '../session/authSession';
import { clearWhatMemberLeft } from '../session/memberData';
import { getOrCreateDeviceId } from './deviceId';
import { adaptLegacyPatchToV2 } from './legacyProfile';
import { getPlanBaselineMeasurementStatus } from './planBaseline';
import { fetchRemoteProfileLookup, pushRemoteProfile, type ProfileLookup } from './profileClient';
import { logProfileFailure } from './profileLog';
import {
  BODY_MEASUREMENT_KEYS,
  deepMerge,
  defaultProfileV2,
  hasMeaningfulProfileData,
  normalizeProfile,
  profileOwner,
  recordOf,
  toNum,
  withUserId,
  type BodyMeasurementKey,
  type ProfileV2,
} from './profileRecord';
import {
  clearAllVelmoLocalDataForDev,
  clearProfile,
  getCachedProfile,
  keepRemoteProfile,
  persistProfileCacheBestEffort,
  profileWrites,
  readOwnProfile,
  readStoredProfile,
} from './profileStorage';

export {
  BODY_MEASUREMENT_KEYS,
  clearAllVelmoLocalDataForDev,
  clearProfile,
  getCachedProfile,
  getPlanBaselineMeasurementStatus,
};

interface EnsureResult {
  status: 'found' | 'missing' | 'unavailable' | 'synced';
  profile: ProfileV2 | null;
}

/** Who had the phone when an operation began. It sends with their token and stores only while they stay. */
interface Holder {
  /** The member's, else the guest's. */
  userId: string;
  isGuest: boolean;
  accountId: string | undefined;
  headers: AuthHeaders;
}

const ACCOUNT_CHANGED = 'profile_account_changed';

/** Each save builds on what the one before has stored. */
const saves = createSerialQueue();
let storedSaves = 0;

/** Fails when the session can't be read: a member's save must not pass for a guest's. */
async function currentHolder(): Promise<Holder> {
  const session = await loadAuthSession();
  const memberId = signedInUserId(session);
  return {
    userId: memberId || (await getOrCreateDeviceId()),
    isGuest: !memberId,
    accountId: session?.account_id,
    headers: authHeadersOf(session),
  };
}

async function assertStillHere(holder: Holder) {
  const { userId, accountId } = await currentHolder();
  if (userId !== holder.userId || accountId !== holder.accountId) throw new Error(ACCOUNT_CHANGED);
}

/** Looks the holder up at the service, and stores what is found if `isWanted`. A guest's profile is on the phone only. */
async function pull(
  holder: Holder,
  scope: string,
  isWanted = hasMeaningfulProfileData,
): Promise<ProfileLookup> {
  if (holder.isGuest) return { status: 'missing' };
  const savesBefore = storedSaves;
  const lookup = await fetchRemoteProfileLookup(holder.userId, holder.headers);
  return profileWrites.run(async () => {
    await assertStillHere(holder);
    // What has been saved since the request left is newer.
    const saved = storedSaves === savesBefore ? null : await readOwnProfile(holder.userId);
    if (saved) return { status: 'found', profile: saved };
    if (lookup.status === 'found' && isWanted(lookup.profile)) await keepRemoteProfile(lookup.profile, scope);
    return lookup;
  });
}

/** The service's profile if it can be reached and holds anything, else the local one. Asks on every call. */
export async function getFullProfile(): Promise<ProfileV2> {
  return (await hydrateProfileFromServer()) ?? getCachedProfile();
}

/** Null when the service doesn't tell, or holds nothing of worth. */
export async function hydrateProfileFromServer(): Promise<ProfileV2 | null> {
  const lookup = await currentHolder()
    .then((holder) => pull(holder, 'hydrateProfileFromServer'))
    .catch(() => null);
  return lookup?.status === 'found' && hasMeaningfulProfileData(lookup.profile) ? lookup.profile : null;
}

/** Takes the service's profile, whatever it holds; if the service has none, gives it the local one. */
export async function ensureProfileOnServer(userId: string): Promise<EnsureResult> {
  if (!userId) return { status: 'missing', profile: null };
  let local: ProfileV2 | null = null;
  try {
    const holder = await currentHolder();
    if (holder.userId !== userId) throw new Error(ACCOUNT_CHANGED);
    const lookup = await pull(holder, 'ensureProfileOnServer', () => true);
    if (lookup.status === 'unavailable') return { status: 'unavailable', profile: null };
    if (lookup.status === 'found') return lookup;

    local = await profileWrites.run(() => readOwnProfile(userId));
    if (!local || !hasMeaningfulProfileData(local)) return { status: 'missing', profile: null };
    await pushRemoteProfile(local, holder.headers);
    return { status: 'synced', profile: local };
  } catch (error) {
    logProfileFailure('ensureProfileOnServer sync unavailable', error);
    return { status: 'unavailable', profile: local };
  }
}

/**
 * Merges a patch, in sections or with flat keys. One that depends on what is stored gets the newest profile. A member's
 * change counts only once the service has it.
 */
export function saveProfile(patch: object | ((newest: ProfileV2) => object)): Promise<ProfileV2> {
  const words = { saved: '✅ Анкета сохранена', failed: '❌ Ошибка синхронизации профиля:' };
  return save(words, (profile, { isGuest, headers }) => {
    const changes = typeof patch === 'function' ? patch(profile) : patch;
    const merged = merge(profile, adaptLegacyPatchToV2(changes));
    return isGuest ? merged : pushRemoteProfile(merged, headers);
  });
}

/** Goes through the service for guests too. A value that is no number leaves the old one in place. */
export function updateBodyMeasurements(
  values: Partial<Record<BodyMeasurementKey, unknown>>,
): Promise<ProfileV2> {
  const words = { saved: '✅ Замеры тела сохранены', failed: '❌ Ошибка сохранения замеров:' };
  return save(words, (profile, { headers }) => {
    if (getPlanBaselineMeasurementStatus(profile).complete) throw new Error('plan_baseline_locked');
    const measurements = recordOf(BODY_MEASUREMENT_KEYS, (key) => toNum(values[key]));
    return pushRemoteProfile(merge(profile, { measurements }), headers);
  });
}

const merge = (profile: ProfileV2, patch: JsonRecord) => normalizeProfile(deepMerge(profile, patch));

async function save(
  words: { saved: string; failed: string },
  change: (profile: ProfileV2, holder: Holder) => ProfileV2 | Promise<ProfileV2>,
): Promise<ProfileV2> {
  try {
    const holder = await currentHolder();
    return await saves.run(async () => {
      const profile = await change(await newestProfile(holder), holder);
      await profileWrites.run(() => storeSaved(holder, profile));
      log.debug(words.saved);
      return profile;
    });
  } catch (error) {
    logProfileFailure(words.failed, error);
    throw error;
  }
}

/** The whole profile is sent: an older copy would erase, say, an allergy that was added on another phone. */
async function newestProfile(holder: Holder): Promise<ProfileV2> {
  const lookup = await pull(holder, 'saveProfile');
  if (lookup.status === 'unavailable') throw lookup.error;
  if (lookup.status === 'found' && hasMeaningfulProfileData(lookup.profile)) return lookup.profile;
  const own = await profileWrites.run(() => readOwnProfile(holder.userId));
  return own ?? withUserId(defaultProfileV2(), holder.userId);
}

async function storeSaved(holder: Holder, profile: ProfileV2) {
  await assertStillHere(holder);
  const replaced = await readStoredProfile().catch(() => null);
  // From here on the phone counts as the guest's, whose account would inherit the rest of what the member has left.
  if (replaced && profileOwner(replaced) !== holder.userId) await clearWhatMemberLeft();
  storedSaves += 1;
  await persistProfileCacheBestEffort(profile, 'saveProfile');
}
