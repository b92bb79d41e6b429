import { API_BASE, apiFetch } from '../api/apiAccess';
import { hasDecided } from '../api/hasDecided';
import { readAnswer } from '../api/readAnswer';
import { hearServiceDay } from '../localDay';
import { otherWeekOfToday } from '../plan/weekOfToday';
import { readRecord } from '../read';
import { getAuthHeadersForUser } from '../session/authHeaders';
import { WrongMemberError } from '../session/wrongMemberError';
import { headerText, PLAN_STORE_SCHEMA_VERSION, type SnapshotResponse } from './planSnapshotMetadata';
import type { PlanScope } from './planStoreQuery';
import type { PlanStoreState } from './planStoreState';

export type SnapshotAnswer =
  | { kind: 'payload'; payload: unknown; response: SnapshotResponse }
  | { kind: 'not_modified' | 'not_found'; response: SnapshotResponse }
  | { kind: 'unauthorized' | 'incompatible' | 'failed'; code: string };

/** Asks for the scope's snapshot, conditionally when `known` holds a tagged plan. Throws what the network throws. */
export async function requestPlanSnapshot(
  scope: PlanScope,
  known: PlanStoreState,
  signal: AbortSignal,
): Promise<SnapshotAnswer> {
  const answer = await requestWeek(scope, known, signal);
  const plan = answeredPlan(answer, known);
  hearServiceDay(readRecord(plan).server_today_ymd);
  const otherWeek = scope.autoWeek ? otherWeekOfToday(plan) : null;
  if (otherWeek === null) return answer;
  return requestWeek({ ...scope, autoWeek: false, requestedWeekIndex: otherWeek }, known, signal);
}

function answeredPlan(answer: SnapshotAnswer, known: PlanStoreState): unknown {
  if (answer.kind === 'payload') return answer.payload;
  return answer.kind === 'not_modified' ? known.plan : null;
}

async function requestWeek(
  scope: PlanScope,
  known: PlanStoreState,
  signal: AbortSignal,
): Promise<SnapshotAnswer> {
  const auth = await getAuthHeadersForUser(scope.userId).catch(nullIfNotSignedIn);
  if (!auth) return { kind: 'unauthorized', code: 'plan_snapshot_local_auth_required' };

  const etag = known.metadata?.etag;
  const headers = { ...auth, ...(etag && { 'If-None-Match': etag }) };
  const send = () => apiFetch(snapshotUrl(scope), { headers, signal });

  const response = await send();
  if (response.status !== 304) return readSnapshot(response);
  // With no plan to keep, a 304 can only come from a cache on the way.
  return known.plan ? { kind: 'not_modified', response } : readSnapshot(await send());
}

function nullIfNotSignedIn(error: unknown): null {
  if (error instanceof WrongMemberError) return null;
  throw error;
}

function snapshotUrl({ scope, requestedWeekIndex, autoWeek, planner, view, familyId }: PlanScope): string {
  const query = new URLSearchParams({
    scope,
    week_index: String(requestedWeekIndex),
    auto_week: autoWeek ? '1' : '0',
    planner,
    view,
    ...(familyId && { family_id: familyId }),
  });
  return `${API_BASE}/v2/plan/snapshot?${query}`;
}

async function readSnapshot(response: Response): Promise<SnapshotAnswer> {
  const answer = await readAnswer(response);
  const { ok, status } = answer;
  // An empty answer is a gateway's too.
  if (ok ? answer.json === undefined : !hasDecided(answer))
    return { kind: 'failed', code: `plan_snapshot_http_${status}` };
  if (status === 404) return { kind: 'not_found', response };
  if (status === 401 || status === 403)
    return { kind: 'unauthorized', code: `plan_snapshot_unauthorized_${status}` };
  if (!ok) return { kind: 'failed', code: `plan_snapshot_http_${status}` };

  const schema = headerText(response, 'X-Plan-Snapshot-Schema-Version');
  if (schema && Number(schema) !== PLAN_STORE_SCHEMA_VERSION)
    return { kind: 'incompatible', code: `plan_snapshot_schema_${schema}` };
  return { kind: 'payload', payload: answer.json, response };
}
