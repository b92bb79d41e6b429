/*
 * Carries out a change of the member's plan that the service has prepared. A `PatchKind` brings
 * the client calls and the texts, and the flow here is the same for each kind: check, ask, build
 * the request, deliver it. With a known base revision the change is queued in the outbox; without
 * one it is sent at once and the plan is loaded again before success is told. The posting id holds
 * off a second change of the same kind, and a change of account stops the work at the next check.
 */
import { plannerOf } from '@/lib/api/fields';
import { patchExpectedFingerprint, patchIdOf, targetOf } from '@/lib/autoPlan/patchContract';
import { refusalText } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import { firstYmd } from '@/lib/plan/planDay';
import type { applyRecipePatchToPlan } from '@/lib/planMeals/patchApplyClient';
import type { makeRecipePatchApplyRequestId } from '@/lib/planMeals/patchRequestIds';
import type { enqueueRecipePatchToPlanMutation } from '@/lib/planMeals/personalPatchMutations';
import { grantedBaseRevision } from '@/lib/planStore/grantedBaseRevision';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { projectPlanWithServerPreparedPatches } from '@/lib/planStore/planPatchProjection';
import { type JsonRecord, readLenientNumber, readRecord, readText } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import type { PanelsPlanTab } from '../planTab';

/**
 * These codes are handled like a 409: the change was prepared for a plan that is no longer there,
 * so the plan is loaded again.
 */
const PLAN_HAS_MOVED_ON = [
  'expected_before_fingerprint_mismatch',
  'patch_contract_not_found',
  'active_plan_patch_for_meal_exists',
];

/** One kind of prepared change, with what the member is told of it. */
export interface PatchKind {
  /**
   * The types of these three are taken from the recipe functions, so another kind must supply
   * functions with the same parameters and results.
   */
  makeRequestId: typeof makeRecipePatchApplyRequestId;
  enqueue: typeof enqueueRecipePatchToPlanMutation;
  send: typeof applyRecipePatchToPlan;
  isReady: (contract: unknown) => boolean;
  title: string;
  notReadyText: string;
  /**
   * Told after the confirmation, when the contract turns out to lack its patch id or its
   * fingerprint.
   */
  incompleteText: string;
  question: (target: JsonRecord) => { title: string; message: string; confirm: string };
  done: [title: string, message: string];
  conflictText: string;
  failedTitle: string;
}

export type PlanPatchApplyRequest = ReturnType<typeof planPatchApplyRequest>;

function planPatchApplyRequest(tab: PanelsPlanTab, { makeRequestId }: PatchKind, contract: JsonRecord) {
  const { week_key, planner, ...fields } = tab.planRequestFields();
  const target = targetOf(contract);
  // Goes into both the request and its id, so the two can't disagree. It is spread after `fields`,
  // so the target's week index replaces the tab's, and `??` lets an index of 0 count.
  const patch = {
    patch_id: patchIdOf(contract),
    expected_before_fingerprint: patchExpectedFingerprint(contract),
    week_index: readLenientNumber(target.week_index) ?? fields.week_index,
  };
  const { plan_id } = fields;
  return {
    ...fields,
    ...patch,
    planner: plannerOf(planner),
    request_id: makeRequestId({ ...patch, plan_id, week_key: firstYmd(target.week_key, week_key) }),
    idempotency_key: readText(contract.idempotency_key) || null,
  };
}

interface Follow {
  /** The change was queued or accepted, and the screen is about to show it. */
  onTaken?: (target: JsonRecord) => void;
  /** Only for an accepted change, with the new plan on screen. */
  reload: (target: JsonRecord) => Promise<unknown>;
}

