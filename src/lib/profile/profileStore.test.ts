import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { vault } from '@/platform/secureStore.memory';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { holdDisk, settle } from '../planStore/planStore.fixture';
import { getAuthSession, setAuthSession } from '../session/authSession';
import {
  clearAuthSession,
  hydrateLoggedInProfileOnBoot,
  invalidateStaleAuthSession,
} from '../session/authSessionService';
import { signInWithCode } from '../signIn/signInWithCode';
import { getStrengthGoal, saveStrengthGoal } from '../strength/strengthGoalStore';
import { getOrCreateDeviceId } from './deviceId';
import type { ProfileV2 } from './profileRecord';
import {
  clearAllVelmoLocalDataForDev,
  detachProfileFromAccount,
  ensureProfileOnServer,
  getCachedProfile,
  getFullProfile,
  hydrateProfileFromServer,
  saveProfile,
  updateBodyMeasurements,
} from './profileStore';

const KEY = 'velmo.profileData';
const storedProfile = (): ProfileV2 => JSON.parse(disk.entries.get(KEY) ?? 'null');

let service: TestService;
beforeEach(() => {
  service = startService();
});

const NEWCOMER = 'vera@mail.example';
const WATER = 'velmo_water_ml_by_ymd:2025-01-06';

async function signInAs(email: string) {
  await service.call(null, 'POST /auth/email/request-code', { email, purpose: 'login' });
  await signInWithCode({ email, code: service.code(email), verificationId: '' });
}

/** The service gives a newcomer the guest's id. */
const register = () => signInAs(NEWCOMER);

describe('a guest', () => {
  test('gets one device id, however many screens ask at the first start', async () => {
    const [profile, id, sameId] = await Promise.all([
      getCachedProfile(),
      getOrCreateDeviceId(),
      getOrCreateDeviceId(),
    ]);
    expect(id).toMatch(/^u_[0-9a-z]+_[0-9a-z]{6}$/);
    expect([sameId, profile.basic.user_id, storedProfile().basic.user_id]).toEqual([id, id, id]);
  });

  test('finds a profile from an older version of the app upgraded', async () => {
    disk.entries.set(KEY, JSON.stringify({ name: 'Вера', weight: '61' }));
    await getCachedProfile();
    expect(storedProfile()).toMatchObject({ version: 2, basic: { name: 'Вера', weight: 61 } });
  });

  test('gets a blank profile in place of a damaged one', async () => {
    disk.entries.set(KEY, '{oops');
    expect((await getCachedProfile()).basic).toEqual({ user_id: await getOrCreateDeviceId() });
  });

  test('saves on the phone alone, and sends only body measurements', async () => {
    await saveProfile({ name: 'Вера', hips: 95 });
    expect(service.requests('POST /profile')).toEqual([]);

    await updateBodyMeasurements({ waist: '70.5', hips: 'много' });

    expect(storedProfile()).toMatchObject({
      basic: { name: 'Вера' },
      measurements: { waist: 70.5, hips: 95 },
    });
    expect(service.requests('POST /profile')).toHaveLength(1);
    expect(service.requests().filter(({ headers }) => headers.authorization)).toEqual([]);
  });

  test('who registers under the device id brings the profile along', async () => {
    await saveProfile({ name: 'Вера' });
    await register();
    expect(service.member(NEWCOMER).profile?.basic.name).toBe('Вера');
  });

  test('who signs in to an account leaves no measurements to whoever registers next', async () => {
    await updateBodyMeasurements({ waist: 91 });
    await signIn(service, 'family');
    await clearAuthSession();
    await detachProfileFromAccount();
    expect((await getFullProfile()).basic.name).toBe('Ольга');

    await register();
    expect(service.member(NEWCOMER).profile).toBeNull();
  });
});

