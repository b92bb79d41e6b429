/** What the tab does when a queued edit of the personal plan has been taken, or has not. */
import { errorFields, log } from '@/lib/log';
import type { MutationOutboxEvent } from '@/lib/mutationOutbox/events';
import { hasEnded } from '@/lib/mutationOutbox/operation';
import { isMineToTell } from '@/lib/mutationOutbox/refusalTeller';
import {
  cancelMutationOperation,
  getMutationOutboxOperations,
  subscribeMutationOutbox,
} from '@/lib/mutationOutbox/runtime';
import { publishPlanStoreSnapshot } from '@/lib/planStore/planStore';
import { personalPlanMutationStoreQuery } from '@/lib/planStore/planStoreQuery';
import { alerts } from '@/platform/alerts';
import type { RefreshPlan } from './planLoader';
import type { PlanTabStore } from './planTabStore';
import { isPersonalPlanOutboxOperation } from './projectionSignature';

const LOST_EDIT_ALERTS = {
  conflict: ['План уже изменился', 'Изменение отменено. Обновляю актуальный рацион в фоне.'],
  failed: ['Изменение не сохранено', 'Возвращаю актуальную версию плана.'],
} as const;

const survive = (error: unknown) => log.debug('plan left as it was', errorFields(error));

export function followEditOutcomes(tab: PlanTabStore, refreshPlan: RefreshPlan) {
  // A rebuild repaints the plan, and every repaint looks for ended edits: without these it would start itself again.
  const beingCleared = new Set<string>();
  const rebuiltFor = new Set<string>();

  /** Whether the service's plan is now in the store. */
  async function rebuildCanonicalPlan(userId: string): Promise<boolean> {
    const isSameAccount = tab.holdAccount();
    const plan = await refreshPlan({ background: true, afterWrite: true });
    if (!plan || !isSameAccount()) return false;
    publishPlanStoreSnapshot({ query: personalPlanMutationStoreQuery(userId), plan, source: 'legacy_plan' });
    return true;
  }

  /** The edit leaves the outbox only once the service's plan is here; until then it is the reminder to ask for it. */
  async function clearUp(userId: string, opId: string) {
    if (beingCleared.has(opId)) return;
    beingCleared.add(opId);
    try {
      if (!rebuiltFor.has(opId) && !(await rebuildCanonicalPlan(userId))) return;
      rebuiltFor.add(opId);
      if (await cancelMutationOperation(opId)) await clearUpFirstEnded(userId);
    } finally {
      beingCleared.delete(opId);
    }
  }

  async function clearUpFirstEnded(userId: string) {
    const operations = await getMutationOutboxOperations(userId);
    const ended = operations.filter(isPersonalPlanOutboxOperation).find(hasEnded);
    if (ended && tab.get().activePlanUserId === userId) await clearUp(userId, ended.op_id);
  }

  function onOutboxEvent(event: MutationOutboxEvent) {
    const { type, user_id: userId, operation } = event;
    if (userId !== tab.get().activePlanUserId || !operation || !isPersonalPlanOutboxOperation(operation))
      return;
    if (type === 'ack') rebuildCanonicalPlan(userId).catch(survive);
    if (type === 'conflict' || type === 'failed') {
      const [title, message] = LOST_EDIT_ALERTS[type];
      void isMineToTell(event, tab.get().isFocused).then((isMine) => isMine && alerts.show(title, message));
      clearUp(userId, operation.op_id).catch(survive);
    }
  }

  tab.watch(
    () => [],
    () => subscribeMutationOutbox(onOutboxEvent),
  );

  // Finds what an earlier run has left, and tries a failed rebuild again.
  tab.watch(
    (state) => [state.profile, state.apiPlan, state.familyState],
    ({ profile, activePlanUserId }) => {
      if (profile) clearUpFirstEnded(activePlanUserId).catch(survive);
    },
  );
}
