/** Whether an answer is the coming week that was asked for, and what is kept of it. */
import {
  type FamilyDependencyFence,
  familyDependencyFenceAtLeast,
  normalizeFamilyDependencyFence,
  readCounter,
} from '@/lib/family/familyDependencyFence';
import { isRecord, type JsonRecord, readPath, readText } from '@/lib/read';
import {
  exactYmd,
  FUTURE_WEEK_VIEW,
  type FutureFamilyWeekIdentity,
  payloadMemberSetKey,
  pinFutureFamilyViewerStrategyRevision,
  sameFutureFamilyWeekIdentity,
} from './futureWeekIdentity';
import {
  FUTURE_WEEK_MARKS,
  type FutureWeekRow,
  sanitizeFutureFamilyWeekRows,
  withoutContext,
} from './futureWeekRows';
import {
  type FutureFamilyViewerStrategyCoverage as Coverage,
  normalizeFutureFamilyViewerStrategyCoverage,
  segmentPayload,
} from './strategyCoverage';

/**
 * What prepareFutureFamilyWeekPublish hands on once all checks have passed; a snapshot is this
 * plus its receipt and key.
 */
export type AcceptedFutureWeek = Readonly<{
  /** Pinned to `viewerStrategyRevision`. */
  identity: FutureFamilyWeekIdentity;
  fence: FamilyDependencyFence;
  viewerStrategyRevision: string;
  viewerStrategyState: Coverage['state'];
  displayMode: Coverage['displayMode'];
  strategySegments: Coverage['segments'];
  payload: JsonRecord;
  /** The payload's `week_plan`. */
  rows: FutureWeekRow[];
}>;

/**
 * `accepted` tells the two forms apart, so the week's fields can be reached only after it has been
 * tested.
 */
export type FutureFamilyWeekPublishDecision =
  { accepted: false; reason: string } | ({ accepted: true } & AcceptedFutureWeek);

/**
 * The inputs typed unknown are checked during the decision, so a caller may pass them on raw.
 */
export interface FutureWeekAnswer {
  requestedIdentity: FutureFamilyWeekIdentity;
  activeIdentity: FutureFamilyWeekIdentity | null;
  response: unknown;
  /** The fence of the current week. */
  minimumFence: unknown;
  /**
   * Without one, the minimum fence is used in its place.
   */
  previousAcceptedFence?: unknown;
  todayYmd: unknown;
}

/**
 * `as const` keeps `accepted` as the literal false, which the union needs.
 */
const refused = (reason: string) => ({ accepted: false, reason }) as const;

/** A refusal names the first fault found. */
export function prepareFutureFamilyWeekPublish(answer: FutureWeekAnswer): FutureFamilyWeekPublishDecision {
  const { requestedIdentity: identity, response, minimumFence, previousAcceptedFence } = answer;
  // Comes before any look at the response: an answer to a request that is no longer the active one
  // is dropped whatever it holds.
  const lateness = faultOfMoment(answer);
  if (lateness) return refused(lateness);
  if (!isRecord(response)) return refused('response_not_object');
  const mismatch = faultOfAddress(response, identity);
  if (mismatch) return refused(mismatch);

  const fence = normalizeFamilyDependencyFence(response.family_dependency_fence);
  const minimum = normalizeFamilyDependencyFence(minimumFence);
  // Only null and undefined fall back to the minimum. A value that is present but unreadable is
  // refused on the next line.
  const previous = normalizeFamilyDependencyFence(previousAcceptedFence ?? minimumFence);
  if (!fence || !minimum || !previous) return refused('response_dependency_fence_invalid');
  // Both bounds must hold. With a minimum of fenceOf(5) and a previous fence of fenceOf(6), an
  // answer at fenceOf(5) meets the first and is still stale.
  if (!familyDependencyFenceAtLeast(fence, minimum) || !familyDependencyFenceAtLeast(fence, previous))
    return refused('response_dependency_fence_stale');

  return decideOnContent(response, identity, fence);
}

function faultOfMoment({ requestedIdentity, activeIdentity, todayYmd }: FutureWeekAnswer): string | null {
  if (!activeIdentity) return 'active_request_missing';
  if (!sameFutureFamilyWeekIdentity(requestedIdentity, activeIdentity)) return 'active_request_changed';
  const today = exactYmd(todayYmd);
  if (!today) return 'today_ymd_invalid';
  // Days written as year, month, day sort as text in calendar order. For a start of 2025-03-10,
  // 2025-03-09 passes and 2025-03-10 does not.
  return today < requestedIdentity.targetWeekStartYmd ? null : 'target_week_started';
}

/**
 * Checks that the answer is meant for this family, viewer, member set and week before its content
 * is read.
 */