describe('the profile that a member has left behind', () => {
  beforeEach(async () => {
    await signIn(service, 'family');
    disk.entries.set(WATER, '500');
    await invalidateStaleAuthSession('token_expired');
    expect((await getCachedProfile()).basic.name).toBe('Ольга');
  });

  test.each<[string, () => Promise<unknown>]>([
    ['a newcomer', register],
    [
      'a newcomer whose sign-in fails to read it',
      async () => {
        disk.before = ({ kind, keys }) => {
          if (kind === 'get' && keys.includes(KEY)) throw new Error('I/O error');
        };
        await register();
        disk.before = () => {};
      },
    ],
  ])('does not reach %s', async (_name, arrive) => {
    await arrive();
    await hydrateLoggedInProfileOnBoot();

    expect((await getCachedProfile()).basic).toEqual({ user_id: await getOrCreateDeviceId() });
    expect(service.member(NEWCOMER).profile).toBeNull();
    expect(disk.entries.has(WATER)).toBe(false);
  });

  test('does not reach an account whose sign-in was killed before the profile was discarded', async () => {
    const { account, auth } = service.signIn('guest');
    await setAuthSession({ ...account, ...auth, logged_in: true });

    expect((await getCachedProfile()).basic).toEqual({ user_id: 'usr_guest' });
    await hydrateLoggedInProfileOnBoot();
    expect(service.member('guest').profile).toBeNull();
  });

  test('goes back to that member, with the water they drank', async () => {
    service.member('family').profile = null;
    const { user_id } = await signIn(service, 'family');

    expect(service.member('family').profile?.basic.name).toBe('Ольга');
    expect(await getCachedProfile()).toMatchObject({ basic: { user_id, name: 'Ольга' } });
    expect(disk.entries.get(WATER)).toBe('500');
  });

  test('is no part of what a guest saves, and neither is the water', async () => {
    await saveProfile({ dietary: { vegetarian: true } });
    await updateBodyMeasurements({ waist: 70 });
    await register();
    expect(disk.entries.has(WATER)).toBe(false);
    expect(service.member(NEWCOMER).profile).toMatchObject({
      basic: { name: null, weight: null },
      goal: { goal: null },
      dietary: { vegetarian: true, allergies: [] },
      measurements: { waist: 70, hips: null },
    });
  });
});

test('a newcomer gets nothing of a member who had the same id until their account was erased elsewhere', async () => {
  await signInAs('olga@mail.example');
  await saveProfile({ name: 'Ольга', allergies: ['Орехи'] });
  await saveStrengthGoal({ enabled: true, exercise_id: 'squat_barbell' });
  disk.entries.set(WATER, '500');
  await signOut();
  await service.call('olga@mail.example', 'POST /dev/user/delete-me-hard');

  await register();
  await hydrateLoggedInProfileOnBoot();
  expect((await getCachedProfile()).basic.name).toBeUndefined();
  expect(service.member(NEWCOMER).profile?.dietary.allergies ?? []).toEqual([]);
  expect(await getStrengthGoal()).toMatchObject({ enabled: false });
  expect(disk.entries.has(WATER)).toBe(false);
});

test('a member who comes back by a second code, the first being unanswered, keeps the water they drank', async () => {
  await register();
  disk.entries.set(WATER, '500');
  await signOut();
  service.fault('POST /auth/email/confirm-code', { lose: 'answer' });
  await expect(signInAs(NEWCOMER)).rejects.toThrow('Нет связи');

  await signInAs(NEWCOMER);
  expect(disk.entries.get(WATER)).toBe('500');
});

