import { log } from '../log';
import { readText } from '../read';
import { createSerialQueue } from '../serialQueue';
import { authHeadersOf, getAuthSession, signedInUserId, type AuthHeaders } from '../session/authSession';
import { clearWhatMemberLeft } from '../session/memberData';
import { memberTurn } from '../session/memberTurn';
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
  profileAuthor,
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
  countProfileDiscards,
  getCachedProfile,
  keepRemoteProfile,
  persistProfileCacheBestEffort,
  profileWrites,
  readLocalProfileForUser,
  readStoredProfile,
  writeProfile,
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

/** Who was signed in when an operation began. It sends with their token and stores only while they stay. */
interface Holder {
  /** Empty for a guest. */
  userId: string;
  accountId: string | undefined;
  headers: AuthHeaders;
}

/** Each save builds on what the one before has stored. */
let saves = createSerialQueue();
// A request that hangs must not hold up whoever has the phone next.
memberTurn.subscribe(() => (saves = createSerialQueue()));
let storedSaves = 0;

const accountChanged = () => new Error('profile_account_changed');

async function currentHolder(): Promise<Holder> {
  const session = await getAuthSession();
  return { userId: signedInUserId(session), accountId: session?.account_id, headers: authHeadersOf(session) };
}

async function isStillHere(holder: Holder): Promise<boolean> {
  const { userId, accountId } = await currentHolder();
  return userId === holder.userId && accountId === holder.accountId;
}

/**
 * Looks the user up and stores what is found if `isWanted`. The lookup is `outdated`, and nothing is stored,
 * when the phone has changed hands or a save has been stored since the request left.
 */
async function pull(
  holder: Holder,
  userId: string,
  scope: string,
  isWanted: (profile: ProfileV2) => boolean,
): Promise<ProfileLookup & { outdated: boolean }> {
  const savesBefore = storedSaves;
  const lookup = await fetchRemoteProfileLookup(userId, holder.headers);
  return profileWrites.run(async () => {
    if (!(await isStillHere(holder)))
      return { status: 'unavailable', error: accountChanged(), outdated: true };

    const outdated = storedSaves !== savesBefore;
    const isOwn = !holder.userId || holder.userId === userId;
    if (!outdated && isOwn && lookup.status === 'found' && isWanted(lookup.profile)) {
      await keepRemoteProfile(lookup.profile, scope);
    }
    return { ...lookup, outdated };
  });
}

async function loadFullProfile(holder: Holder): Promise<{ profile: ProfileV2; lookup: ProfileLookup }> {
  const local = await getCachedProfile();
  // What a guest has sent before that member came would pass for the next newcomer's own.
  const isWanted = (profile: ProfileV2) => !local.detached_from && hasMeaningfulProfileData(profile);
  const lookup = await pull(holder, profileOwner(local), 'getFullProfile:remote', isWanted);
  if (lookup.outdated) return { profile: await getCachedProfile(), lookup };
  const isRemoteBetter = lookup.status === 'found' && isWanted(lookup.profile);
  return { profile: isRemoteBetter ? lookup.profile : local, lookup };
}

/** The service's profile if it can be reached and holds anything, else the local one. Asks on every call. */
export async function getFullProfile(): Promise<ProfileV2> {
  return (await loadFullProfile(await currentHolder())).profile;
}

export async function hydrateProfileFromServer(userId?: string): Promise<ProfileV2 | null> {
  const holder = await currentHolder();
  const owner = readText(userId) || profileOwner(await getFullProfile());
  const lookup = await pull(holder, owner, 'hydrateProfileFromServer', hasMeaningfulProfileData);
  return lookup.status === 'found' && hasMeaningfulProfileData(lookup.profile) ? lookup.profile : null;
}

/** Takes the service's profile, whatever it holds; if the service has none, gives it the local one. */
export async function ensureProfileOnServer(givenUserId: string): Promise<EnsureResult> {
  const userId = readText(givenUserId);
  const holder = await currentHolder();
  const lookup = await pull(holder, userId, 'ensureProfileOnServer', () => true);
  if (lookup.status === 'unavailable') return { status: 'unavailable', profile: null };
  if (lookup.status === 'found') return { status: 'found', profile: lookup.profile };

  const local = await readLocalProfileForUser(userId);
  if (!local || !hasMeaningfulProfileData(local)) return { status: 'missing', profile: null };
  try {
    await pushRemoteProfile(local, holder.headers);
    return { status: 'synced', profile: local };
  } catch (error) {
    logProfileFailure('ensureProfileOnServer sync unavailable', error);
    return { status: 'unavailable', profile: local };
  }
}

