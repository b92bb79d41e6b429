import { API_BASE } from '../api/apiAccess';
import { ApiError } from '../api/apiError';
import { pathSegment } from '../api/pathSegment';
import type { Answer } from '../api/readAnswer';
import { requestJson, type TimedRequest } from '../api/requestJson';
import { isRecord, type JsonRecord } from '../read';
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
    const request = { headers, timeoutMs: LOOKUP_TIMEOUT_MS };
    const answer = await requestProfile('fetchRemoteProfile', `/profile/${pathSegment(userId)}`, request);
    // "Missing" has the local profile uploaded over whatever the service holds, so it must be said outright.
    if (answer.exists === false) return { status: 'missing' };
    const profile = answer.exists === true && profileOf(answer, userId);
    if (!profile) throw new Error('fetchRemoteProfile: profile_missing_from_answer');
    return { status: 'found', profile };
  } catch (error) {
    logProfileFailure('fetchRemoteProfile fallback to local cache', error);
    return { status: 'unavailable', error };
  }
}

/** Replaces the service's whole profile and returns it as saved. */
export async function pushRemoteProfile(profile: ProfileV2, headers: AuthHeaders): Promise<ProfileV2> {
  const userId = profileOwner(profile);
  if (!userId) throw new Error('profile_user_id_required');

  const answer = await requestProfile('pushRemoteProfile', '/profile/upsert', {
    headers,
    body: upsertBody(profile),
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

function requestProfile(scope: Scope, path: string, request: TimedRequest): Promise<JsonRecord> {
  return requestJson(path, { ...request, refusal: (answer) => buildProfileHttpError(scope, path, answer) });
}

function buildProfileHttpError(scope: Scope, path: string, answer: Answer): Error {
  const { status, payload, json, text } = answer;
  const detail = payload.detail ?? payload.code ?? payload.message ?? payload.error ?? text;
  const message = `${scope}: HTTP ${status}${detail ? ` detail=${profileShort(detail, 700)}` : ''}`;
  const error = new ApiError({ ...answer, detail }, message);
  return Object.assign(error, { scope, url: API_BASE + path, body: json ?? text });
}
