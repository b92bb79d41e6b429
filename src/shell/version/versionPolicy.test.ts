/*
 * Runs boot checks against a test service and looks at the requests they send and at the mode each
 * answer leads to. Every test restarts the app and imports the module afresh under fake timers.
 * The check helper moves the clock by the full five seconds, so even a request that runs out of
 * time has ended when it returns.
 */
import { createHash } from 'node:crypto';
import { buildFacts, deviceFacts } from '@/platform/appInfo.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { restartApp } from '@testing/restartApp';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';

const POLICY = 'GET /app/version-policy';
const HEARTBEAT = 'POST /app/version-heartbeat';
const ID_KEY = 'velmo.push.device_id';

let service: TestService;
let version: typeof import('./versionPolicy');

async function check() {
  // Not awaited here: a delayed answer needs the clock to move, and that happens only on the next
  // line.
  const result = version.checkAppVersionPolicyOnBoot();
  await jest.advanceTimersByTimeAsync(5000);
  return result;
}

beforeEach(async () => {
  jest.useFakeTimers();
  service = startService();
  restartApp();
  version = await import('./versionPolicy');
});

test("a guest's first checks name the build and one new installation, and send no heartbeat", async () => {
  // Of the three empty facts, the runtime version drops out of the query, the channel turns into
  // 'development' and the build number is sent as an empty header.
  Object.assign(buildFacts, { buildNumber: '', runtimeVersion: '', channel: '' });
  // Two checks at once must share one installation id and not create one each.
  await Promise.all([version.checkAppVersionPolicyOnBoot(), check()]);

  const [first, second] = service.requests(POLICY);
  expect(first?.query).toEqual({ app_version: '1.0.0', platform: 'android', channel: 'development' });
  expect(first?.headers).toMatchObject({ 'x-app-build': '', 'x-app-device-id': disk.entries.get(ID_KEY) });
  expect(second?.headers).toEqual(first?.headers);
  expect(disk.entries.get(ID_KEY)).toMatch(/^appdev_[0-9a-z]+_[0-9a-f]+$/);
  expect(service.requests(HEARTBEAT)).toEqual([]);
});

test("a member's heartbeat names the phone by a digest, or by the installation while there is none", async () => {
  await signIn(service);
  // Without a physical phone there is no digest and the installation id is sent. That absence is
  // not remembered, so the second check of the same run finds the digest.
  deviceFacts.isPhysical = false;
  await check();
  deviceFacts.isPhysical = true;
  await check();

  // Must match, piece by piece, the text that the device identity hashes.
  const digest = createHash('sha256').update('dorvak-device-v1|android|com.velmolab.app|0123456789abcdef');
  expect(service.requests(HEARTBEAT)).toMatchObject([
    { status: 200, body: { device_id: disk.entries.get(ID_KEY) } },
    { status: 200, body: { device_id: `appdevice_v1_android_${digest.digest('hex')}` } },
  ]);
});

test('without an installation id the policy is still asked for, but no heartbeat is sent', async () => {
  await signIn(service);
  // Only the id's own key fails, so the missing heartbeat is due to the id alone.
  disk.before = ({ keys }) => (keys.includes(ID_KEY) ? Promise.reject(new Error('disk is full')) : undefined);

  expect(await check()).toMatchObject({ ok: true });
  expect(service.requests(HEARTBEAT)).toEqual([]);
});

// A known effective mode beats the flags, even 'none' over soft_update. 'urgent' is unknown, so
// the flags decide, force before soft. A body without an object means 'none'.
test.each([
  ['{"effective":{"mode":"soft"},"force_update":true}', 'soft'],
  ['{"effective":{"mode":"none"},"soft_update":true}', 'none'],
  ['{"effective":{"mode":"urgent"},"force_update":true,"soft_update":true}', 'force'],
  ['{"soft_update":true}', 'soft'],
  ['null', 'none'],
  ['<html>', 'none'],
])('the answer %s means "%s"', async (body, mode) => {
  service.fault(POLICY, { status: 200, body });
  const result = await check();
  version.logAppVersionPolicyResult(result);
  expect(version.getAppVersionPolicyMode(result)).toBe(mode);
});

test('a refusal is no policy, whatever its body says, and earns no heartbeat', async () => {
  await signIn(service);
  service.fault(POLICY, { status: 500, body: { force_update: true } });

  expect(await check()).toMatchObject({ ok: false, error: 'version_policy_http_500' });
  expect(service.requests(HEARTBEAT)).toEqual([]);
});

test('five seconds are for both attempts together', async () => {
  // The first attempt fails at 2500 ms and the second would answer at 5000, when the time is up. A
  // limit for each attempt would let it succeed.
  service.fault(POLICY, { status: 503, delayMs: 2500 });
  service.fault(POLICY, { delayMs: 2500 });

  expect(await check()).toMatchObject({ ok: false });
  expect(service.requests(POLICY)).toHaveLength(2);
});
