/** What the coming family week needs to know of the tab. */
import {
  type FamilyDependencyFence,
  normalizeFamilyDependencyFence,
  readCounter,
} from '@/lib/family/familyDependencyFence';
import type { FamilyWeekPlan } from '@/lib/family/familyWeekClient';
import {
  activeNutritionFamilyMembersFromState,
  hasActiveNutritionFamilyFromState,
} from '@/lib/family/nutritionFamily';
import { exactYmd, lastDayOfWeek, memberIdList } from './store/futureWeekIdentity';
import type { LocalDay } from '@/lib/localDay';
import { firstYmd } from '@/lib/plan/planDay';
import { readList, readPath, readRecord, readText } from '@/lib/read';
import type { PlanTabState } from '../state/planTabState';

/** The family, and its current week as far as that can be trusted. */
export interface FamilyContext {
  /**
   * False blanks the display and stops the search for a handed-over week. True says nothing about
   * the current week, whose fields below may still be null.
   */
  enabled: boolean;
  viewerUserId: string;
  familyId: string;
  activeMemberUserIds: string[];
  /**
   * Without a value here, in the index or in the fence, no lookup for the next week is made.
   */
  sourceWeekStartYmd: LocalDay | null;
  sourceWeekIndex: number | null;
  minimumFence: FamilyDependencyFence | null;
}

/** What makes a week that is already held worth asking for again. */
export interface RefreshCauses {
  weeklyCheckinApplied: boolean;
  /** Changes whenever the next week's strategy does. */
  strategySignal: string;
  /** When the last pull to refresh on the week's last day began; 0 without one. */
  manualRefreshRequestedAt: number;
  /**
   * When it is missing, an adaptive week of whatever revision ends the wait after a check-in.
   */
  expectedViewerPlanRevisionId?: string;
}

export interface FutureFamilyWeekInputs extends FamilyContext, RefreshCauses {
  /** The service's today. */
  todayYmd: string;
  currentFamilyPlan: FamilyWeekPlan | null;
}

export function familyContextOf(
  state: Pick<PlanTabState, 'apiPlan' | 'familyState' | 'familyWeek' | 'isFamilyWeekCurrent'>,
): FamilyContext {
  const family = familyIdentityOf(state.familyState);
  const week = readRecord(state.familyWeek);
  // The plan and the week must both name this viewer, and the week this family too. Otherwise the
  // week is read as an empty record, so that its start, index and fence are lost together and
  // never mix with another family's.
  const isTrusted =
    family.enabled &&
    state.isFamilyWeekCurrent &&
    readText(state.apiPlan?.user_id) === family.viewerUserId &&
    readText(week.viewer_user_id) === family.viewerUserId &&
    readText(week.family_id) === family.familyId;
  const trusted = isTrusted ? week : {};
  return {
    ...family,
    sourceWeekStartYmd: exactYmd(firstYmd(trusted.week_start_ymd, trusted.week_key)),
    sourceWeekIndex: readCounter(trusted.week_index),
    minimumFence: normalizeFamilyDependencyFence(trusted.family_dependency_fence),
  };
}

function familyIdentityOf(familyState: unknown) {
  const textAt = (path: string) => readText(readPath(familyState, path));
  const members = activeNutritionFamilyMembersFromState(familyState);
  const activeMemberUserIds = memberIdList(members.map((member) => member.user_id));
  // Either place may name the viewer, and empty ids are left out. If both do, `enabled` requires
  // them to agree.
  const viewerIds = [textAt('viewer.user_id'), textAt('family.viewer.user_id')].filter(Boolean);
  const [viewerUserId = ''] = viewerIds;
  const familyId = textAt('family.group.id');
  // The length comparison switches the feature off when `memberIdList` returns a different number
  // of ids than there are members. Viewer and owner must both be among the active ids.
  const enabled =
    hasActiveNutritionFamilyFromState(familyState) &&
    familyId !== '' &&
    activeMemberUserIds.length === members.length &&
    viewerIds.every((id) => id === viewerUserId) &&
    [viewerUserId, textAt('family.group.owner_user_id')].every((id) => activeMemberUserIds.includes(id));
  return { enabled, viewerUserId, familyId, activeMemberUserIds };
}

/**
 * The days are compared as text, so `todayYmd` must be written the same way as the week's days. A
 * missing week start counts as "not the last day".
 */
export function isLastCurrentDay({ sourceWeekStartYmd }: FamilyContext, todayYmd: string): boolean {
  return sourceWeekStartYmd !== null && lastDayOfWeek(sourceWeekStartYmd) === todayYmd;
}

/**
 * The signal joins mode, check-in state and the last committed date, as in
 * `mode|applied|2024-01-07`. It becomes part of the key under which loads run, so a change in one
 * of the three stops the running load and starts another with fresh retries.
 */
export function strategyOfPlan(
  plan: unknown,
): Pick<RefreshCauses, 'weeklyCheckinApplied' | 'strategySignal'> {
  const transition = readRecord(readPath(plan, 'week_transition'));
  // Only a literal `true` counts; a missing or differently typed flag means that no check-in was
  // applied.
  const weeklyCheckinApplied = transition.has_current_weekly_unlock === true;
  const signal = [
    readPath(transition, 'next_week_plan.strategy_mode'),
    weeklyCheckinApplied ? 'applied' : 'not_applied',
    readList(transition.committed_weekly_dates).at(-1),
  ];
  return { weeklyCheckinApplied, strategySignal: signal.map(readText).join('|') };
}
