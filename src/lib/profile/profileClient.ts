import { API_BASE, apiFetch } from '../api/apiAccess';
import { withDeadline } from '../api/deadline';
import { pathSegment } from '../api/pathSegment';
import { isRecord, parseJson, readRecord, type JsonRecord } from '../read';
import type { AuthHeaders } from '../session/authSession';
import { logProfileFailure, profileShort } from './profileLog';
import {
  BODY_KEYS,
  BODY_MEASUREMENT_KEYS,
  CONSENT_FLAGS,
  DIETARY_FLAGS,
  GOAL_KEYS,
  normalizeProfile,
  profileOwner,
  recordOf,
  withUserId,
  type ProfileV2,
} from './profileRecord';

/** Longer than the read policy ever takes. It only ends a stalled body, which would hang a sign-in or sign-out. */
const LOOKUP_TIMEOUT_MS = 12_000;

type Scope = 'fetchRemoteProfile' | 'pushRemoteProfile';

export type ProfileLookup =
  { status: 'found'; profile: ProfileV2 } | { status: 'missing' } | { status: 'unavailable'; error: unknown };

export async function fetchRemoteProfileLookup(userId: string, headers: AuthHeaders): Promise<ProfileLookup> {
  if (!userId) return { status: 'missing' };
  try {
    const url = `${API_BASE}/profile/${pathSegment(userId)}`;
    const answer = await withDeadline({ timeoutMs: LOOKUP_TIMEOUT_MS }, (signal) =>
      requestProfile('fetchRemoteProfile', url, { headers, signal }),
    );
    const profile = answer.exists === true && profileOf(answer, userId);
    return profile ? { status: 'found', profile } : { status: 'missing' };
  } catch (error) {
    logProfileFailure('fetchRemoteProfile fallback to local cache', error);
    return { status: 'unavailable', error };
  }
}

/** Replaces the service's whole profile and returns it as saved. */
export async function pushRemoteProfile(profile: ProfileV2, headers: AuthHeaders): Promise<ProfileV2> {
  const userId = profileOwner(profile);
  if (!userId) throw new Error('profile_user_id_required');

  const answer = await requestProfile('pushRemoteProfile', `${API_BASE}/profile/upsert`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...headers },
    body: JSON.stringify(upsertBody(profile)),
  });
  const saved = profileOf(answer, userId);
  if (!saved) throw new Error('pushRemoteProfile: saved_profile_missing');
  return saved;
}

function upsertBody(profile: ProfileV2) {
  const { basic, goal, dietary, measurements, consent } = profile;
  const { meals_per_day, eating_window } = profile.nutrition_preferences;
  return {
    user_id: profileOwner(profile),
    basic: recordOf(BODY_KEYS, (key) => basic[key] ?? null),
    goal: { ...recordOf(GOAL_KEYS, (key) => goal[key] ?? null), returning: goal.returning ?? 'none' },
    dietary: { ...recordOf(DIETARY_FLAGS, (flag) => Boolean(dietary[flag])), allergies: dietary.allergies },
    nutrition_preferences: { meals_per_day, eating_window },
    measurements: recordOf(BODY_MEASUREMENT_KEYS, (key) => measurements[key] ?? null),
    consent: recordOf(CONSENT_FLAGS, (flag) => Boolean(consent[flag])),
  };
}

function profileOf({ profile, plan_baseline_state }: JsonRecord, userId: string): ProfileV2 | null {
  return isRecord(profile) ? withUserId(normalizeProfile({ ...profile, plan_baseline_state }), userId) : null;
}

async function requestProfile(scope: Scope, url: string, init: RequestInit): Promise<JsonRecord> {
  const response = await apiFetch(url, init);
  if (!response.ok) throw await buildProfileHttpError(scope, url, response);
  return readRecord(await readProfileJsonResponse(scope, response));
}

async function buildProfileHttpError(scope: Scope, url: string, response: Response): Promise<Error> {
  const { status, statusText } = response;
  const text = await response
    .text()
    .catch((error: unknown) => `<body_read_failed:${profileShort(error, 300)}>`);
  const body = parseJson(text) ?? text;
  const fields = readRecord(body);
  const detail = fields.detail ?? fields.code ?? fields.message ?? fields.error ?? text;
  const message = `${scope}: HTTP ${status}${detail ? ` detail=${profileShort(detail, 700)}` : ''}`;
  const code = readRecord(detail).code ?? fields.code;
  return Object.assign(new Error(message), {
    scope,
    status,
    code,
    status_text: statusText,
    url,
    detail,
    body,
  });
}

async function readProfileJsonResponse(scope: Scope, response: Response): Promise<unknown> {
  const text = await response.text();
  const body = text.trim() ? parseJson(text) : null;
  if (body !== undefined) return body;

  const { status } = response;
  const message = `${scope}: invalid_json status=${status} body=${profileShort(text, 600)}`;
  throw Object.assign(new Error(message), { scope, status, body_text: text });
}
