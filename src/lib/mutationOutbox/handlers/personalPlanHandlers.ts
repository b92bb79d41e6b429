/*
 * Sends changes of a member's own plan and acknowledges them once the server's receipt has been
 * checked and the held plan dealt with. Both handlers try to confirm the receipt in the plan store
 * first, so that the screen already shows the change when the operation leaves the outbox. They
 * part ways when the held plan cannot confirm: a single patch refreshes the plan and retries until
 * its attempts are used up, while a batch refreshes the plan and is acknowledged at once.
 */
import { clock } from '../../clock';
import { MUTATION_RECEIPT_SCHEMA_VERSION } from '../../planMeals/mutationReceipt';
import { applyInventoryTodayRebuildBatchToPlan } from '../../planMeals/patchApplyClient';
import { assertPersonalPlanMutationReceiptResponse } from '../../planMeals/personalReceiptCheck';
import {
  confirmPersonalPlanMutationReceipt,
  invalidatePlanStoreMutationContracts,
} from '../../planStore/planReceipts';
import { refreshPlanSnapshotAnew } from '../../planStore/planRefresh';
import { getPersonalPlanMutationCapability, hydratePlanStore } from '../../planStore/planStore';
import type { PlanStoreQuery } from '../../planStore/planStoreQuery';
import { firstText, readList, readPath, readRecord, type JsonRecord } from '../../read';
import { isExhausted } from '../drain/setbacks';
import type { MutationOperation } from '../operation';
import { readCount, readNumber } from '../readNumber';
import { isListUpTo, MAX_BATCH_PATCHES, sameNumber, sameText } from '../validation/comparisons';
import { ack, type Handler, type Send } from './handler';

/** The member's own plan of the current week, whichever week the change is for. */
const planQueryOf = ({ actor }: MutationOperation): PlanStoreQuery => ({ userId: actor.user_id });

/** Whether the held plan shows the write. Without that, its meal would jump back when the operation leaves. */
async function confirmReceiptBeforeAck(query: PlanStoreQuery, reply: JsonRecord): Promise<boolean> {
  // Right after a start no screen may have read the plan yet.
  await hydratePlanStore(query);
  // Hydration has to come first, because the confirmation works on the plan that the store holds.
  if (confirmPersonalPlanMutationReceipt({ query, response: reply })) return true;
  // A held plan past the reply's revision needs no confirmation. If the reply says 8, a held 9 is
  // enough, but an 8 that did not confirm is not. A reply without a readable revision is compared
  // with Infinity, so it cannot pass this way.
  const { enabled, baseRevision } = getPersonalPlanMutationCapability(query);
  return enabled && baseRevision > (readCount(reply.new_revision) ?? Infinity);
}

/** For a change that leaves the outbox although the held plan could not take it in. */
async function fetchChangedPlan(query: PlanStoreQuery, code?: string) {
  // The held contracts are invalidated before the fetch, and the caller waits for both before it
  // acknowledges.
  invalidatePlanStoreMutationContracts(query, code);
  await refreshPlanSnapshotAnew(query);
}

/**
 * `apply` is the only difference between the single-patch kinds; checking, confirming and retrying
 * are shared.
 */
export function personalPlanApplyHandler(apply: Send): Handler {
  return async (operation, sender) => {
    const { kind, actor, payload } = operation;
    // The expected values come from the operation, not from the reply, so a receipt for another
    // request, patch or base revision can be told apart from this one.
    const reply = assertPersonalPlanMutationReceiptResponse(await apply(payload, sender), {
      kind,
      user_id: actor.user_id,
      request_id: payload.request_id,
      patch_id: payload.patch_id,
      base_revision: payload.base_revision,
    });
    const query = planQueryOf(operation);
    if (await confirmReceiptBeforeAck(query, reply)) return ack(reply);

    if (isExhausted(operation, clock.now())) {
      // One more retry would tell the member that a saved change has failed.
      await fetchChangedPlan(query);
      return ack(reply);
    }
    // A plan without a revision, or none at all, would refuse every repeat of the receipt too.
    await refreshPlanSnapshotAnew(query);
    // The next run sends the same stored payload with the same request id, and by then the
    // refreshed plan may be able to confirm the receipt.
    return { outcome: 'retry', code: 'plan_store_receipt_confirmation_pending' };
  };
}

/**
 * The fence is spread last into every child, so all mutations carry the batch's contract version
 * and base revision even if a child was stored with others. The batch's own request id goes before
 * the operation's.
 */
function batchBodyOf({ actor, payload, request_id }: MutationOperation) {
  const fence = { mutation_contract_version: 1, base_revision: readNumber(payload.base_revision) };
  return {
    user_id: actor.user_id,
    request_id: firstText(payload.batch_request_id, request_id),
    ...fence,
    mutations: readList(payload.mutations).map((child) => ({ ...readRecord(child), ...fence })),
  };
}

/**
 * The receipt is compared with the body that was really sent, including the request id chosen
 * there, and the reply must hold as many patches as there were mutations.
 */
function vouchesForBatch(reply: JsonRecord, sent: ReturnType<typeof batchBodyOf>): boolean {
  const receipt = readRecord(reply.mutation_receipt);
  // The defaults make missing numbers fail: an unreadable new revision becomes -1, and a missing
  // base becomes Infinity. With base 4, a new revision of 5 passes and 4 does not, since an
  // applied batch has to move the plan on.
  const newRevision = readCount(reply.new_revision) ?? -1;
  return (
    reply.ok === true &&
    sameNumber(reply.base_revision, sent.base_revision) &&
    newRevision > (sent.base_revision ?? Infinity) &&
    sameText(receipt.schema_version, MUTATION_RECEIPT_SCHEMA_VERSION) &&
    sameText(receipt.request_id, sent.request_id) &&
    sameText(receipt.mutation_kind, 'plan.inventory_today.rebuild.apply.v1') &&
    sameText(receipt.owner_scope, 'personal') &&
    sameText(receipt.owner_id, sent.user_id) &&
    sameText(receipt.status, 'applied') &&
    sameNumber(receipt.base_revision, sent.base_revision) &&
    sameNumber(receipt.new_revision, newRevision) &&
    readList(readPath(reply, 'delta.patches')).length === sent.mutations.length
  );
}

export const inventoryTodayRebuildBatchHandler: Handler = async (operation, sender) => {
  const body = batchBodyOf(operation);
  // Checked before anything is sent. The outcome is `failed` and not a retry, because the stored
  // payload would be just as unfit the next time.
  if (!isListUpTo(body.mutations, MAX_BATCH_PATCHES)) {
    return { outcome: 'failed', status: 422, code: 'inventory_plan_mutation_batch_invalid' };
  }
  const reply = await applyInventoryTodayRebuildBatchToPlan(body, sender);
  if (!vouchesForBatch(reply, body))
    return { outcome: 'failed', status: 422, code: 'mutation_receipt_invalid' };

  const query = planQueryOf(operation);
  // The receipt has already shown that the batch was applied, so an unconfirmed plan is no reason
  // to send it again. The plan is fetched anew instead, and the acknowledgement follows either
  // way.
  if (!(await confirmReceiptBeforeAck(query, reply))) {
    await fetchChangedPlan(query, 'inventory_rebuild_batch_receipt_requires_refresh');
  }
  return ack(reply);
};
