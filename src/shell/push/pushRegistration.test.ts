import { buildFacts, deviceFacts } from '@/platform/appInfo.memory';
import { setAppActive } from '@/platform/appState.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { notificationCentre } from '@/platform/notifications.memory';
import { restartApp } from '@testing/restartApp';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';

const REGISTER = 'POST /push/register-token';
const token = 'ExponentPushToken[test]';

let service: TestService;
let register: typeof import('./pushRegistration').registerMobilePushTokenOnBoot;

async function dropAccessToken() {
  const { getAuthSession, setAuthSession } = await import('@/lib/session/authSession');
  const session = await getAuthSession();
  await setAuthSession(session && { ...session, access_token: undefined });
}

beforeEach(async () => {
  jest.useFakeTimers();
  service = startService();
  restartApp();
  // Loaded after restartApp and not by an import at the top, because the module keeps its
  // in-flight and presentation flags at module level.
  register = (await import('./pushRegistration')).registerMobilePushTokenOnBoot;
  await signIn(service);
});

// The second call succeeds because the stored fingerprint is compared before the session is asked
// for an access token.
test('the phone is registered once, and needs no access token to know that', async () => {
  expect(await register()).toEqual({ ok: true, token });
  await dropAccessToken();
  expect(await register()).toEqual({ ok: true, skipped: true, reason: 'already_registered', token });

  expect(service.requests(REGISTER)).toMatchObject([
    { body: { token, device_id: disk.entries.get('velmo.push.device_id'), device_name: 'Test phone' } },
  ]);
  expect([...notificationCentre.channels.keys()]).toEqual(['warehouse-orders', 'velmo-reminders']);
});

// Each case changes one part of the fingerprint between two calls, so the second call cannot end
// as already registered.
test.each([
  ['member', () => signIn(service, 'ward')],
  ['push token', () => (notificationCentre.pushToken = 'ExponentPushToken[new]')],
  ['project', () => (buildFacts.pushProjectId = 'other-project')],
  ['app version', () => (buildFacts.version = '1.1.0')],
])('another %s is registered anew', async (_, change) => {
  await register();
  await change();
  await register();
  expect(service.requests(REGISTER)).toHaveLength(2);
});

// The rows follow the order of the checks. The first four end before the permission dialog, hence
// 0; the last three end at the dialog or after it, hence 1. Only a missing project id and a blank
// token count as failures, the rest are skips.
test.each([
  ['push_unsupported_in_sandbox', true, 0, () => (buildFacts.isSandbox = true)],
  ['not_logged_in', true, 0, signOut],
  ['physical_device_required', true, 0, () => (deviceFacts.isPhysical = false)],
  ['project_id_missing', false, 0, () => (buildFacts.pushProjectId = '')],
  ['permission_not_granted', true, 1, () => (notificationCentre.allowed = false)],
  ['push_token_empty', false, 1, () => (notificationCentre.pushToken = ' ')],
  ['auth_header_missing', true, 1, dropAccessToken],
])('nothing is sent for "%s" (ok: %s; permission asked for: %d)', async (reason, ok, asked, arrange) => {
  const { notifications } = await import('@/platform/notifications');
  const requestPermission = jest.spyOn(notifications, 'requestPermission');
  await arrange();

  expect(await register()).toMatchObject({ ok, reason });
  expect(requestPermission).toHaveBeenCalledTimes(asked);
  expect(service.requests(REGISTER)).toEqual([]);
});

test.each([
  [{ status: 500 }, 'backend_register_failed_500'],
  [{ lose: 'answer' }, 'unexpected_error'],
  [{ delayMs: 600_000 }, 'unexpected_error'],
] as const)('an attempt that meets %j keeps others out only while it runs', async (fault, reason) => {
  service.fault(REGISTER, fault);
  // Not awaited: the flag is set before the first await inside, so the next call already finds it.
  const attempt = register();
  expect(await register()).toEqual({ ok: true, skipped: true, reason: 'registration_in_flight' });
  // One second past the 30-second request limit, which ends the attempt whose answer is delayed by
  // 600 seconds.
  await jest.advanceTimersByTimeAsync(31_000);

  expect(await attempt).toMatchObject({ ok: false, reason });
  // A full registration here shows two things: the flag was released after the failure, and the
  // failed attempt stored no fingerprint.
  expect(await register()).toEqual({ ok: true, token });
});

test("a sign-in during an attempt does not register the new member under the old one's fingerprint", async () => {
  const { notifications } = await import('@/platform/notifications');
  // The member changes exactly while the dialog is up. If that attempt went out with the new
  // member's headers, it would store the first member's fingerprint; the last register would then
  // be skipped and solo would have no token.
  jest.spyOn(notifications, 'requestPermission').mockImplementationOnce(async () => {
    await signIn(service, 'ward');
    return true;
  });
  await register();
  await signIn(service, 'solo');
  await register();

  expect((await service.control('GET /__control/world?email=solo')).push_tokens).toEqual([token]);
});

test('only the evening review is kept quiet, and only while the app is open', async () => {
  const { wouldShowNotice } = await import('@/platform/notifications.memory');
  await register();
  expect(wouldShowNotice({ event_type: 'shipment_delivered' })).toBe(true);
  // The spaces around the event type show that it is trimmed before it is compared.
  expect(wouldShowNotice({ event_type: ' day_review_available ' })).toBe(false);
  // No new registration is needed, since the rule asks for the app's state at each notice.
  setAppActive(false);
  expect(wouldShowNotice({ event_type: 'day_review_available' })).toBe(true);
});
