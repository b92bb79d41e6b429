import { type MemberRequest, memberRequest } from '../api/memberRequest';
import { pathSegment } from '../api/pathSegment';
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

interface Answer {
  status: number;
  /** Both the status and the body say so. */
  ok: boolean;
  body: JsonRecord;
}

/** Null when the service gives no goal to go by. `absent`: it says that the member has none. */
export async function fetchGoal(headers: AuthHeaders) {
  const { ok, body } = await send(headers, 'GET', '/strength/goal/me');
  if (!ok || !isRecord(body.goal)) return null;
  return { goal: goalOf(body, { configured: body.exists === true }), absent: body.exists === false };
}

/** Null when the service refuses the goal; throws when it could not deal with it this time. */
export async function putGoal(headers: AuthHeaders, goal: StrengthGoal): Promise<StrengthGoal | null> {
  const answer = await send(headers, 'PUT', '/strength/goal/me', goalAsSent(goal));
  if (isPassingFault(answer.status)) throw refusal(answer, `HTTP_${answer.status}`);
  return answer.ok && isRecord(answer.body.goal) ? goalOf(answer.body) : null;
}

export async function postSetup(headers: AuthHeaders, setup: StrengthSetup): Promise<StrengthGoal> {
  const answer = await send(headers, 'POST', '/strength/setup', {
    goal: goalAsSent(setup.goal),
    assessment_ymd: setup.assessmentYmd ?? undefined,
    request_id: setup.requestId,
  });
  if (!answer.ok || !isRecord(answer.body.goal)) throw refusal(answer, 'strength_setup_failed');
  return goalOf(answer.body, { active_assessment: answer.body.assessment });
}

export async function fetchActiveAssessment(headers: AuthHeaders) {
  const answer = await send(headers, 'GET', '/strength/assessment/active');
  if (!answer.ok) throw refusal(answer, 'strength_assessment_load_failed');
  return {
    assessment: normalizeStrengthAssessment(answer.body.assessment),
    serverTodayYmd: readText(answer.body.server_today_ymd).slice(0, 10),
  };
}

export async function putAssessmentDay(headers: AuthHeaders, assessmentId: string, ymd: string) {
  const path = `/strength/assessment/${pathSegment(assessmentId)}/schedule`;
  const answer = await send(headers, 'PUT', path, { scheduled_ymd: ymd });
  const assessment = normalizeStrengthAssessment(answer.body.assessment);
  if (!answer.ok || !assessment) throw refusal(answer, 'strength_assessment_schedule_failed');
  return assessment;
}

export async function postAssessmentReport(
  headers: AuthHeaders,
  report: StrengthAssessmentReport,
): Promise<StrengthAssessmentOutcome> {
  const answer = await send(
    headers,
    'POST',
    `/strength/assessment/${pathSegment(report.assessmentId)}/complete`,
    {
      sets: report.sets,
      body_weight_kg: report.bodyWeightKg ?? null,
      note: report.note || null,
      request_id: report.requestId,
    },
  );
  const { ok, body } = answer;
  const assessment = normalizeStrengthAssessment(body.assessment);
  if (!ok || !assessment || !isRecord(body.goal))
    throw refusal(answer, 'strength_assessment_complete_failed');

  const confirmed = body.confirmed === true;
  return {
    confirmed,
    assessment,
    // This answer alone carries the resolved state inside the goal.
    goal: normalizeStrengthGoal({
      ...body.goal,
      configured: true,
      active_assessment: confirmed ? null : assessment,
    }),
    nextStrengthNotBeforeYmd: dayOrNull(body.next_strength_not_before_ymd),
  };
}

async function send(
  headers: AuthHeaders,
  method: MemberRequest['method'],
  path: string,
  payload?: object,
): Promise<Answer> {
  const response = await memberRequest(path, { method, headers, body: payload });
  const body = readRecord(await response.json().catch(() => null));
  return { status: response.status, ok: response.ok && Boolean(body.ok), body };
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

/** These statuses speak of the service or the sign-in, not of what was sent. */
function isPassingFault(status: number): boolean {
  return status >= 500 || [401, 408, 429].includes(status);
}

/** The screens look for words in the code, which is therefore the message too. */
function refusal({ status, body }: Answer, fallbackCode: string): Error {
  const { detail } = body;
  const code = firstText(
    typeof detail === 'string' ? detail : readRecord(detail).code,
    body.code,
    fallbackCode,
  );
  return Object.assign(new Error(code), { status, code });
}
