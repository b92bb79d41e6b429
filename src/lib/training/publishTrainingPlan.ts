import type { PlanPayload } from '../planStore/planPayload';
import { refreshPlanSnapshotAnew } from '../planStore/planRefresh';
import { publishPlanStoreSnapshot } from '../planStore/planStore';

/**
 * Makes a plan with changed training the member's current week, for every screen. Such a plan names no revision,
 * and meals can't be edited without one, so the snapshot is fetched right after. Null when the store refuses it.
 * The caller has checked, after its last wait, that the member is still signed in.
 */
export function publishTrainingPlan(userId: string, plan: unknown): PlanPayload | null {
  const state = publishPlanStoreSnapshot({
    query: { userId },
    plan,
    source: 'legacy_plan',
    needsRevalidation: true,
  });
  if (state) void refreshPlanSnapshotAnew({ userId });
  return state?.plan ?? null;
}