describe('a member', () => {
  test('sees what was changed on another phone, also offline afterwards', async () => {
    await signIn(service);
    const { profile } = service.member();
    const basic = { ...profile?.basic, weight: 79 };
    await service.call('solo', 'POST /profile/upsert', { ...profile, user_id: 'usr_solo', basic });

    expect((await getCachedProfile()).basic.weight).toBe(82);
    expect((await getFullProfile()).basic.weight).toBe(79);
    network.online = false;
    expect(await getFullProfile()).toMatchObject({
      basic: { weight: 79 },
      plan_baseline_state: { locked: true },
    });
  });

  test("gets the service's profile although the disk is full", async () => {
    await signIn(service);
    disk.entries.delete(KEY);
    disk.before = ({ kind }) => (kind === 'set' ? Promise.reject(new Error('SQLITE_FULL')) : undefined);
    expect((await hydrateProfileFromServer())?.basic.name).toBe('Алексей');
  });

  test('keeps the local profile over an empty one when reading, but not at start-up', async () => {
    await signIn(service);
    service.fault('GET /profile', { body: { exists: true, profile: {} }, times: 3 });

    expect((await getFullProfile()).basic.name).toBe('Алексей');
    expect(await hydrateProfileFromServer('usr_solo')).toBeNull();
    expect((await ensureProfileOnServer('usr_solo')).status).toBe('found');
    expect(storedProfile().basic).toEqual({ user_id: 'usr_solo' });
  });

  test('gives the service the local profile only when it surely has none', async () => {
    await signIn(service);
    service.member().profile = null;

    service.fault('GET /profile', { status: 500 });
    expect(await ensureProfileOnServer('usr_solo')).toEqual({ status: 'unavailable', profile: null });
    service.fault('POST /profile', { status: 500 });
    expect((await ensureProfileOnServer('usr_solo')).status).toBe('unavailable');
    expect(service.member().profile).toBeNull();

    expect((await ensureProfileOnServer('usr_solo')).status).toBe('synced');
    expect(service.member().profile?.basic.name).toBe('Алексей');
  });

  test('changes one answer and the service keeps the others', async () => {
    await signIn(service);
    const before = service.member().profile;

    await saveProfile({ weight: 80, dietary: { halal: true } });

    expect(service.member().profile).toEqual({
      ...before,
      basic: { ...before?.basic, weight: 80 },
      dietary: { ...before?.dietary, halal: true },
    });
    expect(storedProfile().basic.weight).toBe(80);
  });

  test.each([
    [{ status: 500, body: { detail: 'сбой' } }, 'pushRemoteProfile: HTTP 500 detail=сбой'],
    [{ body: '<html>' }, 'Network request failed'],
    [{ body: { ok: true } }, 'pushRemoteProfile: saved_profile_missing'],
    [{ lose: 'request' as const }, 'Network request failed'],
  ])('is told when a save meets %j, and the phone does not pretend', async (fault, message) => {
    await signIn(service);
    service.fault('POST /profile', fault);
    await expect(saveProfile({ weight: 80 })).rejects.toThrow(message);
    expect(storedProfile().basic.weight).toBe(82);
  });

  test.each([{ cut: true }, { body: '' }, { body: { exists: true } }])(
    "keeps the service's profile when its lookup meets %j",
    async (fault) => {
      const { user_id } = await signIn(service);
      service.fault('GET /profile', fault);
      await ensureProfileOnServer(user_id);
      expect(service.requests('POST /profile')).toEqual([]);
    },
  );

  test('cannot change the measurements that the plan started from', async () => {
    await signIn(service);
    await expect(updateBodyMeasurements({ waist: 70 })).rejects.toThrow('plan_baseline_locked');
    expect(service.requests('POST /profile')).toEqual([]);
  });

  test("cannot overwrite the service's profile by saving on a phone that could not fetch it", async () => {
    await signIn(service);
    service.member().profile!.dietary.allergies = ['орехи'];
    service.fault('GET /profile', { status: 500, times: 2 });

    const lookupError = { scope: 'fetchRemoteProfile', status: 500 };
    await expect(saveProfile({ weight: 80 })).rejects.toMatchObject(lookupError);
    await expect(updateBodyMeasurements({ waist: 70 })).rejects.toMatchObject(lookupError);
    expect(service.requests('POST /profile')).toEqual([]);

    await saveProfile({ weight: 80 });
    expect(service.member().profile).toMatchObject({
      basic: { weight: 80 },
      dietary: { allergies: ['орехи'] },
    });
  });

  test('saves twice at once, and the service keeps both', async () => {
    await signIn(service);
    await Promise.all([saveProfile({ weight: 80 }), saveProfile({ dietary: { halal: true } })]);
    expect(service.member().profile).toMatchObject({ basic: { weight: 80 }, dietary: { halal: true } });
  });

  test('does not wait for the unanswered save of whoever had the phone before', async () => {
    await signIn(service);
    const { arrived, release } = service.hold('POST /profile');
    const abandoned = saveProfile({ weight: 80 }).catch(() => {});
    await arrived;
    await signIn(service, 'family');

    expect((await saveProfile({ weight: 70 })).basic.weight).toBe(70);
    release();
    await abandoned;
  });

  test('does not lose a save to a slower read', async () => {
    await signIn(service);
    const lookup = service.hold('GET /profile');
    const reading = getFullProfile();
    await lookup.arrived;
    await saveProfile({ weight: 80 });

    lookup.release();

    expect([(await reading).basic.weight, storedProfile().basic.weight]).toEqual([80, 80]);
  });

  test('gets the local profile when the answer stalls halfway', async () => {
    await signIn(service);
    jest.useFakeTimers();
    service.intercept('GET /profile', () => new Response(new ReadableStream()));
    const reading = getFullProfile();
    await jest.advanceTimersByTimeAsync(12_000);
    expect((await reading).basic.name).toBe('Алексей');
  });

  test('leaves no personal data in the log of a release build', async () => {
    await signIn(service);
    const refusal = { status: 422, body: { detail: { code: 'bad_profile', input: 'Алексей' } } };
    service.fault('GET /profile', refusal);
    service.fault('POST /profile', refusal);

    await getFullProfile();
    await expect(saveProfile({ weight: 80 })).rejects.toThrow('Алексей');

    const logged = jest.mocked(console.warn).mock.calls;
    expect(logged.at(-1)?.[1]).toMatchObject({
      scope: 'pushRemoteProfile',
      status: 422,
      code: 'bad_profile',
    });
    expect(JSON.stringify(logged)).not.toMatch(/Алексей|https:/);
  });

  test('who signs out leaves the answers on the phone under the device id', async () => {
    await signIn(service);
    await signOut();
    expect(storedProfile().basic).toMatchObject({ name: 'Алексей', user_id: await getOrCreateDeviceId() });
  });

  test('who is back before the sign-out has ended keeps the profile as their own', async () => {
    await signIn(service);
    const lookup = service.hold('GET /profile');
    const signingOut = signOut();
    await lookup.arrived;
    await signIn(service);

    lookup.release();
    await signingOut;

    expect(storedProfile().basic.user_id).toBe('usr_solo');
  });

  test("who is replaced in the middle of a save sends nothing of the next member's", async () => {
    await signIn(service);
    const lookup = service.hold('GET /profile');
    const saving = saveProfile({ weight: 80 });
    await lookup.arrived;
    await signIn(service, 'ward');

    lookup.release();

    await expect(saving).rejects.toThrow('profile_account_changed');
    expect(service.attempts('POST /profile')).toEqual([]);
  });

  test("keeps the own profile when another's is looked up", async () => {
    await signIn(service);
    service.fault('GET /profile', { body: { exists: true, profile: { basic: { name: 'Вера' } } } });
    await hydrateProfileFromServer('usr_ward');
    expect(storedProfile().basic).toMatchObject({ user_id: 'usr_solo', name: 'Алексей' });
  });

  test('who removes all data leaves no session, token, profile or device id', async () => {
    await getCachedProfile();
    await signIn(service);
    disk.entries.set('has_seen_welcome', 'true');

    await clearAllVelmoLocalDataForDev();

    expect(await getAuthSession()).toBeNull();
    const keys = [...disk.entries.keys(), ...vault.entries.keys()];
    expect(keys.filter((key) => key.startsWith('velmo.'))).toEqual([]);
    expect(keys).toContain('has_seen_welcome');
  });
});

