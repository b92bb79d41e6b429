import type { LocalDay } from '@/lib/localDay';
import type { ProfileV2 } from '@/lib/profile/profileRecord';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import type { LatestMeasurement, ProgressSeries } from './records/bodySeries';
import type { ProgressPlanMeta } from './records/planMeta';
import type { CheckinTrends, ProgressCheckin } from './records/progressCheckin';
import type { StrengthProgress } from './records/strengthProgress';
import type { WeeklyDecision } from './records/weeklyDecision';
import type { AppliedWeeklyDossier, WeeklyHistoryWeek } from './records/weeklyHistory';

/** What the plan is for, read from the member's goal. */
export type ProgressMode = 'cut' | 'gain' | 'recomp' | 'maintain';

/** Which of the decision's two sides is open in detail. */
export type DetailMode = 'nutrition' | 'training';

/** Whatever is held stays on the screen in every phase but `signed_out`. */
export type ProgressPhase =
  | { kind: 'idle' }
  | { kind: 'loading' }
  /** There is nobody whose progress could be shown. */
  | { kind: 'signed_out' }
  | { kind: 'failed'; text: string };

export const MEASUREMENT_NAMES = ['weight', 'chest', 'waist', 'neck', 'hip', 'biceps'] as const;

/** The report's six fields as texts, for typing. */
export type MeasurementDraft = Record<(typeof MEASUREMENT_NAMES)[number], string>;

/** What a load brings; kept on the phone for the next visit. */
export interface ProgressScreenPayload {
  userId: string;
  profileForPlan: ProfileV2 | null;
  latest: LatestMeasurement | null;
  series: ProgressSeries;
  weeklyDecision: WeeklyDecision | null;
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

/** What the progress tab holds. */
export interface ProgressFacts
  extends Omit<ProgressScreenPayload, 'planMeta'>, Omit<ProgressPlanMeta, 'nextTrainingDaysPref'> {
  phase: ProgressPhase;
  refreshing: boolean;
  /** The phone's own day. */
  todayYmd: LocalDay;
  /** Next week's training days, 0 to 6, as the report will send them. */
  nextTrainingDaysPref: number[];
  /** The member has chosen the days, so the plan no longer overwrites them. */
  trainingDaysTouched: boolean;
  /** The member has typed, so loads no longer overwrite the draft. */
  measurementDraftTouched: boolean;
  selectedWeekKey: string;
  detailMode: DetailMode | null;
}

/** The facts and what follows from them: all that the screen and its panels draw. */
export interface ProgressState extends ProgressFacts {
  /** The member's goal in the profile's words, or empty. */
  goal: string;
  mode: ProgressMode;
  trends: CheckinTrends;
  selectedWeek: WeeklyHistoryWeek | null;
  /** The applied decision that judges the selected week. */
  appliedDossier: AppliedWeeklyDossier | null;
}
