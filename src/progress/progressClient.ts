/*
 * Asks the service for one member's progress and turns the answers into records. Each getter sends
 * its request through `read`, which builds the path from the member's id, and then passes the
 * answer to the readers under `records` or in `bodyHistory`. The getters keep no state and can run
 * in any order.
 */
import { pathSegment } from '@/lib/api/pathSegment';
import { requestJson, type JsonRequest } from '@/lib/api/requestJson';
import { isRecord, readRecord, readRecords } from '@/lib/read';
import type { Asker } from '@/lib/resource';
import { readMeasurementRow } from './bodyHistory';
import { readPhotoRun } from './records/photoRun';
import type { ProgressPlanMeta } from './records/planMeta';
import { readWeeklyDecision } from './records/weeklyDecision';
import { readDossiers, readHistoryWeeks } from './records/weeklyHistory';

const WEEKS = 12;

/**
 * The asker's `userId` and `signal` are spread last, so a request can't replace them.
 */
const read = (what: string, { userId, signal }: Asker, request: JsonRequest = {}) =>
  requestJson(`/progress/${pathSegment(userId)}/${what}`, { ...request, userId, signal });

export async function getProgressSeries(asker: Asker) {
  const { weekly, runs, baseline } = await read('series', asker, {
    query: { limit: 180, runs_limit: 50, dedup: 1 },
    refusal: ({ status }) => `series HTTP ${status}`,
  });
  // Runs become photo runs here, while weekly rows are only narrowed to records. A baseline that
  // is no record gives undefined, not a row of unknowns.
  return {
    weekly: readRecords(weekly),
    runs: readRecords(runs).map(readPhotoRun),
    baseline: isRecord(baseline) ? readMeasurementRow(baseline) : undefined,
  };
}

export const getWeeklyDecision = async (asker: Asker) =>
  readWeeklyDecision(await read('weekly-decision', asker));

/** Without the plan's days the service takes its own. */
export async function getWeeklyHistory(
  asker: Asker,
  goal: string,
  { planStartYmd, serverTodayYmd }: Partial<ProgressPlanMeta>,
) {
  // An empty goal is asked for as `maintenance`, and a null day is turned into undefined.
  const { weeks, applied_weekly_dossiers: dossiers } = await read('weekly-history', asker, {
    query: {
      limit: WEEKS,
      goal: goal || 'maintenance',
      plan_start_ymd: planStartYmd ?? undefined,
      today_ymd: serverTodayYmd ?? undefined,
    },
  });
  return { weeklyHistory: readHistoryWeeks(weeks), weeklyDossiers: readDossiers(readRecord(dossiers).items) };
}