function faultOfAddress(response: JsonRecord, identity: FutureFamilyWeekIdentity): string | null {
  // May be empty, but must not name someone else. Accepted payloads have lost this context through
  // withoutContext, and a stored one has to pass here again.
  const contextViewer = readText(readPath(response, 'family_mutation_context.viewer_user_id'));
  const isForViewer =
    readText(response.viewer_user_id) === identity.userId && ['', identity.userId].includes(contextViewer);
  const isViewersProjection =
    readText(response.response_view) === FUTURE_WEEK_VIEW &&
    response.response_compact === true &&
    readText(response.response_week_plan_scope) === 'viewer_personal_schedule';

  if (readText(response.family_id) !== identity.familyId) return 'response_family_mismatch';
  if (!isForViewer) return 'response_viewer_mismatch';
  if (payloadMemberSetKey(response) !== identity.memberSetKey) return 'response_member_set_mismatch';
  if (!isViewersProjection) return 'response_projection_scope_invalid';
  // The week is checked by index and by start day, since either could be right while the other is
  // not.
  if (readCounter(response.week_index) !== identity.targetWeekIndex) return 'response_target_week_mismatch';
  return response.week_start_ymd === identity.targetWeekStartYmd ? null : 'response_target_start_mismatch';
}

function decideOnContent(
  response: JsonRecord,
  requested: FutureFamilyWeekIdentity,
  fence: FamilyDependencyFence,
): FutureFamilyWeekPublishDecision {
  // Takes both lists of days out of the fields. `week_plan` comes back cleaned, `viewer_week_plan`
  // does not, so the payload holds a single list.
  const { week_plan, viewer_week_plan: _viewerWeek, ...fields } = response;
  const days = sanitizeFutureFamilyWeekRows({ rows: week_plan, identity: requested });
  if (!days) return refused('response_week_rows_invalid');

  const viewerStrategyRevision = readText(response.viewer_strategy_revision);
  if (!viewerStrategyRevision) return refused('response_viewer_strategy_revision_missing');
  // With no expected revision the answer's own is compared with itself and passes. If 'strategy_2'
  // was expected, 'strategy_1' is refused.
  if (viewerStrategyRevision !== (requested.expectedViewerStrategyRevision ?? viewerStrategyRevision))
    return refused('response_viewer_strategy_revision_mismatch');

  const coverage = normalizeFutureFamilyViewerStrategyCoverage({
    segments: response.viewer_strategy_segments,
    targetWeekStartYmd: requested.targetWeekStartYmd,
  });
  if (!coverage) return refused('response_viewer_strategy_segments_invalid');
  // Computed from the segments. The answer's own state and display mode must say the same, or its
  // parts do not belong together.
  const { state, displayMode, segments } = coverage;
  if (
    readText(response.viewer_strategy_state) !== state ||
    readText(response.viewer_strategy_display_mode) !== displayMode
  )
    return refused('response_viewer_strategy_aggregate_mismatch');

  // From here on the identity names the exact revision, even if the request left it open.
  const identity = pinFutureFamilyViewerStrategyRevision({ identity: requested, viewerStrategyRevision });
  const rows = days.map((day) => withItsSegment(day, coverage));
  // The remaining fields come first, so the checked values and marks replace whatever the answer
  // had under those names. The request key comes from the identity as requested, the target key
  // from the pinned one.
  const payload = {
    ...withoutContext(fields),
    week_plan: rows,
    family_dependency_fence: fence,
    viewer_strategy_revision: viewerStrategyRevision,
    viewer_strategy_state: state,
    viewer_strategy_display_mode: displayMode,
    viewer_strategy_segments: segments.map(segmentPayload),
    ...FUTURE_WEEK_MARKS,
    __client_future_family_request_key: requested.requestKey,
    __client_future_family_target_key: identity.targetKey,
  };
  const strategy = {
    viewerStrategyRevision,
    viewerStrategyState: state,
    displayMode,
    strategySegments: segments,
  };
  return { accepted: true, identity, fence, ...strategy, payload, rows };
}

/**
 * Both end days count as inside. Comparing text is enough for days in this form.
 */
function withItsSegment(day: FutureWeekRow, { segments }: Coverage): FutureWeekRow {
  const segment = segments.find(({ startYmd, endYmd }) => startYmd <= day.ymd && day.ymd <= endYmd);
  // Accepted coverage leaves no day of the week without a segment, so getting here means the
  // checks above were broken. That is thrown as an error, not reported as a refusal.
  if (!segment) throw new Error('future_family_strategy_coverage_invariant');
  return { ...day, viewer_strategy_segment: segmentPayload(segment) };
}
