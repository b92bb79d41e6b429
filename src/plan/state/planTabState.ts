import type { FamilyState } from '@/lib/family/familyGroupClient';
import type { FamilyWeekPlan } from '@/lib/family/familyWeekClient';
import type { NutritionDayLog } from '@/lib/nutrition/dayLog';
import type { Macros } from '@/lib/nutrition/per100';
import type { NutritionTargets } from '@/lib/nutrition/targets';
import type { PlanOpenParams } from '@/lib/plan/planRouteParams';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import type { ProfileV2 } from '@/lib/profile/profileRecord';
import type { JsonRecord } from '@/lib/read';
import type { StrengthGoalQuickAction } from '@/lib/strength/strengthEntry';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';

/** A day of a plan as the service sent it, with its meals in the order of the day. */
export type DayRow = JsonRecord;

export type DayMode = 'food' | 'training';

export interface OpenDay {
  ymd: string;
  mode: DayMode;
  focusMealSlot: string | null;
  focusMealIndex: number | null;
}

/** What a link to the tab may ask for. Each is as untrusted as any other part of an address. */
export type PlanLink = Partial<Record<keyof PlanOpenParams, unknown>>;

/** The week after the current one, the member's own or the family's, as far as it is known. */
export interface ComingWeek {
  /** Read-only days, each marked `scheduled_next_week`. */
  rows: DayRow[];
  /** The week has begun, and these rows stand in for the family's current week until that confirms them. */
  isPromoted: boolean;
  currentWeekAcknowledged: boolean;
}

/** What belongs to one member, and goes when another takes the phone. */
interface MemberFacts {
  /** Whose plan is on screen. */
  activePlanUserId: string;
  profile: ProfileV2 | null;
  bodyFatPercent: number | null;
  strengthGoal: StrengthGoal | null;
  strengthGoalResolved: boolean;

  /** The personal plan, with the edits that wait in the outbox laid over it. */
  apiPlan: PlanPayload | null;
  /** In the member's words, as are the errors of the family below. */
  planError: string;
  /** That the plan on screen is the stored one, whose refresh failed. */
  refreshError: string;
  /** The first load has not ended yet. */
  isLoading: boolean;
  /** A plan request that the member is waiting for is under way. */
  isRequestingPlan: boolean;
  planStartYmd: string;
  isRefreshing: boolean;
  /** When the last pull to refresh began; set once it has ended, well or badly. */
  lastPullStartedAt: number;
  isStarting: boolean;
  isCompletingTraining: boolean;

  /** The day whose food log and targets are shown. */
  selectedYmd: string | null;
  /** Until the member or a link chooses a day, the tab follows the service's today. */
  isDayChosen: boolean;
  openDay: OpenDay | null;
  /** A new object each time an opened day is to be brought into view. */
  scrollRequest: { ymd: string; cause: 'cell' | 'mode' | 'link' } | null;
  /** The "plan_day" list of the day selected when it was asked for: read it through `dayLogOf`. */
  dayLog: { ymd: string; log: NutritionDayLog } | null;
  weekLogs: Readonly<Record<string, NutritionDayLog>>;

  /** The service's last answer, which a new check leaves standing. Null when there is none, and after a refusal. */
  familyState: FamilyState | null;
  /** The last check has ended, and `familyState` holds. */
  familyStateResolved: boolean;
  familyStateLoading: boolean;
  familyStateError: string;
  familyWeek: FamilyWeekPlan | null;
  familyWeekLoading: boolean;
  familyWeekError: string;
  rememberedFamilyRows: { key: string; rows: DayRow[] } | null;

  comingWeek: ComingWeek;
}

export interface PlanTabFacts extends MemberFacts {
  isFocused: boolean;
  focusCount: number;
  /** How many checks after midnight have found a new day on the service. */
  midnightCount: number;
  link: PlanLink;
}

/** Why a member who is, or may be, in a family sees no meals. */
export interface FamilyStatus {
  kind: 'family_check' | 'family_week_missing';
  title: string;
  /** Empty while there is still hope. */
  errorText: string;
  isBusy: boolean;
}

export interface MealStructure {
  mealsPerDay: number | null;
  windowHours: number | null;
  eatingWindowLabel: string;
}

/** Of the selected day, else of today. */
export interface DaySummary {
  target: Macros | null;
  /** Null while the day's log is unknown. */
  actual: Macros | null;
  perKg: Omit<Macros, 'kcal'> | null;
  confirmedMeals: number;
  totalMeals: number | null;
}

/** Each value keeps its identity until what it is made of changes. */
interface PlanTabDerived {
  view: 'loading' | 'prestart' | 'no_profile' | 'plan';
  /** The service's today; empty until a plan names it. The device's date counts only when the plan is of an earlier day. */
  confirmableYmd: string;
  activeUserIdForNutrition: string;
  /** The member is one of at least two active members of a family. */
  isFamilyView: boolean;
  /** Empty outside the family view. */
  familyWeekKey: string;
  /** `familyWeek` was loaded for this family and week, and covers today. */
  isFamilyWeekCurrent: boolean;
  /** It is current, or has confirmed the week that was shown early. */
  isFamilyWeekUsable: boolean;
  familyStatus: FamilyStatus | null;
  /** The member's days made from `familyWeek`, when that is usable. */
  familyRows: DayRow[] | null;
  weekRows: DayRow[];
  /** `weekRows` with the coming week behind them, or in their place. */
  shownRows: DayRow[];
  todayRow: DayRow | null;
  targets: NutritionTargets | null;
  mealStructure: MealStructure;
  daySummary: DaySummary;
  strengthAction: StrengthGoalQuickAction;
}

export type PlanTabState = Readonly<PlanTabFacts & PlanTabDerived>;

/** None of them fails: what goes wrong shows in the state. */
export interface PlanTabActions {
  refreshCurrentScreen: () => Promise<void>;
  startPlanWeek: () => Promise<void>;
  retryFamily: () => Promise<void>;
  /** The "✓" of a day. `ymd` is the cell's date. */
  completeDay: (row: DayRow, ymd: string) => Promise<void>;
  /** A tap on the cell of that date. */
  pressDay: (row: DayRow, ymd: string) => void;
  toggleExpandedDayMode: (ymd: string, mode: DayMode) => void;
}

export const NO_COMING_WEEK: ComingWeek = { rows: [], isPromoted: false, currentWeekAcknowledged: false };

export const NO_MEMBER: MemberFacts = {
  activePlanUserId: '',
  profile: null,
  bodyFatPercent: null,
  strengthGoal: null,
  strengthGoalResolved: false,
  apiPlan: null,
  planError: '',
  refreshError: '',
  isLoading: true,
  isRequestingPlan: false,
  planStartYmd: '',
  isRefreshing: false,
  lastPullStartedAt: 0,
  isStarting: false,
  isCompletingTraining: false,
  selectedYmd: null,
  isDayChosen: false,
  openDay: null,
  scrollRequest: null,
  dayLog: null,
  weekLogs: {},
  familyState: null,
  familyStateResolved: false,
  familyStateLoading: false,
  familyStateError: '',
  familyWeek: null,
  familyWeekLoading: false,
  familyWeekError: '',
  rememberedFamilyRows: null,
  comingWeek: NO_COMING_WEEK,
};
