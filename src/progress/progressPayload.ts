import { readRecord, readRecords, readText } from '@/lib/read';
import { normalizeStrengthGoal, type StrengthGoal } from '@/lib/strength/strengthGoal';
import { type MeasurementDraft, measurementDraftOf } from './measurementDraft';
import {
  type LatestMeasurement,
  type ProgressSeries,
  readLatestMeasurement,
  readProgressSeries,
} from './records/bodySeries';
import { type ProgressPlanMeta, readPlanMeta } from './records/planMeta';
import { type ProgressCheckin, readProgressCheckin } from './records/progressCheckin';
import { readStrengthProgress, type StrengthProgress } from './records/strengthProgress';
import { readWeeklyDecision, type WeeklyDecision } from './records/weeklyDecision';
import {
  type AppliedWeeklyDossier,
  readDossiers,
  readHistoryWeeks,
  type WeeklyHistoryWeek,
} from './records/weeklyHistory';

/** What loads bring. It is kept on the phone, so that the next visit draws at once. */
export interface ProgressScreenPayload {
  /** Whose progress it is; empty until there are figures to show. */
  userId: string;
  /** In the profile's words, or empty. */
  goal: string;
  latest: LatestMeasurement | null;
  series: ProgressSeries;
  weeklyDecision: WeeklyDecision;
  /** The newest week first. */
  weeklyHistory: WeeklyHistoryWeek[];
  weeklyDossiers: AppliedWeeklyDossier[];
  /** The newest first. */
  checkins: ProgressCheckin[];
  strengthProgress: StrengthProgress | null;
  strengthGoal: StrengthGoal | null;
  planMeta: ProgressPlanMeta;
  measurementDraft: MeasurementDraft;
}

/** Any value will do; nothing at all gives an empty payload. */
export function readProgressPayload(value: unknown): ProgressScreenPayload {
  const payload = readRecord(value);
  return {
    userId: readText(payload.userId),
    goal: readText(payload.goal),
    latest: readLatestMeasurement(payload.latest),
    series: readProgressSeries(payload.series),
    weeklyDecision: readWeeklyDecision(payload.weeklyDecision),
    weeklyHistory: readHistoryWeeks(payload.weeklyHistory),
    weeklyDossiers: readDossiers(payload.weeklyDossiers),
    checkins: readRecords(payload.checkins).map(readProgressCheckin),
    strengthProgress: readStrengthProgress(payload.strengthProgress),
    strengthGoal: payload.strengthGoal ? normalizeStrengthGoal(payload.strengthGoal) : null,
    planMeta: readPlanMeta(payload.planMeta),
    measurementDraft: measurementDraftOf(payload.measurementDraft),
  };
}
