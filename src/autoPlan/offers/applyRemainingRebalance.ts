/*
 * Takes the offer of new portions and tells the member how it went. A family's change is one
 * request; a lone member's is queued when a base revision has been granted, and is otherwise sent
 * at once. Each road returns the text for the success alert or throws, and the errors meet in one
 * place, where a 409 gets its own message. The editor's rebalanceApplying flag spans the whole
 * attempt and keeps a second tap out.
 */
import { invalidateFamilyWeekPlan } from '@/lib/family/familyWeekInvalidation';
import { errorFields, log } from '@/lib/log';
import {
  applyFamilyRemainingMealRebalanceToPlan,
  applyRemainingMealRebalanceToPlan,
} from '@/lib/planMeals/patchApplyClient';
import { enqueueRemainingMealRebalanceToPlanMutation } from '@/lib/planMeals/personalPatchMutations';
import { grantedBaseRevision } from '@/lib/planStore/grantedBaseRevision';
import { type JsonRecord, readRecord } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import type { EditorCore } from '../state/editorCore';
import { rebalanceOfferReady } from './offerCard';
import type { Overlays } from './overlays';
import { offeredMeals, revealMeals } from './patchedMeals';
import { type ActingMember, personalBody, rebalanceReference } from './patchRequests';
import { actingMember, sendAtOnce, showQueued } from './personalRoad';

interface Rebalance {
  contract: unknown;
  context: JsonRecord;
  member: ActingMember;
}

/** Takes the offer of other portions for one of the day's open meals. */
export async function applyRemainingRebalance(editor: EditorCore, overlays: Overlays): Promise<void> {
  const state = editor.get();
  const context = readRecord(state.applyContext);
  const member = await actingMember(editor, context, 'Подстройка порций');
  // Asked after the wait, which is long enough for a second tap.
  if (!member || editor.get().rebalanceApplying || !rebalanceOfferReady(editor.get())) return;

  const rebalance = { contract: state.rebalanceContract, context, member };
  // Nothing is awaited between the check above and this line, so two taps can't both get past it.
  editor.set({ rebalanceApplying: true });
  try {
    const outcome = await (state.familyMode
      ? forFamily(editor, rebalance)
      : alone(editor, overlays, rebalance));
    alerts.show('Порции подстроены', outcome);
  } catch (error) {
    log.warn('Other portions were not taken', errorFields(error));
    if (readRecord(error).status === 409) {
      alerts.show('План уже изменился', 'Обнови экран, чтобы получить свежий безопасный пересчёт.');
    } else {
      alerts.show('Не удалось подстроить порции', 'Обнови экран и попробуй ещё раз.');
    }
  } finally {
    editor.set({ rebalanceApplying: false });
  }
}

async function forFamily(editor: EditorCore, { contract, context, member }: Rebalance): Promise<string> {
  await applyFamilyRemainingMealRebalanceToPlan(rebalanceReference(contract, context), {
    userId: member.userId,
  });
  // The week is marked as outdated only once the service has accepted the change, and before the
  // reloads, whose failure would otherwise leave it unmarked.
  await invalidateFamilyWeekPlan();
  await showApplied(editor, contract);
  return 'Граммы оставшегося семейного приёма обновлены. Список покупок не изменился.';
}

async function alone(
  editor: EditorCore,
  overlays: Overlays,
  { contract, context, member }: Rebalance,
): Promise<string> {
  const payload = personalBody(rebalanceReference(contract, context), member, context);
  // A null means that no revision can be named for a later check, so the change can't wait in the
  // outbox and goes out now.
  const base_revision = await grantedBaseRevision(member.userId, payload.planner);
  if (base_revision === null) {
    await sendAtOnce(applyRemainingMealRebalanceToPlan, payload);
    await showApplied(editor, contract);
    return 'Я изменил только граммы оставшегося приёма. Недельную закупку не трогал.';
  }
  const operation = await enqueueRemainingMealRebalanceToPlanMutation({ payload, contract, base_revision });
  // Reached only when the outbox has accepted the operation; if queueing throws, the screen stays
  // as it was.
  showQueued(editor, overlays, operation, [contract]);
  return 'Изменение показано сразу. Сохранение подтверждается в фоне.';
}

/**
 * The offer is marked as applied and the new portions are shown before anything is reloaded. If a
 * reload then fails, the error reaches the member as a failure, but the applied portions stay on
 * screen.
 */
async function showApplied(editor: EditorCore, contract: unknown) {
  editor.set({ rebalanceApplied: true });
  revealMeals(editor, offeredMeals(editor, [contract]));
  await editor.reloadDayLog();
  await editor.loadPlanDay({ forceFresh: true });
}
