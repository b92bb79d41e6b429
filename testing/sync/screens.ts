import type { MutationOutboxEvent } from '@/lib/mutationOutbox/events';
import { familyMutationRevisionKind } from '@/lib/mutationOutbox/familyStreams';
import { isFamilyPlanMutationKind, isPersonalPlanMutationKind } from '@/lib/mutationOutbox/mutationKinds';
import { hasEnded, type MutationOperation } from '@/lib/mutationOutbox/operation';
import { projectPersonalPlanWithOutbox } from '@/lib/mutationOutbox/projection/personalPlan';
import type { App } from './app';
import { createListScreen, type Viewer } from './listScreen';

export type Who = 'solo' | 'family';
export type Screens = ReturnType<typeof openScreens>;

const viewerOf = (who: Who): Viewer => ({
  userId: `usr_${who}`,
  accountId: `acc_${who}`,
  familyId: who === 'family' ? 'fam_1' : undefined,
});

/**
 * Stands in for a member's shopping lists and plan, all open at once. Like the real ones they look into the
 * outbox only when it tells them to. `onShown` gets every list of operations that they draw.
 */
export function openScreens(
  app: App,
  who: Who,
  onShown: (operations: MutationOperation[]) => void = () => {},
) {
  const viewer = viewerOf(who);
  const { userId } = viewer;
  const events: MutationOutboxEvent[] = [];
  let operations: MutationOperation[] = [];
  let readings = 0;

  const mine = createListScreen(app, viewer, 'mine', () => operations);
  const family = createListScreen(app, viewer, 'family', () => operations);
  const lists = viewer.familyId ? [mine, family] : [mine];
  const planState = () => app.getPlanStoreState({ userId });
  const loadPlan = () => app.refreshPlanSnapshot({ userId }, { force: true });
  const load = () => Promise.all([readOperations(), loadPlan(), ...lists.map((list) => list.load())]);

  async function readOperations() {
    const reading = ++readings;
    const read = await app.getMutationOutboxOperations(userId);
    if (reading === readings) onShown((operations = read));
  }

  /** What "Отменить" does. A refused family change leaves only once the family's own list is back. */
  async function cancel(operation: MutationOperation): Promise<boolean> {
    const isFamilyRefusal = hasEnded(operation) && isFamilyPlanMutationKind(operation.kind);
    const isGone = await (isFamilyRefusal
      ? reconcile(operation)
      : app.cancelMutationOperation(operation.op_id));
    await load();
    return isGone;
  }

  async function reconcile(operation: MutationOperation): Promise<boolean> {
    await family.load();
    const { family_plan_revision: shared, member_projection_revision: own } = family.shown();
    const revision = familyMutationRevisionKind(operation) === 'family_plan' ? shared : own;
    return !family.isStale() && app.reconcileFamilyMutationOperation(operation.op_id, Number(revision));
  }

  async function rebuildPlanWithout({ op_id }: MutationOperation) {
    const { outcome } = await loadPlan();
    if (outcome === 'fresh' || outcome === 'not_modified') await app.cancelMutationOperation(op_id);
  }

  const close = app.subscribeMutationOutbox((event) => {
    if (event.user_id !== userId) return;
    events.push(event);
    void readOperations();
    for (const list of lists) list.hear(event);
    const isRefusal = event.type === 'conflict' || event.type === 'failed';
    if (isRefusal && isPersonalPlanMutationKind(event.operation.kind)) {
      rebuildPlanWithout(event.operation).catch(() => {});
    }
  });

  return {
    who,
    userId,
    mine,
    family,
    lists,
    events,
    operations: () => operations,
    planState,
    plan: () => projectPersonalPlanWithOutbox(planState().plan, operations),
    loadPlan,
    load,
    cancel,
    close,
  };
}
