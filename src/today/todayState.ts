import type { Checkin } from '@/lib/progress/checkins';
import { clock } from '@/lib/clock';
import { createStore } from '@/lib/createStore';
import { type LocalDay, localToday } from '@/lib/localDay';
import type { NutritionDayLog } from '@/lib/nutrition/dayLog';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import type { ProfileV2 } from '@/lib/profile/profileRecord';
import type { StrengthAssessment } from '@/lib/strength/strengthAssessment';
import type { DayReviewState } from './dayReviewClient';

export interface TodayState {
  /** There is no plan yet, and one may still come. */
  loading: boolean;
  refreshing: boolean;
  /** Why the last load failed, for the member. It stays until the next one has ended. */
  loadError: string;
  /** The phone's date and hour when the member last came to the screen. */
  localToday: LocalDay;
  localHour: number;

  userId: string;
  /** Personal with the queued edits in it, a `FamilyEffectivePlan` or a `FamilyPendingPlan`. */
  plan: PlanPayload | null;
  profile: ProfileV2 | null;
  log: NutritionDayLog | null;
  /** Newest first. */
  checkins: Checkin[];
  dayReview: DayReviewState | null;
  strengthAssessment: StrengthAssessment | null;
  waterMl: number;
  waterSaving: boolean;
}

type Changes = Partial<TodayState>;

const NOBODYS_DAY = {
  refreshing: false,
  userId: '',
  plan: null,
  profile: null,
  log: null,
  checkins: [],
  dayReview: null,
  strengthAssessment: null,
  waterMl: 0,
  waterSaving: false,
} satisfies Changes;

export const readLocalTime = () => ({
  localToday: localToday(),
  localHour: new Date(clock.now()).getHours(),
});

const shown = createStore<TodayState>({ ...NOBODYS_DAY, ...readLocalTime(), loading: true, loadError: '' });
/** Changes that the screen is to get together, so that it never draws half of them. */
let gathered: Changes | null = null;

export const { get: getTodayState, subscribe: subscribeTodayState } = shown;

/** With the changes that the screen has not been given yet. */
export const comingTodayState = (): TodayState => ({ ...shown.get(), ...gathered });

export function changeTodayState(changes: Changes) {
  if (gathered) Object.assign(gathered, changes);
  else changeTodayStateAtOnce(changes);
}

/** For the answer to a touch, which cannot wait for a refresh. */
export function changeTodayStateAtOnce(changes: Changes) {
  const before: Record<string, unknown> = { ...shown.get() };
  if (Object.entries(changes).some(([field, value]) => before[field] !== value))
    shown.set({ ...shown.get(), ...changes });
}

export function gatherTodayChanges() {
  gathered ??= {};
}

export function showGatheredChanges() {
  const changes = gathered;
  gathered = null;
  if (changes) changeTodayStateAtOnce(changes);
}

export function resetTodayState(changes: Changes) {
  gathered = null;
  changeTodayStateAtOnce({ ...NOBODYS_DAY, ...readLocalTime(), ...changes });
}
