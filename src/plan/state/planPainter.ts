import { startPlanPainter, type PaintedPlan } from '@/lib/plan/planPainter';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { getPlanStoreState } from '@/lib/planStore/planStore';
import { personalPlanMutationStoreQuery } from '@/lib/planStore/planStoreQuery';
import { isRecord, readText } from '@/lib/read';
import type { PlanTabFacts } from './planTabState';
import type { PlanTabStore } from './planTabStore';
import { personalPlanStoreProjectionSignature } from './projectionSignature';
import { planStorePayloadForDisplay } from './storedPlan';

/** Shows the plan with the queued edits over it. Resolves when it, or a newer one, is on screen; never fails. */
export type ApplyPlan = (plan: unknown) => Promise<void>;

/**
 * Gives `applyInstantPlanToScreen`. Between its calls the screen follows the plan store and the outbox by itself,
 * and is drawn anew only when something visible has changed.
 */
export function paintPlans(tab: PlanTabStore): ApplyPlan {
  let painter: ReturnType<typeof startPlanPainter> | undefined;
  let shownSignature = '';
  tab.onClear(() => (shownSignature = ''));

  function show(userId: string, { plan, base, operations }: PaintedPlan) {
    const stored = getPlanStoreState(personalPlanMutationStoreQuery(userId));
    const signature = personalPlanStoreProjectionSignature(stored, base, operations);
    if (signature === shownSignature) return;
    shownSignature = signature;
    const planStartYmd = readText(plan.plan_start_ymd).slice(0, 10);
    tab.set({ apiPlan: plan, planError: '', isLoading: false, planStartYmd, ...selectionFor(plan) });
  }

  /** Today, unless the member has chosen another day; none while the plan is not running. */
  function selectionFor(plan: PlanPayload): Partial<PlanTabFacts> {
    if (plan.plan_phase !== 'active') return { selectedYmd: null, isDayChosen: false };
    const today = readText(plan.server_today_ymd);
    return today && !tab.get().isDayChosen ? { selectedYmd: today } : {};
  }

  tab.watch(
    (state) => [state.activePlanUserId],
    ({ activePlanUserId: userId }) => {
      painter = userId
        ? startPlanPainter({
            userId,
            show: (painted) => show(userId, painted),
            fromStore: planStorePayloadForDisplay,
          })
        : undefined;
      return painter?.stop;
    },
  );

  return async function applyInstantPlanToScreen(plan) {
    if (!isRecord(plan)) return;
    // The signature leaves out much that a plan handed in may bring: offers, the next week, finished training.
    shownSignature = '';
    await painter?.paint(plan);
  };
}
