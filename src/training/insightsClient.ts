/** Notes on exercises, and their substitution. A refusal gives null; a request without an answer fails. */
import { API_BASE } from '@/lib/api/apiAccess';
import { pathSegment } from '@/lib/api/pathSegment';
import { requestAnswer, type TimedRequest } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import { getPlanJsonCached } from '@/lib/planStore/planRequestCache';
import { noteConfirmedChange } from '@/lib/planStore/confirmedChanges';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { isRecord, type JsonRecord, readList, readRecord } from '@/lib/read';
import { getAuthHeadersForUser } from '@/lib/session/authHeaders';
import { watchMember } from '@/lib/session/memberTurn';
import { publishTrainingPlan } from '@/lib/training/publishTrainingPlan';
import { field, textsOf } from './workout/fields';

export type TrainingContext = { goal: string; experience: string; equipment: string };

/** What the plan is asked for with. Empty where it isn't known. */
export type PlanOwner = TrainingContext & {
  user_id: string;
  week_index: number;
  weight_kg: string;
  days_per_week: string;
  planner: string;
};

export interface TrainingExerciseInsight {
  purpose: string;
  muscles: string;
  technique: string;
  cues: string[];
  /** Null when the service lists none. */
  mistakes: string[] | null;
  /** Texts or records; a record is passed on whole to the candidate's own page. */
  candidates: unknown[];
}

export interface TrainingSubstitutionPreview {
  headline: string;
  summary: string;
  blockers: string[];
}

export interface SubstitutionCheck {
  source_exercise_id: string;
  candidate_exercise_id: string;
  source_item: JsonRecord;
  workout: JsonRecord;
  context: TrainingContext;
}

interface Substitution extends SubstitutionCheck {
  week_key: string;
  week_index: number;
  day_index: number;
  workout_index: number;
  exercise_index: number;
  idempotency_key: string;
}

async function ask(path: string, part: string, request: TimedRequest): Promise<JsonRecord | null> {
  const { ok, payload } = await requestAnswer(`/training/insights/${path}`, request);
  const value = payload[part];
  return ok && isRecord(value) ? value : null;
}

const known = (fields: Record<string, string>) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value));

export async function getTrainingExerciseInsight(
  exerciseId: string,
  context: TrainingContext,
  signal?: AbortSignal,
): Promise<TrainingExerciseInsight | null> {
  if (!exerciseId) return null;
  const insight = await ask(`exercise/${pathSegment(exerciseId)}`, 'insight', {
    query: known(context),
    signal,
  });
  if (!insight) return null;
  const { cues, common_mistakes } = readRecord(insight.technique);
  return {
    purpose: field(insight.summary, 'purpose_hint'),
    muscles: field(insight.summary, 'muscle_hint'),
    technique: field(insight.summary, 'technique_hint'),
    cues: textsOf(cues),
    mistakes: readList(common_mistakes).length > 0 ? textsOf(common_mistakes) : null,
    candidates: readList(readRecord(insight.substitutions).items).filter(Boolean),
  };
}

export async function previewTrainingExerciseSubstitution(
  body: SubstitutionCheck,
): Promise<TrainingSubstitutionPreview | null> {
  const preview = await ask('substitution-preview', 'preview', { body });
  const decision = readRecord(preview?.decision);
  return (
    preview && {
      headline: field(decision, 'headline'),
      summary: field(decision, 'summary'),
      blockers: textsOf(decision.blockers),
    }
  );
}

/** Sent as the plan's owner or not at all. A link may name none. */
const senderOf = ({ user_id }: PlanOwner) => ({ userId: user_id || undefined });

/** Without a patch the plan may have changed all the same: sets would be logged for an exercise that has left it. */
async function changePlan(path: string, owner: PlanOwner, request: TimedRequest) {
  let patch = null;
  try {
    return (patch = await ask(path, 'patch', { ...senderOf(owner), ...request }));
  } finally {
    if (!patch) void notePlanChanged({ userId: owner.user_id });
  }
}

/** Gives the patch that the service has made. */
export const applyTrainingExerciseSubstitution = (body: Substitution, owner: PlanOwner) =>
  changePlan('substitution-apply', owner, { body });

/** Gives the patch that the service has switched off. */
export const deleteTrainingPlanPatch = (patchId: string, owner: PlanOwner) =>
  changePlan(`patch/${pathSegment(patchId)}`, owner, { method: 'DELETE' });

/** Fetches the whole plan and makes it the held one. Never fails. */
export async function refreshPlanAfterTrainingPatch(owner: PlanOwner): Promise<PlanPayload | null> {
  const { user_id, week_index, planner, goal, weight_kg, days_per_week, experience, equipment } = owner;
  if (!user_id) return null;
  // An answer that another screen has asked for before the substitution must not bring the old exercise back.
  noteConfirmedChange();
  const isSameMember = watchMember();
  const query = new URLSearchParams({
    user_id,
    week_index: String(week_index),
    auto_week: '1',
    planner,
    debug: '0',
    view: 'mobile_plan',
    include_next_week_preview: '0',
    ...known({ goal, weight_kg, days_per_week, experience, equipment }),
    t: String(clock.now()),
  });
  try {
    const headers = await getAuthHeadersForUser(user_id);
    const plan = await getPlanJsonCached(`${API_BASE}/plan?${query}`, { headers }, { forceFresh: true });
    // The cache has filed it under the week's index, where no screen looks for the current week.
    return isSameMember() ? publishTrainingPlan(user_id, plan) : null;
  } catch {
    return null;
  }
}
