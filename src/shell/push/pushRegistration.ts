/*
 * Registers the phone's push token with the service for the signed-in member. The exported entry
 * point lets one attempt run at a time and turns exceptions into a result. Inside it, local checks
 * come first, then the presentation rule, the channels and the permission dialog, and last the
 * token is reported. A fingerprint in the key-value store, written only after the service has
 * accepted a registration, lets later calls end without a request.
 */
import { API_BASE } from '@/lib/api/apiAccess';
import { requestAnswer } from '@/lib/api/requestJson';
import { log } from '@/lib/log';
import { firstText, readText } from '@/lib/read';
import { authHeadersOf, getAuthSession, ownIdentity, signedInUserId } from '@/lib/session/authSession';
import { appInfo } from '@/platform/appInfo';
import { appState } from '@/platform/appState';
import { keyValueStore } from '@/platform/keyValueStore';
import { notifications } from '@/platform/notifications';
import { getOrCreateAppInstallationId } from '../installationId';

const FINGERPRINT_KEY = 'velmo.push.last_registered';
const PLATFORM = 'android';
/** A request left hanging by a dying network would keep every later attempt out. */
const TIMEOUT_MS = 30_000;
const VIBRATION_PATTERN_MS = [250, 250, 500];
const CHANNELS = [
  { id: 'warehouse-orders', name: 'Складские заказы' },
  { id: 'velmo-reminders', name: 'Напоминания Velmo' },
];

/**
 * A skip is ok: true with a reason, a failure is ok: false with a reason, and a plain success has
 * none. The token is given on success, when already registered and when the service refuses.
 */
interface PushRegistrationResult {
  ok: boolean;
  skipped?: true;
  reason?: string;
  token?: string;
}

const skipped = (reason: string): PushRegistrationResult => ({ ok: true, skipped: true, reason });

/**
 * Lives as long as the module and is released in the finally below, whichever way the attempt
 * ends.
 */
let registering = false;
let hasPresentationRule = false;

/** Cheap to repeat: the service hears of it only when something has changed. Never fails. */
export async function registerMobilePushTokenOnBoot(): Promise<PushRegistrationResult> {
  // No await stands between this check and the assignment, so two calls cannot both pass.
  if (registering) return skipped('registration_in_flight');
  registering = true;
  try {
    return await register();
  } catch {
    // The failure itself may quote the token.
    log.warn('registerMobilePushTokenOnBoot error', { reason: 'registration_failed' });
    return { ok: false, reason: 'unexpected_error' };
  } finally {
    registering = false;
  }
}

export async function configurePushNotificationHandler() {
  if (hasPresentationRule) return;
  // With the app open, the evening card is on Today already.
  await notifications.setPresentationRule(
    (data) => !(appState.isActive() && readText(data.event_type) === 'day_review_available'),
  );
  // Set only after the rule is in place; if setting it throws, the next call tries again.
  hasPresentationRule = true;
}

/**
 * The order decides which reason is given when several apply, and it keeps the dialog away from
 * phones that could not register anyway: a sandbox, a guest, an emulator or a build without a
 * project id.
 */
async function register(): Promise<PushRegistrationResult> {
  const { isSandbox, pushProjectId } = appInfo.build();
  if (isSandbox) return skipped('push_unsupported_in_sandbox');
  const userId = await ownIdentity();
  if (!userId) return skipped('not_logged_in');
  if (!appInfo.device().isPhysical) return skipped('physical_device_required');
  if (!pushProjectId) return { ok: false, reason: 'project_id_missing' };

  await configurePushNotificationHandler();
  // Channels come before the permission and the token, because newer Android versions may hold
  // back the prompt from an app that has no channel yet.
  for (const channel of CHANNELS) {
    await notifications.setChannel({ ...channel, vibrationPatternMs: VIBRATION_PATTERN_MS });
  }
  if (!(await notifications.requestPermission())) return skipped('permission_not_granted');

  const token = readText(await notifications.getPushToken(pushProjectId));
  return token ? reportToken(userId, token) : { ok: false, reason: 'push_token_empty' };
}

async function reportToken(userId: string, token: string): Promise<PushRegistrationResult> {
  const registration = await describeRegistration(token);
  // Compared as text, so the order of the keys counts too. Adding, renaming or moving a key makes
  // every phone register once more. The device name and id are left out, so a change in them alone
  // sends nothing.
  const fingerprint = JSON.stringify({
    api_base: API_BASE,
    user_id: userId,
    token,
    platform: PLATFORM,
    project_id: registration.metadata.expo_project_id,
    app_version: registration.app_version,
  });
  // Checked before the session is read, so a phone that is already registered needs no access
  // token.
  if (fingerprint === (await keyValueStore.get(FINGERPRINT_KEY))) {
    return { ...skipped('already_registered'), token };
  }

  // Somebody else may have signed in while the permission dialog was up; the fingerprint is not theirs.
  const session = await getAuthSession();
  // For example, the attempt began for one member and another is signed in by now: headers stays
  // empty, the attempt ends as a skip, nothing is stored, and a later call registers the new
  // member.
  const headers = signedInUserId(session) === userId ? authHeadersOf(session) : {};
  if (!headers.Authorization) return skipped('auth_header_missing');

  const { ok, status } = await requestAnswer('/push/register-token', {
    body: registration,
    headers,
    timeoutMs: TIMEOUT_MS,
  });
  if (!ok) {
    log.warn('registerMobilePushTokenOnBoot failed', { status });
    return { ok: false, reason: `backend_register_failed_${status}`, token };
  }
  // A refused attempt returns before this line, so the next call sends the registration again.
  await keyValueStore.set(FINGERPRINT_KEY, fingerprint);
  return { ok: true, token };
}

async function describeRegistration(token: string) {
  const build = appInfo.build();
  const device = appInfo.device();
  return {
    provider: 'expo',
    token,
    platform: PLATFORM,
    device_id: await getOrCreateAppInstallationId(),
    device_name: firstText(device.name, device.modelName, device.modelId, 'unknown_device'),
    app_id: build.applicationId || 'com.velmolab.app',
    app_version: build.version || 'unknown',
    metadata: {
      source: 'mobile_boot',
      expo_project_id: build.pushProjectId,
      device_brand: device.brand,
      device_model_name: device.modelName,
      os_name: device.osName,
      os_version: device.osVersion,
    },
  };
}
