import { readText } from '../read';

/** Which plan is meant, with nothing left open. */
export interface PlanScope {
  /** The viewing member, also for a family's plan; empty when there is none. */
  userId: string;
  scope: 'personal' | 'family';
  familyId: string;
  requestedWeekIndex: number;
  /** The week that holds today. Week 0 with `autoWeek` is the current week, not the first. */
  autoWeek: boolean;
  planner: string;
  view: string;
}

/** What callers pass; `{ userId }` alone means the member's own plan of the current week. */
export type PlanStoreQuery = { [Field in keyof PlanScope]?: PlanScope[Field] | null };

export const DEFAULT_PLAN_VIEW = 'mobile_plan';
const DEFAULT_PLANNER = 'v2';

export function personalPlanMutationStoreQuery(userId: string): PlanStoreQuery {
  return {
    userId: readText(userId),
    scope: 'personal',
    requestedWeekIndex: 0,
    autoWeek: true,
    planner: 'v2',
    view: 'mobile_plan',
  };
}

export function normalizeWeekIndex(value: unknown): number {
  const index = Number(value);
  return Number.isFinite(index) && index >= 0 ? Math.floor(index) : 0;
}

export function normalizeQuery(query: PlanStoreQuery): PlanScope {
  const isFamily = query.scope === 'family';
  const autoWeek = query.autoWeek !== false;
  return {
    userId: readText(query.userId),
    scope: isFamily ? 'family' : 'personal',
    familyId: isFamily ? readText(query.familyId) : '',
    requestedWeekIndex: isFamily && autoWeek ? 0 : normalizeWeekIndex(query.requestedWeekIndex),
    autoWeek,
    planner: readText(query.planner) || DEFAULT_PLANNER,
    view: readText(query.view) || DEFAULT_PLAN_VIEW,
  };
}

export function scopeKey({
  userId,
  scope,
  familyId,
  requestedWeekIndex,
  autoWeek,
  planner,
  view,
}: PlanScope) {
  return [userId, scope, familyId, requestedWeekIndex, autoWeek ? 1 : 0, planner, view].join('|');
}
