/*
 * Explains exercises, previews a swap of one for another, and applies or cancels such a swap on a
 * single day. A swap is stored as a patch beside the plan, and the workout built from plan and
 * patches is what the checks look at. Cancelling switches a patch off but keeps it in the member's
 * list. The checks come before the first change, so a refused request leaves the patches as they
 * were.
 */
import { z } from 'zod';
import { addDays } from '@/lib/localDay';
import { refusal } from '../frame/answer';
import { DONE } from '../frame/controls';
import { text, ymd } from '../frame/fields';
import { openRoute, route, type Area } from '../frame/route';
import { memberByEmail } from '../world/accounts';
import { insightPayload, isGoalExercise, previewPayload } from '../world/exercises/exerciseInsight';
import { findExercise } from '../world/exercises/exercises';
import { planDateOf } from '../world/plan/planCalendar';
import { activePatchesOn, trainingPatchesOf } from '../world/plan/substitutions';
import { isOfExercise, trainingLogOf, workoutOf } from '../world/plan/trainingLog';
import { dayIndexField, weekIndexField } from './planFields';

/**
 * Throws instead of returning nothing, so callers can use the result straight away.
 */
function knownExercise(id: string) {
  const exercise = findExercise(id);
  if (!exercise) throw refusal(404, 'exercise_not_found');
  return exercise;
}

/** What the phone showed and knows of the member is checked, then ignored: the stored plan and profile decide. */
const substitutionCheck = z.object({
  source_exercise_id: text,
  candidate_exercise_id: text,
  source_item: z.looseObject({}),
  workout: z.looseObject({}),
  context: z.object({ goal: z.string(), experience: z.string(), equipment: z.string() }),
});

const substitution = substitutionCheck.extend({
  week_key: ymd,
  week_index: weekIndexField,
  day_index: dayIndexField,
  workout_index: z.literal(0),
  exercise_index: z.int().min(0),
  idempotency_key: text,
});

/**
 * The query fields are accepted, but the insight is built from the stored member and the exercise
 * id.
 */
const readInsight = route(
  'GET /training/insights/exercise/:id',
  {
    params: { id: text },
    query: { goal: text.optional(), experience: text.optional(), equipment: text.optional() },
  },
  ({ member, params }) => ({ insight: insightPayload(member, knownExercise(params.id)) }),
);

const preview = route(
  'POST /training/insights/substitution-preview',
  { body: substitutionCheck },
  ({ member, body }) => ({
    preview: previewPayload(
      member,
      knownExercise(body.source_exercise_id),
      knownExercise(body.candidate_exercise_id),
    ),
  }),
);

/** Like the deletion, it leaves the personal revision alone: meal edits that wait on a phone stay good. */
const apply = route(
  'POST /training/insights/substitution-apply',
  { body: substitution },
  ({ member, body }) => {
    // The day is counted from the week's key: 2025-03-17 with day index 2 gives 2025-03-19.
    const day = addDays(body.week_key, body.day_index);
    const date = planDateOf(member, day);
    const exerciseIndex = body.exercise_index;
    // Undefined when the date is outside the plan or the workout has no such place. Both cases end
    // in the mismatch below.
    const standing = date && workoutOf(member, date).items[exerciseIndex];
    const candidate = knownExercise(body.candidate_exercise_id);
    // The key comes again after a cancellation, so only the candidate's standing there tells a repeat.
    if (standing?.training_plan_patch_id && standing.exercise_id === candidate.id)
      return { patch: { patch_id: standing.training_plan_patch_id } };

    // Compares with what stands there now, so to replace a substitute the phone must name the
    // substitute, not the exercise first planned. Past this line standing is known to exist.
    if (standing?.exercise_id !== body.source_exercise_id) throw refusal(409, 'expected_exercise_mismatch');
    // Dates in this form sort as text. The repeat was answered earlier, so a late retry of a swap
    // already made still gets its patch id.
    if (day < member.world.clock.today()) throw refusal(409, 'day_in_the_past');
    if (isGoalExercise(member, knownExercise(body.source_exercise_id)))
      throw refusal(409, 'strength_goal_exercise');
    // Only a result of the exercise being replaced blocks the swap. Sets logged earlier for the
    // candidate do not, so they can count again once it returns.
    const source = { exercise_index: exerciseIndex, exercise_id: body.source_exercise_id };
    if (
      trainingLogOf(member)
        .get(day)
        ?.results.some((result) => isOfExercise(result, source))
    )
      throw refusal(409, 'exercise_has_result');

    // At most one patch stays active for a place; the one before is switched off ahead of adding
    // the new one.
    for (const former of activePatchesOn(member, day))
      if (former.exerciseIndex === exerciseIndex) former.isActive = false;
    const id = `training_patch_${member.world.revisions.start()}`;
    // Keeps the root of a chain: if A was replaced by B and B now gives way to C, the patch says
    // that C stands for A.
    const plannedId = standing.replaced_from_exercise_id ?? body.source_exercise_id;
    trainingPatchesOf(member).push({ id, day, exerciseIndex, plannedId, candidate, isActive: true });
    return { patch: { patch_id: id } };
  },
);

const remove = route(
  'DELETE /training/insights/patch/:id',
  { params: { id: text } },
  ({ member, params }) => {
    // Looks only in the member's own list, so a foreign id gives 404. Switched-off patches are
    // found too, which makes a second deletion succeed like the first.
    const patch = trainingPatchesOf(member).find(({ id }) => id === params.id);
    if (!patch) throw refusal(404, 'patch_not_found');
    patch.isActive = false;
    return { patch: { patch_id: patch.id } };
  },
);

/** As if the plan had been rebuilt with other exercises in the substituted places. */
const skipSubstitutions = openRoute(
  'POST /__control/plan/skip-substitutions',
  { body: z.strictObject({ email: text }) },
  ({ world, body }) => {
    for (const patch of trainingPatchesOf(memberByEmail(world, body.email))) patch.plannedId = '';
    return DONE;
  },
);

export const trainingInsightsArea: Area = {
  routes: [readInsight, preview, apply, remove],
  controls: [skipSubstitutions],
};
