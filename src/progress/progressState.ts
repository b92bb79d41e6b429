import type { LocalDay } from '@/lib/localDay';
import { buildProgressTrendsFromCheckins } from './checkinTrends';
import type { MeasurementDraft } from './measurementDraft';
import { inferMode } from './planGoal';
import type { ProgressScreenPayload } from './progressPayload';
import type { AppliedWeeklyDossier, WeeklyHistoryWeek } from './records/weeklyHistory';

export type { ProgressMode } from './planGoal';

/** Which of the decision's two sides is open in detail. */
export type DetailMode = 'nutrition' | 'training';

/** Whatever is held stays on the screen in every phase. It begins as `loading`, with nothing held. */
export type ProgressPhase =
  { kind: 'idle' } | { kind: 'loading' } | { kind: 'signed_out' } | { kind: 'failed'; text: string };

/** What the member does on the tab. Loads leave it alone, and it goes when the member does. */
export interface ProgressEdits {
  /** Null until the member types; from then on the report's fields no longer follow the loads. */
  typedMeasurements: MeasurementDraft | null;
  /** Days of the next week, 0 to 6. Null until the member chooses; from then on they no longer follow the plan. */
  chosenTrainingDays: number[] | null;
  /** Empty until the member picks a week. */
  selectedWeekKey: string;
  detailMode: DetailMode | null;
}

export interface ProgressFacts extends ProgressEdits {
  phase: ProgressPhase;
  refreshing: boolean;
  /** The phone's own day, taken anew whenever the tab or the app comes into view. */
  todayYmd: LocalDay;
  loaded: ProgressScreenPayload;
}

/** The facts and what follows from them: all that the screen and its panels draw. */
export type ProgressState = ReturnType<typeof deriveProgress>;

export function deriveProgress(facts: ProgressFacts) {
  const { loaded, typedMeasurements, chosenTrainingDays, selectedWeekKey } = facts;
  const { weeklyHistory, planMeta } = loaded;
  const selectedWeek =
    weeklyHistory.find(({ week_key }) => week_key === selectedWeekKey) ??
    weeklyHistory.find(weeklyHistoryHasFacts) ??
    weeklyHistory[0] ??
    null;
  return {
    ...facts,
    ...loaded,
    ...planMeta,
    mode: inferMode(loaded.goal),
    trends: buildProgressTrendsFromCheckins(loaded.checkins),
    selectedWeek,
    appliedDossier: loaded.weeklyDossiers.find((dossier) => judges(dossier, selectedWeek)) ?? null,
    measurementDraft: typedMeasurements ?? loaded.measurementDraft,
    nextTrainingDaysPref: chosenTrainingDays ?? planMeta.nextTrainingDaysPref ?? [],
  };
}

function weeklyHistoryHasFacts({ macros, steps, data_quality }: WeeklyHistoryWeek): boolean {
  return macros.confirmed_days > 0 || steps.days_with_steps > 0 || data_quality.weekly_measurement_available;
}

function judges({ source_week_key }: AppliedWeeklyDossier, week: WeeklyHistoryWeek | null): boolean {
  const source = source_week_key.slice(0, 10);
  return source !== '' && [week?.week_key.slice(0, 10), week?.start_ymd].includes(source);
}