/** Merges a patch, in sections or with flat keys. A member's change counts only once the service has it. */
export function saveProfile(patch: object): Promise<ProfileV2> {
  return save('❌ Ошибка синхронизации профиля:', async (profile, holder) => {
    const merged = normalizeProfile(deepMerge(profile, adaptLegacyPatchToV2(patch)));
    if (!holder.userId) return storeSaved(holder, merged, 'saveProfile:guest');

    const saved = await pushRemoteProfile(merged, holder.headers);
    log.debug('✅ Анкета сохранена');
    return storeSaved(holder, saved, 'saveProfile:acknowledged');
  });
}

/** Goes through the service for guests too. A value that is no number leaves the old one in place. */
export function updateBodyMeasurements(
  values: Partial<Record<BodyMeasurementKey, unknown>>,
): Promise<ProfileV2> {
  return save('❌ Ошибка сохранения замеров:', async (profile, holder) => {
    if (getPlanBaselineMeasurementStatus(profile).complete) throw new Error('plan_baseline_locked');

    const measurements = recordOf(BODY_MEASUREMENT_KEYS, (key) => toNum(values[key]));
    const merged = normalizeProfile(deepMerge(profile, { measurements }));
    const saved = await pushRemoteProfile(merged, holder.headers);
    log.debug('✅ Замеры тела сохранены');
    return storeSaved(holder, saved, 'updateBodyMeasurements:acknowledged');
  });
}

async function save(
  failure: string,
  change: (profile: ProfileV2, holder: Holder) => Promise<ProfileV2>,
): Promise<ProfileV2> {
  const holder = await currentHolder();
  try {
    return await saves.run(async () => {
      const { profile, lookup } = await loadFullProfile(holder);
      await assertStillHere(holder);
      // The whole profile is sent: an older copy would erase, say, an allergy that was added on another phone.
      if (holder.userId && lookup.status === 'unavailable') throw lookup.error;
      // What a member has left is shown to a guest, and never built on.
      const own = profile.detached_from ? withUserId(defaultProfileV2(), profileOwner(profile)) : profile;
      return change(own, holder);
    });
  } catch (error) {
    logProfileFailure(failure, error);
    throw error;
  }
}

async function assertStillHere(holder: Holder) {
  if (!(await isStillHere(holder))) throw accountChanged();
}

function storeSaved(holder: Holder, profile: ProfileV2, scope: string): Promise<ProfileV2> {
  return profileWrites.run(async () => {
    await assertStillHere(holder);
    const replaced = holder.userId ? null : await readStoredProfile().catch(() => null);
    if (replaced?.detached_from) await clearWhatMemberLeft();
    storedSaves += 1;
    await persistProfileCacheBestEffort(profile, scope);
    return profile;
  });
}

/** After a sign-out: the member's answers stay on the phone as the guest's profile, and no other account's. */
export async function detachProfileFromAccount(): Promise<ProfileV2> {
  // An erasure ends the session too, and may empty the phone while the service is being asked.
  const discardsBefore = countProfileDiscards();
  const isWanted = () => countProfileDiscards() === discardsBefore;
  const left = await getFullProfile();
  const profile = { ...withUserId(left, await getOrCreateDeviceId()), detached_from: profileAuthor(left) };
  return (await writeWhileSignedIn('', profile, isWanted)) ? profile : getCachedProfile();
}

/** After an account switch has discarded the previous owner's profile. */
export async function rebuildProfileFor(userId: string): Promise<void> {
  await writeWhileSignedIn(userId, withUserId(await getFullProfile(), userId));
}

/** Writes only if this user is the one signed in; the empty id stands for nobody. */
function writeWhileSignedIn(userId: string, profile: ProfileV2, isWanted = () => true): Promise<boolean> {
  return profileWrites.run(async () => {
    if ((await currentHolder()).userId !== userId || !isWanted()) return false;
    await writeProfile(profile);
    return true;
  });
}