describe('when the phone goes to a member who has no profile yet', () => {
  async function expectNothingInherited() {
    expect(storedProfile().basic).toEqual({ user_id: 'usr_guest' });
    expect((await ensureProfileOnServer('usr_guest')).status).toBe('missing');
    expect(service.member('guest').profile).toBeNull();
  }

  test.each<[string, 'GET' | 'POST', () => Promise<unknown>]>([
    ['a read', 'GET', getFullProfile],
    ['a hydration', 'GET', () => hydrateProfileFromServer('usr_solo')],
    ['the start-up sync', 'GET', () => ensureProfileOnServer('usr_solo')],
    ['a save that is still reading', 'GET', () => saveProfile({ name: 'Алексей' })],
    ['a save that is waiting for its answer', 'POST', () => saveProfile({ name: 'Алексей' })],
    ['a sign-out', 'GET', () => clearAuthSession().then(detachProfileFromAccount)],
  ])("%s of the previous member's does not reach them", async (_name, method, begin) => {
    await signIn(service);
    const request = service.hold(`${method} /profile`);
    const outcome = begin().catch((error: Error) => error.message);
    await request.arrived;
    await signIn(service, 'guest');

    request.release();

    expect(JSON.stringify(await outcome)).not.toContain('Алексей');
    await expectNothingInherited();
  });

  test("a return to the foreground halfway through the sign-in does not send the guest's answers", async () => {
    jest.useFakeTimers();
    await saveProfile({ name: 'Вера' });
    disk.entries.set('dorvak:mutation-outbox:v1:usr_ward', '{}');
    const finishClearing = holdDisk('remove', 'dorvak:mutation-outbox:v1:');
    const signingIn = signIn(service, 'guest');
    await settle();

    await getCachedProfile();
    const hydrating = hydrateLoggedInProfileOnBoot();
    await settle();
    finishClearing();
    await Promise.all([signingIn, hydrating]);

    await expectNothingInherited();
  });

  test('the profile is not inherited even if the app died right after storing the new session', async () => {
    await signIn(service);
    const { account, auth } = service.signIn('guest');
    await setAuthSession({ ...account, ...auth, logged_in: true });

    await getCachedProfile();

    await expectNothingInherited();
  });
});
