/*
 * Gathers the progress tab's data and hands it over in parts through callbacks, so that early
 * answers can be drawn while others are under way. The profile comes first, because the goal, the
 * baseline and the plan request depend on it; then the body series and the weekly parts load side
 * by side. A failed body series rejects the whole load, while a failed weekly request is logged,
 * becomes null and makes the result false.
 */
import { type Checkins, getCheckins } from '@/lib/progress/checkins';
import { errorFields, log } from '@/lib/log';
import { getProfileWeightKg } from '@/lib/plan/planQuery';
import { requestPersonalPlan } from '@/lib/plan/requestPersonalPlan';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { refreshPlanSnapshot } from '@/lib/planStore/planRefresh';
import type { ProfileV2 } from '@/lib/profile/profileRecord';
import { getCachedProfile } from '@/lib/profile/profileStore';
import { readLenientNumber, readPath, readText } from '@/lib/read';
import type { Asker } from '@/lib/resource';
import { listStrengthCheckins } from '@/lib/strength/checkinsClient';
import { findStrengthGoal } from '@/lib/strength/strengthGoalStore';
import { buildProgressSeries, latestMeasurement } from './bodyHistory';
import { lastMeasuredReport, measurementDraftOf, profileBaseline } from './measurementDraft';
import { safeGoal } from './planGoal';
import { getProgressSeries, getWeeklyDecision, getWeeklyHistory } from './progressClient';
import type { ProgressScreenPayload } from './progressPayload';
import { progressPlanViewMeta } from './records/planMeta';
import { readProgressCheckin } from './records/progressCheckin';
import { buildStrengthProgress } from './strengthTests';

interface ProgressLoad extends Asker {
  /** Nothing is held yet. */
  isFirst: boolean;
  /** Spares a request while the plan store has a plan. */
  takesStoredPlan: boolean;
  /** Called with each part as it arrives. */
  show: (part: Partial<ProgressScreenPayload>) => void;
  showPlan: (plan: PlanPayload) => void;
}

/**
 * Asks the service for all that the tab shows. Only the body's figures have to arrive: of the rest, what is missing
 * stays as it was, and the result is false.
 */
export async function loadProgress(load: ProgressLoad): Promise<boolean> {
  const profile = await getCachedProfile();
  load.show({ goal: safeGoal(profile) });
  // The report can be begun before the last one has arrived.
  if (load.isFirst) load.show({ measurementDraft: measurementDraftOf(profileBaseline(profile)) });
  // The body half has no flag of its own: it either arrives or rejects, and a rejection ends the
  // load here.
  const [isComplete] = await Promise.all([loadWeeks(load, profile), loadBody(load, profile)]);
  return isComplete;
}

async function loadBody(load: ProgressLoad, profile: ProfileV2) {
  const { weekly, runs, baseline = profileBaseline(profile) } = await getProgressSeries(load);
  // Text order is date order for YYYY-MM-DD: with a baseline of 2025-03-03, a run of 2025-03-02 is
  // left out. An empty baseline date keeps all runs.
  const records = {
    weekly,
    runs: baseline.date ? runs.filter(({ day }) => day >= baseline.date) : runs,
    baseline,
    profileWeightKg: readLenientNumber(profile.basic.weight),
    heightCm: readLenientNumber(profile.basic.height),
  };
  load.show({
    userId: load.userId,
    series: buildProgressSeries(records),
    latest: latestMeasurement(records),
  });
}

async function loadWeeks(load: ProgressLoad, profile: ProfileV2): Promise<boolean> {
  // Has to be settled before the requests below, since the weekly history is asked for with the
  // plan's view data.
  const plan = await currentPlan(load, profile);
  if (plan) load.showPlan(plan);

  // The strength goal stays outside `answers`, so having none doesn't make the load incomplete.
  const [strengthGoal, ...answers] = await Promise.all([
    findStrengthGoal(),
    unlessFailed(getCheckins(load)),
    unlessFailed(getWeeklyDecision(load)),
    unlessFailed(getWeeklyHistory(load, safeGoal(profile), plan ? progressPlanViewMeta(plan) : {})),
    unlessFailed(listStrengthCheckins(load.userId, undefined, load.signal)),
  ]);
  const [checkins, weeklyDecision, history, strength] = answers;
  // A failed part adds no key, so it can't overwrite what is already held. Spreading null adds
  // nothing, which is why `history` needs no check.
  load.show({
    ...(strengthGoal && { strengthGoal }),
    ...(checkins && readCheckins(checkins, profile)),
    ...(weeklyDecision && { weeklyDecision }),
    ...history,
    ...(strength && { strengthProgress: buildStrengthProgress(strength.items) }),
  });
  return !answers.includes(null);
}

async function currentPlan({ userId, takesStoredPlan }: ProgressLoad, profile: ProfileV2) {
  if (takesStoredPlan) {
    const { state } = await refreshPlanSnapshot({ userId });
    if (state.plan) return state.plan;
  }
  // Without a known weight no plan is requested; that null is no failure, and the weeks load
  // without a plan.
  return getProfileWeightKg(profile) > 0 ? requestPersonalPlan(userId, profile, true) : null;
}

function readCheckins({ latest, ofPlan }: Checkins, profile: ProfileV2) {
  const checkins = latest.map(readProgressCheckin);
  const cycleId = readText(readPath(profile, 'plan_baseline_state.plan_cycle_id'));
  // Even an empty `ofPlan` wins, as `??` passes over null and undefined alone. Otherwise the
  // latest check-ins are narrowed to the profile's cycle, or kept whole when it names none.
  const reports =
    ofPlan?.map(readProgressCheckin) ??
    checkins.filter(({ plan_cycle_id }) => !cycleId || plan_cycle_id === cycleId);
  const measurementDraft = measurementDraftOf(lastMeasuredReport(reports) ?? profileBaseline(profile));
  return { checkins, measurementDraft };
}

function unlessFailed<Value>(answer: Promise<Value>): Promise<Value | null> {
  // Caught per request, because a single rejection would make `Promise.all` drop the other
  // answers.
  return answer.catch((error: unknown) => {
    log.debug('A part of the progress did not arrive', errorFields(error));
    return null;
  });
}
