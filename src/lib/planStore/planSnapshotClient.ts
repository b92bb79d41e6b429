import { API_BASE, apiFetch } from '../api/apiAccess';
import { isWebPage } from '../api/readAnswer';
import { parseJsonOrThrow } from '../read';
import { getAuthHeadersForUser } from '../session/authSessionService';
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
  const auth = await getAuthHeadersForUser(scope.userId).catch(() => null);
  if (!auth) return { kind: 'unauthorized', code: 'plan_snapshot_local_auth_required' };

  const etag = known.metadata?.etag;
  const headers = { ...auth, ...(etag && { 'If-None-Match': etag }) };
  const send = () => apiFetch(snapshotUrl(scope), { headers, signal });

  const response = await send();
  if (response.status !== 304) return readAnswer(response);
  // With no plan to keep, a 304 can only come from a cache on the way.
  return known.plan ? { kind: 'not_modified', response } : readAnswer(await send());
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

async function readAnswer(response: Response): Promise<SnapshotAnswer> {
  const { status } = response;
  // A gateway's page says nothing of the member.
  if (!response.ok && isWebPage(await response.text()))
    return { kind: 'failed', code: `plan_snapshot_http_${status}` };
  if (status === 404) return { kind: 'not_found', response };
  if (status === 401 || status === 403)
    return { kind: 'unauthorized', code: `plan_snapshot_unauthorized_${status}` };
  if (!response.ok) return { kind: 'failed', code: `plan_snapshot_http_${status}` };

  const schema = headerText(response, 'X-Plan-Snapshot-Schema-Version');
  if (schema && Number(schema) !== PLAN_STORE_SCHEMA_VERSION)
    return { kind: 'incompatible', code: `plan_snapshot_schema_${schema}` };
  return { kind: 'payload', payload: parseJsonOrThrow(await response.text()), response };
}