/** Takes a prepared change of the member's own plan: through the outbox when the plan's revision is known. */
export function createPatchApply(tab: PanelsPlanTab, kind: PatchKind, { onTaken, reload }: Follow) {
  // The id of the patch under way, so the screen can mark that one proposal as busy; null when
  // idle.
  const state = tab.createState<{ postingId: string | null }>({ postingId: null });

  // The incomplete cases are turned away before the state is touched, so those early returns leave
  // nothing to undo.
  async function submit(contract: JsonRecord) {
    const payload = planPatchApplyRequest(tab, kind, contract);
    const { user_id: userId, patch_id: postingId } = payload;
    if (!postingId || !payload.expected_before_fingerprint)
      return alerts.show(kind.title, kind.incompleteText);
    // Written as a negated comparison so that a missing weight or NaN is refused along with zero
    // and negative numbers, since neither is greater than 0.
    if (!userId || !(payload.weight_kg > 0))
      return alerts.show(kind.title, 'Не хватает пользователя или веса в профиле.');
    if (state.get().postingId) return;

    const isSameAccount = tab.holdAccount();
    state.patch({ postingId });
    try {
      // Looked up after the posting id is set, because a second confirmation could otherwise slip
      // in during this wait.
      const base_revision = await grantedBaseRevision(userId, payload.planner);
      if (!isSameAccount()) return;
      // Compared with null itself, so a revision of 0 still counts as known and goes through the
      // outbox.
      if (base_revision === null) await sendNow(contract, payload, isSameAccount);
      else {
        // The tab follows the outbox, and draws what waits there over the plan.
        await kind.enqueue({ payload, contract, base_revision });
        if (!isSameAccount()) return;
        // The change is only queued here, so neither `reload` nor the success message follows on
        // this path.
        onTaken?.(targetOf(contract));
        showMeal(targetOf(contract));
      }
    } catch (error) {
      if (isSameAccount()) await tellFailure(error);
    } finally {
      if (isSameAccount()) state.patch({ postingId: null });
    }
  }

  // The steps have an order: advice that has been used up goes first, then the new plan is put on
  // screen, then its meal is opened. `reload` and the success message come last. A failed send
  // throws before any of this, and `submit` tells the member.
  async function sendNow(contract: JsonRecord, payload: PlanPatchApplyRequest, isSameAccount: () => boolean) {
    const { user_id: userId } = payload;
    // Also after a failure: the answer may have been lost, or the plan may be another by now.
    await kind.send(payload, { userId }).finally(() => void notePlanChanged({ userId }));
    if (!isSameAccount()) return;
    onTaken?.(targetOf(contract));
    // The change stands, whatever becomes of the loads.
    if (!(await reloadPlan()) && isSameAccount()) {
      // When the reload fails, the accepted contract is laid over the plan already held, so the
      // member still sees the change.
      await tab.applyInstantPlanToScreen(projectPlanWithServerPreparedPatches(tab.get().apiPlan, [contract]));
    }
    if (!isSameAccount()) return;
    showMeal(targetOf(contract));
    await reload(targetOf(contract));
    if (isSameAccount()) alerts.show(...kind.done);
  }

  // A target without a date opens nothing, and an empty slot is passed on as null.
  function showMeal({ ymd, meal_slot, meal_index }: JsonRecord) {
    if (readText(ymd))
      tab.openMeal(firstYmd(ymd), readText(meal_slot) || null, readLenientNumber(meal_index));
  }

  /** Whether the service's plan is now on screen. */
  function reloadPlan(): Promise<boolean> {
    // Never rejects: a failed load is logged and becomes false, as does an empty result. `sendNow`
    // uses that to choose its fallback, and `tellFailure` can wait for it without a new error.
    return tab.refreshPlan({ background: true, afterWrite: true }).then(Boolean, (error: unknown) => {
      log.warn('The changed plan was not loaded', errorFields(error));
      return false;
    });
  }

  async function tellFailure(error: unknown) {
    const { status, code, message } = readRecord(error);
    // Comes first because it isn't a refusal: an earlier change is still waiting for its
    // confirmation. The marker may stand in the code or inside a longer message, so both are
    // searched.
    if ([code, message].some((text) => readText(text).includes('mutation_outbox_plan_stream_busy'))) {
      alerts.show('Изменение сохраняется', 'Дождись подтверждения предыдущего изменения плана.');
    } else if (status === 409 || PLAN_HAS_MOVED_ON.includes(readText(code))) {
      // The message goes up before the load, so the member isn't left waiting for an explanation.
      alerts.show('План уже изменился', kind.conflictText);
      await reloadPlan();
    } else {
      alerts.show(kind.failedTitle, refusalText(error, 'Попробуй ещё раз.'));
    }
  }

  return {
    postingId: () => state.get().postingId,

    // Readiness is checked before the question, so the member never confirms a change that can't
    // be taken. Cancelling leaves the state as it was.
    applyWithConfirm(contract: JsonRecord) {
      if (!kind.isReady(contract)) return alerts.show(kind.title, kind.notReadyText);
      const { title, message, confirm } = kind.question(targetOf(contract));
      alerts.show(title, message, [
        { text: 'Отмена', style: 'cancel' },
        { text: confirm, onPress: () => void submit(contract) },
      ]);
    },
  };
}
