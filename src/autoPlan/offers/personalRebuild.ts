/*
 * Carries out the offer to rebuild a lone member's meals from what has been bought. When a base
 * revision can be had, the whole set goes to the outbox as one batch and is shown at once;
 * otherwise the meals are sent in turn and each is shown after its own answer. A failure on either
 * road ends in one handler, which decides by the kind of failure and by whether a meal has already
 * been applied. The `inventoryApplying` flag stays set for the whole run and keeps a second tap
 * out.
 */
import { errorFields, log } from '@/lib/log';
import { applyInventoryTodayRebuildToPlan } from '@/lib/planMeals/patchApplyClient';
import { enqueueInventoryTodayRebuildToPlanMutationBatch } from '@/lib/planMeals/personalPatchMutations';
import { noteConfirmedChange } from '@/lib/planStore/confirmedChanges';
import { grantedBaseRevision } from '@/lib/planStore/grantedBaseRevision';
import { type JsonRecord, readRecord } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { carryOn } from '../state/carryOn';
import type { EditorCore } from '../state/editorCore';
import { type InventoryOffer, inventoryOfferOf } from './inventoryOffer';
import type { Overlays } from './overlays';
import { offeredMeals } from './patchedMeals';
import {
  fallbackBaseRevision,
  personalBody,
  type PersonalPlanPatchApplyRequest,
  rebuildReference,
  weekOf,
} from './patchRequests';
import { actingMember, sendAtOnce, showQueued } from './personalRoad';
import { reloadLogAndPlan, reloadPlan } from './quietReloads';
import {
  appliedPatchOf,
  rebuildFailureOf,
  type RebuildRun,
  tellStopped,
  tellUnsafe,
  withdrawOffer,
} from './rebuildRun';
import { distrustStoredOffers } from './storeQueries';

const REBUILT = 'Приёмы пересобраны';

/** Rebuilds a member's own meals: all as one queued change when a revision is known, else one request a meal. */
export async function rebuildAlone(editor: EditorCore, overlays: Overlays, { contracts }: InventoryOffer) {
  // Read once, before the wait, so that the member, the week and the request bodies rest on the
  // same context even if the editor is given another meanwhile.
  const context = readRecord(editor.get().applyContext);
  const member = await actingMember(editor, context, 'Пересборка из купленного');
  // Asked after the wait, which is long enough for a second tap.
  if (!member || editor.get().inventoryApplying || !inventoryOfferOf(editor.get()).isReady) return;

  // One week serves all the payloads; of the contracts only the first is asked for it.
  const week = weekOf(contracts[0], context);
  const buildPersonalInventoryPayload = (contract: JsonRecord) =>
    personalBody(rebuildReference(contract, week), member, context);
  // Made outside the `try`, so that the failure handler can see how far the loop got.
  const run: RebuildRun = { applied: [], underWay: null };
  // Nothing is awaited between the check above and this line. A wait in between would let two taps
  // pass the check.
  editor.set({ inventoryApplying: true });
  try {
    const base_revision =
      (await grantedBaseRevision(member.userId, week.planner)) ?? fallbackBaseRevision(context);
    // Compared with null and not by truth, so that a revision of 0 would still count as known.
    if (base_revision === null) {
      await sendEach(editor, run, contracts, buildPersonalInventoryPayload);
    } else {
      // Mapped from the contracts, so payload and contract of one meal share an index in the
      // batch.
      const payloads = contracts.map(buildPersonalInventoryPayload);
      const operation = await enqueueInventoryTodayRebuildToPlanMutationBatch({
        payloads,
        contracts,
        base_revision,
      });
      showQueued(editor, overlays, operation, contracts);
      alerts.show(REBUILT, 'Изменения показаны сразу. Сохранение подтверждается в фоне.');
    }
  } catch (error) {
    // On the batch road `run.applied` is still empty, so a change that could not be queued is
    // treated like a failed first request.
    await handleFailure(editor, run, member.userId, error);
  } finally {
    editor.set({ inventoryApplying: false });
  }
}

/**
 * One request at a time, because each meal is stored on top of the one before. The first failure
 * leaves the loop and the rest stay unsent: if the second of three fails, `applied` holds one
 * patch and `underWay` the second contract.
 */
async function sendEach(
  editor: EditorCore,
  run: RebuildRun,
  contracts: readonly JsonRecord[],
  bodyOf: (contract: JsonRecord) => PersonalPlanPatchApplyRequest,
) {
  for (const contract of contracts) {
    run.underWay = contract;
    const patch = appliedPatchOf(
      await sendAtOnce(applyInventoryTodayRebuildToPlan, bodyOf(contract)),
      contract,
    );
    // Recorded before it is shown, since the service has taken the meal by now. The length after
    // the push also marks the first meal: it is 1 just once.
    run.applied.push(patch);
    await reflectAppliedPatch(editor, patch, run.applied.length === 1);
  }
  editor.set({ inventoryApplied: true });
  await reloadLogAndPlan(editor);
  alerts.show(
    REBUILT,
    'Безопасные несъеденные приёмы пересобраны из купленных продуктов. Закупку и будущие дни я не менял.',
  );
}

/**
 * A single patch goes in, so the loop runs once, or not at all when the patch has no items. A
 * patch that names no meal counts for the one in view.
 */
async function reflectAppliedPatch(editor: EditorCore, patch: JsonRecord, isFirst: boolean) {
  for (const [slot, items] of offeredMeals(editor, [patch])) {
    editor.dropDraft(slot);
    editor.showSlotDrafts([[slot, items]]);
    // Turned only after the new items are in place, so that the meal does not come into view with
    // its old ones.
    if (isFirst) editor.set({ selectedSlot: slot });
    // The service already has the meal, so a failed write of the snapshot must not stop the meals
    // still to be sent.
    await editor.projectSlotIntoSnapshot(slot, items).catch(carryOn);
  }
}

async function handleFailure(editor: EditorCore, run: RebuildRun, userId: string, error: unknown) {
  log.warn('A rebuild from stock stopped', { applied: run.applied.length, ...errorFields(error) });
  const failure = rebuildFailureOf(error);
  // Withdrawing an offer sets off a load, and a remembered plan would bring the offer straight back.
  if (failure !== 'other') noteConfirmedChange();
  // Asked before the kind of failure: once a meal has been applied the plan has changed, so the
  // offer is withdrawn and the plan reloaded even after a failure of kind "other".
  if (run.applied.length > 0) {
    await withdrawOffer(editor, failure);
    editor.set({ inventoryApplied: true });
    await reloadPlan(editor);
    tellStopped(run);
  } else if (failure === 'unsafe') {
    await editor.markInventoryOfferUnsafe();
    tellUnsafe();
  } else if (failure === 'stale') {
    distrustStoredOffers(userId, editor.get(), 'stale_inventory_rebuild_contract');
    await editor.markInventoryOfferStale();
    alerts.show(
      'План уже изменился',
      'Я убрал старое предложение пересборки. Обнови экран, чтобы получить свежий безопасный вариант.',
    );
  } else {
    // Nothing is marked or hidden here, so the card keeps its button for another try.
    alerts.show('Не удалось пересобрать приём', 'Обнови План и попробуй ещё раз.');
  }
}
