/*
 * Settles queued shopping changes against a list that came from the service. One part listens to
 * the core and ends accepted changes once a stored list contains them; the other serves the retry
 * and cancel buttons. Both go through reconcileAll, which turns the list into a revision for each
 * operation before it ends any of them.
 */
import { errorFields, log } from '@/lib/log';
import { familyMutationRevisionKind } from '@/lib/mutationOutbox/familyStreams';
import { hasEnded, type MutationOperation } from '@/lib/mutationOutbox/operation';
import { familyReceiptOperationsReadyForCanonicalReconciliation } from '@/lib/mutationOutbox/projection/familyList';
import {
  cancelMutationOperation,
  reconcileFamilyMutationOperation,
  retryMutationOperation,
} from '@/lib/mutationOutbox/runtime';
import type { FamilyShoppingWeek } from '@/lib/shopping/shoppingWeek';
import { familyMutationCanonicalRevision, persistedFamilyCanonicalSnapshotKey } from './canonicalList';
import type { ListCore } from './listCore';
import type { ListLoader } from './listLoader';
import { needsCanonicalList } from './listOperations';

/**
 * Used as a rejection handler: the false it gives becomes the result of the promise, so callers
 * test a boolean and need no catch.
 */
function reportFailure(error: unknown): false {
  log.warn('A queued shopping change stays as it was', errorFields(error));
  return false;
}

/** Ends the family changes against the list: all of them, or none when it can't speak for one. Never fails. */
export async function reconcileAll(operations: MutationOperation[], list: FamilyShoppingWeek | null) {
  const revisions = operations.map((operation) => familyMutationCanonicalRevision(list, operation));
  // Checked before the first call, so one unknown revision leaves the whole batch queued. An empty
  // batch passes and gives true, even with a null list.
  if (revisions.includes(null)) return false;
  return Promise.all(
    operations.map(({ op_id }, at) => reconcileFamilyMutationOperation(op_id, revisions[at] ?? -1)),
  ).then(() => true, reportFailure);
}

/** Lets an accepted change leave the outbox as soon as a stored list contains it. Gives the way to stop. */
export function reconcileAcceptedChanges(core: ListCore) {
  // Ids whose reconciliation is still running. The core may notify again meanwhile, and the same
  // operation must not be sent twice.
  const reconciling = new Set<string>();
  return core.subscribe(() => {
    const { served, persistedKey } = core.facts();
    // Until a list has been served and a key of a stored one is known, nothing can be shown to
    // contain a change.
    if (!served || !persistedKey) return;
    const { familyId, weekKey, isFamilyList } = core.get().context;
    const contained = familyReceiptOperationsReadyForCanonicalReconciliation(core.listOperations(), {
      ...served,
      family_id: familyId,
      week_key: weekKey,
      week_index: served.week_index,
      persisted: persistedFamilyCanonicalSnapshotKey(served) === persistedKey,
    });
    for (const operation of contained) {
      // A personal list leaves operations of the family_plan kind alone; a family list takes them
      // all.
      const isShownStream = isFamilyList || familyMutationRevisionKind(operation) !== 'family_plan';
      if (!isShownStream || reconciling.has(operation.op_id)) continue;
      reconciling.add(operation.op_id);
      // A failed call gives false rather than rejecting, so its id is freed too and a later
      // notification can try again.
      void reconcileAll([operation], served).then(() => reconciling.delete(operation.op_id));
    }
  });
}

/** The two buttons of the notice about unsaved changes. */
export function createProblemActions(core: ListCore, loader: ListLoader) {
  /** Acts on the problems that need no list, and gives the others. */
  async function actOnProblems(act: (opId: string) => Promise<boolean>) {
    const problems = core.listOperations().filter(hasEnded);
    const plain = problems.filter((operation) => !needsCanonicalList(operation));
    // Each failure is caught on its own, so one operation that can't be acted on doesn't hold back
    // the rest.
    await Promise.all(plain.map(({ op_id }) => act(op_id).catch(reportFailure)));
    return problems.filter(needsCanonicalList);
  }

  return {
    async retryProblems() {
      const refused = await actOnProblems(retryMutationOperation);
      if (refused.length === 0) return core.set({ loadError: '' });
      // Changes that need the list are not sent again: a fresh list is loaded and they are ended
      // against it.
      if (await reconcileAll(refused, await loader.reload({ refreshing: true }))) return;
      core.set({
        loadError:
          'Не удалось получить контрольный семейный список. Замена не переотправлена и сохранена безопасно.',
      });
    },

    async cancelProblems() {
      const refused = await actOnProblems(cancelMutationOperation);
      if (await reconcileAll(refused, await loader.reload())) return;
      core.set({ loadError: 'Не удалось получить контрольный семейный список. Операция пока не удалена.' });
    },
  };
}
