import { ApiError } from '../api/apiError';
import { hasDecided } from '../api/hasDecided';
import { pathSegment } from '../api/pathSegment';
import type { Answer } from '../api/readAnswer';
import { requestAnswer, requestJson } from '../api/requestJson';
import { firstText, isRecord, type JsonRecord, readRecord, readText } from '../read';
import type { AuthHeaders } from '../session/authSession';
import { dayOrNull } from './nullableFields';
import { normalizeStrengthAssessment, type StrengthAssessment } from './strengthAssessment';
import { normalizeStrengthGoal, type StrengthGoal } from './strengthGoal';

export interface StrengthSetup {
  goal: StrengthGoal;
  /** The day of the level check, when the member does not know their level. */
  assessmentYmd?: string | null;
  requestId: string;
}

export interface StrengthAssessmentSet {
  set_number: number;
  actual_weight_kg: number | null;
  actual_extra_weight_kg: number | null;
  actual_reps: number;
  reserve_reps: number | null;
}

export interface StrengthAssessmentReport {
  assessmentId: string;
  sets: StrengthAssessmentSet[];
  bodyWeightKg?: number | null;
  note?: string | null;
  requestId: string;
}

export interface StrengthAssessmentOutcome {
  confirmed: boolean;
  assessment: StrengthAssessment;
  goal: StrengthGoal;
  nextStrengthNotBeforeYmd: string | null;
}

const GOAL_PATH = '/strength/goal/me';

const hasGoal = ({ ok, goal }: JsonRecord) => Boolean(ok) && isRecord(goal);

/** Null when the service gives no goal to go by. `absent`: it says that the member has none. */
export async function fetchGoal(headers: AuthHeaders) {
  const { ok, payload } = await requestAnswer(GOAL_PATH, { headers });
  if (!ok || !hasGoal(payload)) return null;
  return { goal: goalOf(payload, { configured: payload.exists === true }), absent: payload.exists === false };
}

/** Null when the service refuses the goal; throws when it could not deal with it this time. */
export async function putGoal(headers: AuthHeaders, goal: StrengthGoal): Promise<StrengthGoal | null> {
  const answer = await requestAnswer(GOAL_PATH, { method: 'PUT', headers, body: goalAsSent(goal) });
  if (!hasDecided(answer) || answer.status === 401) throw refusalOr(`HTTP_${answer.status}`)(answer);
  return answer.ok && hasGoal(answer.payload) ? goalOf(answer.payload) : null;
}

export async function postSetup(headers: AuthHeaders, setup: StrengthSetup): Promise<StrengthGoal> {
  const reply = await requestJson('/strength/setup', {
    headers,
    body: {
      goal: goalAsSent(setup.goal),
      assessment_ymd: setup.assessmentYmd ?? undefined,
      request_id: setup.requestId,
    },
    accept: hasGoal,
    refusal: refusalOr('strength_setup_failed'),
  });
  return goalOf(reply, { active_assessment: reply.assessment });
}

export async function fetchActiveAssessment(headers: AuthHeaders) {
  const reply = await requestJson('/strength/assessment/active', {
    headers,
    accept: ({ ok }) => ok,
    refusal: refusalOr('strength_assessment_load_failed'),
  });
  return {
    assessment: normalizeStrengthAssessment(reply.assessment),
    serverTodayYmd: readText(reply.server_today_ymd).slice(0, 10),
  };
}

export async function putAssessmentDay(headers: AuthHeaders, assessmentId: string, ymd: string) {
  const path = `/strength/assessment/${pathSegment(assessmentId)}/schedule`;
  const answer = await requestAnswer(path, { method: 'PUT', headers, body: { scheduled_ymd: ymd } });
  const assessment = assessmentOf(answer);
  if (!assessment) throw refusalOr('strength_assessment_schedule_failed')(answer);
  return assessment;
}

export async function postAssessmentReport(
  headers: AuthHeaders,
  report: StrengthAssessmentReport,
): Promise<StrengthAssessmentOutcome> {
  const answer = await requestAnswer(`/strength/assessment/${pathSegment(report.assessmentId)}/complete`, {
    headers,
    body: {
      sets: report.sets,
      body_weight_kg: report.bodyWeightKg ?? null,
      note: report.note || null,
      request_id: report.requestId,
    },
  });
  const { payload } = answer;
  const assessment = assessmentOf(answer);
  if (!assessment || !isRecord(payload.goal)) throw refusalOr('strength_assessment_complete_failed')(answer);

  const confirmed = payload.confirmed === true;
  return {
    confirmed,
    assessment,
    // This answer alone carries the resolved state inside the goal.
    goal: normalizeStrengthGoal({
      ...payload.goal,
      configured: true,
      active_assessment: confirmed ? null : assessment,
    }),
    nextStrengthNotBeforeYmd: dayOrNull(payload.next_strength_not_before_ymd),
  };
}

function assessmentOf({ ok, payload }: Answer): StrengthAssessment | null {
  return ok && payload.ok ? normalizeStrengthAssessment(payload.assessment) : null;
}

/** The service sends the resolved state and the level check beside the goal; we keep them in it. */
function goalOf(body: JsonRecord, overrides: JsonRecord = {}): StrengthGoal {
  const { goal, resolved_state_version, resolved_state, active_assessment } = body;
  const beside = { resolved_state_version, resolved_state, active_assessment };
  return normalizeStrengthGoal({ ...readRecord(goal), configured: true, ...beside, ...overrides });
}

function goalAsSent(goal: StrengthGoal) {
  return {
    enabled: goal.enabled,
    exercise_id: goal.exercise_id,
    knows_current_level: goal.knows_current_level,
    current_weight_kg: goal.current_weight_kg,
    current_extra_weight_kg: goal.current_extra_weight_kg,
    current_reps: goal.current_reps,
    goal_weight_kg: goal.goal_weight_kg,
    goal_extra_weight_kg: goal.goal_extra_weight_kg,
    goal_reps: goal.goal_reps,
    updated_at: goal.updated_at,
  };
}

/** The screens look for words in the code, which is therefore the message too. */
function refusalOr(fallbackCode: string) {
  return (answer: Answer) => {
    const { detail } = answer;
    const code = firstText(typeof detail === 'string' ? detail : answer.code, fallbackCode);
    return new ApiError({ ...answer, code }, code);
  };
}
