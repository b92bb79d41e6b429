/*
 * Reads the family's current week and, ahead of time, a target week. The first goes through
 * `familyRequest`, which gives the record or throws. The second needs the status and the ETag as
 * well, so it goes through `familyExchange`, and `readTargetWeek` sorts the answer into a new
 * week, a confirmed copy or an error. The `etag` it returns can be passed back as `ifNoneMatch` in
 * a later call.
 */
import { ApiError } from '../api/apiError';
import { text } from '../api/fields';
import type { Answer } from '../api/readAnswer';
import { isRecord, type JsonRecord } from '../read';
import { familyExchange, familyRequest, refusalOf } from './familyRequest';
import { type FamilyWeekParams, weekQuery } from './weekQuery';

/** As the service sent it: the type only names the fields. */
export type FamilyWeekPlan = JsonRecord & {
  family_id?: unknown;
  viewer_user_id?: unknown;
  members?: unknown;
  week_key?: unknown;
  week_index?: unknown;
  server_today_ymd?: unknown;
  /** Seven days; each meal has the shared `items` and the `member_portions`. */
  week_plan?: unknown;
  /** When given, it is shown in place of `week_plan`. */
  viewer_week_plan?: unknown;
  family_plan_revision?: unknown;
  family_dependency_fence?: unknown;
};

interface TargetWeekParams {
  source_week_key: string;
  target_week_key: string;
  source_week_index: number;
  target_week_index: number;
}

export type TargetWeekAnswer =
  | { status: 200; etag: string | null; payload: FamilyWeekPlan }
  | { status: 304; etag: string | null; payload: null };

const SNAPSHOT_CONTRACTS = new Map([
  ['family_viewer_compact', 'family_week_compact_v2'],
  ['family_compact', 'family_week_compact_v1'],
]);
const TARGET_WEEK_DEADLINE = { timeout_ms: 10_000, timeout_code: 'family_future_snapshot_timeout' };
const INVALID_TARGET_WEEK = 'family_future_snapshot_invalid_response';

/** Without a view, the full form. */
export function getFamilyNutritionWeekPlan(
  params: FamilyWeekParams & { view?: string | null } = {},
): Promise<FamilyWeekPlan | null> {
  // The map's keys match exactly, so capitals and outer spaces must go first. An unknown view is
  // still sent, but without a contract.
  const view = text(params.view).toLowerCase();
  const query = {
    ...weekQuery(params),
    view: view || undefined,
    snapshot_contract: SNAPSHOT_CONTRACTS.get(view),
  };
  return familyRequest('/family/nutrition/week-plan', { query });
}

/** Next week, seen early. 304 confirms the copy that `ifNoneMatch` names. */
export function getFamilyNutritionTargetWeekPlan(
  params: TargetWeekParams,
  { signal, ifNoneMatch }: { signal?: AbortSignal; ifNoneMatch?: string | null } = {},
): Promise<TargetWeekAnswer> {
  const query = {
    source_week_key: text(params.source_week_key),
    target_week_key: text(params.target_week_key),
    source_week_index: params.source_week_index,
    target_week_index: params.target_week_index,
  };
  const tag = text(ifNoneMatch);
  // A line break isn't allowed in a header value; such a tag is left out and the week is asked for
  // without a condition.
  const moreHeaders = tag && !/[\r\n]/.test(tag) ? { 'If-None-Match': tag } : undefined;
  const request = { query, moreHeaders, signal, deadline: TARGET_WEEK_DEADLINE };
  return familyExchange('/family/nutrition/target-week-plan', request).then(readTargetWeek);
}

function readTargetWeek(answer: Answer): TargetWeekAnswer {
  const { ok, status, json } = answer;
  const etag = text(answer.headers.get('ETag')) || null;
  // Must come before the `ok` test: 304 lies outside 200–299 and would be thrown as a refusal.
  if (status === 304) return { status, etag, payload: null };
  if (!ok) throw refusalOf(answer);
  if (status === 200 && isRecord(json)) return { status, etag, payload: json };
  // A success that carries no week, such as a 202 or a list, must not pass for an empty plan.
  throw new ApiError({ ...answer, code: INVALID_TARGET_WEEK }, INVALID_TARGET_WEEK);
}
