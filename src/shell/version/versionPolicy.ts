/*
 * Asks the service whether this build may still be used and boils the answer down to force, soft
 * or none. A check gathers the build's facts and the installation id, fetches the policy and
 * returns it, or an error text, together with those facts. Once a policy has arrived, a signed-in
 * member's build is also reported in the background. Reading the mode and logging work on the
 * returned result alone.
 */
import { requestJson } from '@/lib/api/requestJson';
import { log } from '@/lib/log';
import { readPath, readRecord, readText, type JsonRecord } from '@/lib/read';
import { getAuthHeaders } from '@/lib/session/authSessionService';
import { appInfo } from '@/platform/appInfo';
import { getOrCreateAppInstallationId } from '../installationId';
import { getAppDeviceIdentity } from './deviceIdentity';

/**
 * Covers the policy request as a whole, a repeated attempt included.
 */
const TIMEOUT_MS = 5000;
const MODES = ['force', 'soft', 'none'] as const;
/**
 * The build number is not among them: the policy request carries it only as a header.
 */
const QUERY_FIELDS = ['app_version', 'platform', 'runtime_version', 'channel'] as const;

type VersionPolicyMode = (typeof MODES)[number];

/** What the build says about itself; a text is empty when it is unknown. */
export interface AppVersionClientMeta {
  app_version: string;
  build_number: string;
  platform: 'android';
  runtime_version: string;
  channel: string;
}

/**
 * Both endings carry the client, so a failure can be logged with the build it happened on.
 */
export type VersionPolicyResult =
  | { ok: true; policy: JsonRecord; client: AppVersionClientMeta }
  | { ok: false; error: string; client: AppVersionClientMeta };

export function getAppVersionClientMeta(): AppVersionClientMeta {
  const { version, buildNumber, runtimeVersion, channel } = appInfo.build();
  return {
    app_version: version,
    build_number: buildNumber,
    platform: 'android',
    runtime_version: runtimeVersion,
    channel: channel || 'development',
  };
}

/** Asks whether this build may still be used. Never fails. */
export async function checkAppVersionPolicyOnBoot(): Promise<VersionPolicyResult> {
  const client = getAppVersionClientMeta();
  // A failing disk costs only the id: the policy is still asked for with an empty one, and the
  // heartbeat is left out.
  const installationId = await getOrCreateAppInstallationId().catch(() => '');
  try {
    const policy = await fetchPolicy(client, installationId);
    // Not awaited, so the answer does not wait for it, and caught, so its failure neither changes
    // the result nor goes unhandled. Standing after the fetch, it is skipped when there is no
    // policy.
    sendHeartbeat(client, installationId).catch(() => {});
    return { ok: true, policy, client };
  } catch (error) {
    return { ok: false, error: readText(readRecord(error).message) || 'version_policy_failed', client };
  }
}

/**
 * An unknown fact becomes undefined and stays out of the query, while its header is passed as an
 * empty text.
 */
function fetchPolicy(client: AppVersionClientMeta, installationId: string) {
  return requestJson('/app/version-policy', {
    query: Object.fromEntries(QUERY_FIELDS.map((field) => [field, client[field] || undefined])),
    headers: {},
    moreHeaders: {
      'X-App-Version': client.app_version,
      'X-App-Build': client.build_number,
      'X-App-Platform': client.platform,
      'X-App-Runtime-Version': client.runtime_version,
      'X-App-Channel': client.channel,
      'X-App-Device-Id': installationId,
    },
    timeoutMs: TIMEOUT_MS,
    // Ends up as the error of the result: a status of 500 gives 'version_policy_http_500'.
    refusal: ({ status }) => `version_policy_http_${status}`,
  });
}

async function sendHeartbeat(client: AppVersionClientMeta, installationId: string) {
  if (!installationId || !client.app_version) return;
  const headers = await getAuthHeaders();
  // A guest has no such header, so only members are reported.
  if (!headers.Authorization) return;
  // The device digest is preferred because it survives a reinstall; the installation id steps in
  // where it is null. Unknown build facts go out as null, not as empty texts.
  const heartbeat = {
    device_id: (await getAppDeviceIdentity()) ?? installationId,
    app_version: client.app_version,
    build_number: client.build_number || null,
    platform: client.platform,
    runtime_version: client.runtime_version || null,
    channel: client.channel || null,
  };
  await requestJson('/app/version-heartbeat', { body: heartbeat, headers });
}

export function getAppVersionPolicyMode(result: VersionPolicyResult | null): VersionPolicyMode {
  // A failed check counts as 'none', so a service that cannot be reached does not block the app.
  if (!result?.ok) return 'none';
  const { policy } = result;
  // Undefined for a missing or unknown mode, which leaves the decision to the two flags.
  const stated = MODES.find((mode) => mode === readPath(policy, 'effective.mode'));
  if (stated) return stated;
  // Only a real true counts, not 1 or 'true'. Force is asked first and wins when both are set.
  if (policy.force_update === true) return 'force';
  return policy.soft_update === true ? 'soft' : 'none';
}

export function logAppVersionPolicyResult(result: VersionPolicyResult) {
  const { client } = result;
  if (!result.ok) return log.warn('app version policy check failed', { error: result.error, client });

  const { min_supported_version, latest_version, force_update, soft_update, rollout = null } = result.policy;
  log[force_update || soft_update ? 'info' : 'debug']('app version policy', {
    client,
    min_supported_version,
    latest_version,
    force_update: Boolean(force_update),
    soft_update: Boolean(soft_update),
    rollout,
  });
}
