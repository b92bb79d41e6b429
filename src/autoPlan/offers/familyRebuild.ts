/*
 * Asks whether a family's meals may be rebuilt and, once confirmed, carries the rebuild out in one
 * of two ways. If a batch can be formed, the meals are shown at once and the batch is handed to
 * the outbox, whose later answer is dealt with elsewhere through the overlay. Otherwise patches
 * are sent one at a time, with the day loaded afresh after each, until none is offered. A shared
 * run record keeps what was applied, so that a failure halfway can be reported as a partial
 * success.
 */
import { patchIdOf } from '@/lib/autoPlan/patchContract';
import { invalidateFamilyWeekPlan } from '@/lib/family/familyWeekInvalidation';
import { errorFields, log } from '@/lib/log';
import {
  enqueueFamilyInventoryTodayRebuildMutation,
  type FamilyInventoryRebuild,
} from '@/lib/planMeals/familyPatchMutations';
import { applyFamilyInventoryTodayRebuildToPlan } from '@/lib/planMeals/patchApplyClient';
import { type JsonRecord, readRecord } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { carryOn } from '../state/carryOn';
import type { EditorCore } from '../state/editorCore';
import { contractTargetSlot, inventoryTodayRebuildContractsFromShadow } from './contracts';
import { familyRebuildTexts } from './familyRebuildTexts';
import type { InventoryOffer } from './inventoryOffer';
import { isPartialBalance } from './macroGaps';
import type { Overlays } from './overlays';
import {
  BOTH_OFFERS_HIDDEN,
  BOTH_OFFERS_OPEN,
  offeredMeals,
  putMealsBack,
  revealMeals,
  shownBefore,
} from './patchedMeals';
import { type FamilyOffer, familyRebuildBatch, familyRebuildBody, weekOf } from './patchRequests';
import { reloadLogAndPlan } from './quietReloads';
import {
  appliedPatchOf,
  lastDayMacroAudit,
  rebuildFailureOf,
  type RebuildRun,
  tellStopped,
  tellUnsafe,
  withdrawOffer,
} from './rebuildRun';

const MAX_DIRECT_APPLIES = 12;

/** Others eat these meals too, so the member is asked first. What is rebuilt is what the question has named. */
export function askToRebuildForFamily(editor: EditorCore, overlays: Overlays, offer: InventoryOffer) {
  const { applyContext, previewId } = editor.get();
  const { contracts } = offer;
  // Fixed before the question appears, so a load that happens while it is open cannot change which
  // contracts, preview or week are meant. The apply context, in contrast, is read again after the
  // tap.
  const named = { contracts, previewId, week: weekOf(contracts[0], readRecord(applyContext)) };
  const { question } = familyRebuildTexts(offer);
  // The second tap of a double tap.
  if (alerts.current()?.title === question.title) return;
  alerts.show(question.title, question.message, [
    { text: 'Отмена', style: 'cancel' },
    { text: question.button, onPress: () => void rebuild() },
  ]);

  async function rebuild() {
    editor.set({ inventoryApplying: true });
    try {
      const context = readRecord(editor.get().applyContext);
      const batch = familyRebuildBatch(named, context);
      await (batch ? queue(editor, overlays, offer, batch) : sendDirectly(editor, offer, named, context));
    } finally {
      editor.set({ inventoryApplying: false });
    }
  }
}

async function queue(
  editor: EditorCore,
  overlays: Overlays,
  offer: InventoryOffer,
  batch: FamilyInventoryRebuild,
) {
  const meals = offeredMeals(editor, offer.contracts);
  // Has to be taken before the meals are revealed; afterwards it would hold the rebuilt foods and
  // nothing could be undone.
  const previous = shownBefore(editor, meals);
  editor.set(BOTH_OFFERS_HIDDEN);
  revealMeals(editor, meals);
  try {
    // The overlay is added only once the change is stored, so a failed enqueue leaves none behind.
    // It also receives the former meals, for a refusal that comes later.
    overlays.add(await enqueueFamilyInventoryTodayRebuildMutation(batch), meals, previous);
    alerts.show('Приёмы подстроены', `${offer.mealsText} показаны сразу. Сохранение выполняется в фоне.`);
  } catch (error) {
    log.warn('A family rebuild was not queued', errorFields(error));
    putMealsBack(editor, previous);
    editor.set(BOTH_OFFERS_OPEN);
    alerts.show('Не удалось сохранить пересборку', 'Изменения на экране отменены. Попробуй ещё раз.');
  }
}

async function sendDirectly(
  editor: EditorCore,
  offer: InventoryOffer,
  named: FamilyOffer,
  context: JsonRecord,
) {
  // Filled in by sendWhileOffered as it goes, so that its progress can still be read after it has
  // thrown.
  const run: RebuildRun = { applied: [], underWay: null };
  try {
    await sendWhileOffered(editor, run, named, context);
  } catch (error) {
    return handleFailure(editor, run, error);
  }
  await invalidateFamilyWeekPlan();
  // The patches are already taken, so a failed reload of the log must not turn the success into a
  // failure.
  await editor.reloadDayLog().catch(carryOn);
  editor.set({ inventoryApplied: true });
  const { done } = familyRebuildTexts(offer);
  alerts.show(done.title, isPartialBalance(lastDayMacroAudit(run)) ? done.partly : done.wholly);
}

/** Each rebuilt meal changes what is left for the others, so the service is asked anew for the next one. */
async function sendWhileOffered(
  editor: EditorCore,
  run: RebuildRun,
  named: FamilyOffer,
  context: JsonRecord,
) {
  const userId = await editor.activeUserId();
  const sentIds = new Set<string>();
  let { contracts } = named;
  // Takes the first contract of each fresh list and ends when a list is empty. With lunch and
  // dinner on offer, lunch is sent, and dinner then comes from the newly loaded day.
  for (let contract; (contract = contracts[0]);) {
    run.underWay = contract;
    // Guards against a service that keeps offering: a repeated id stops the run, and so does a
    // thirteenth contract after 12 distinct ones. underWay is already set, so the message can name
    // the meal.
    if (sentIds.has(patchIdOf(contract)) || sentIds.size >= MAX_DIRECT_APPLIES) {
      throw new Error('inventory_rebuild_contract_cycle');
    }
    sentIds.add(patchIdOf(contract));

    const body = familyRebuildBody({ ...named, contracts }, context);
    run.applied.push(
      appliedPatchOf(await applyFamilyInventoryTodayRebuildToPlan(body, { userId }), contract),
    );
    // The member's draft would otherwise go on covering the meal that has just been rebuilt.
    editor.dropDraft(contractTargetSlot(contract));
    await invalidateFamilyWeekPlan();
    const loaded = await editor.loadPlanDay({ forceFresh: true });
    // Without a loaded day it is unknown whether anything is left, so this counts as a stop and
    // not as the end of the offers.
    if (!loaded) throw new Error('inventory_rebuild_refresh_failed');
    contracts = inventoryTodayRebuildContractsFromShadow(loaded.dayShadow);
  }
}

async function handleFailure(editor: EditorCore, run: RebuildRun, error: unknown) {
  log.warn('A family rebuild stopped', { applied: run.applied.length, ...errorFields(error) });
  const failure = rebuildFailureOf(error);
  const isBegun = run.applied.length > 0;
  // With nothing applied and no known reason, the offer stays as it is and can be tried again.
  // Once a patch has been taken, every kind of failure goes on to withdraw the offer and report
  // what was done.
  if (!isBegun && failure === 'other') {
    alerts.show('Не удалось пересобрать семейный приём', 'Обнови План и попробуй ещё раз.');
    return;
  }

  await invalidateFamilyWeekPlan();
  await withdrawOffer(editor, failure);
  if (isBegun) {
    await reloadLogAndPlan(editor);
    editor.set({ inventoryApplied: true });
    tellStopped(run);
  } else if (failure === 'unsafe') {
    tellUnsafe();
  } else {
    alerts.show(
      'План уже изменился',
      'Я убрал старое предложение пересборки. Открой План заново, чтобы получить свежий безопасный вариант.',
    );
  }
}
