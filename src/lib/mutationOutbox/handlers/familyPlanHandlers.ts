import {
  applyFamilyBaseFoodReplacementBatch,
  applyFamilyShoppingItemRemovalBatch,
} from '../../family/familyMealClient';
import { applyFamilyInventoryTodayRebuildBatchToPlan } from '../../planMeals/patchApplyClient';
import { readRecord } from '../../read';
import { isAccepted } from '../operation';
import { errorCode } from '../thrownError';
import { reconcileAcceptedFamilyMutation, SNAPSHOT_NOT_READY } from './familyReconciliation';
import {
  validateFamilyBaseFoodReplacementResponse,
  validateFamilyInventoryTodayRebuildBatchResponse,
  validateFamilyShoppingItemRemovalResponse,
  type ReplyValidator,
} from './familyReplies';
import { ack, type Handler, type Send } from './handler';

const NOT_READY_DELAY_MS = 500;

interface TwoPhases {
  send: Send;
  validate: ReplyValidator;
  /** For a reply that does not vouch for the write. It may be applied all the same, so it is asked for again. */
  invalidCode: string;
  /** Runs in place of all that once the outbox has stored the receipt. */
  reconcile: Handler;
}

function familyPlanHandler({ send, validate, invalidCode, reconcile }: TwoPhases): Handler {
  return async (operation, sender) => {
    if (isAccepted(operation)) return reconcile(operation, sender);
    try {
      const reply = validate(operation, readRecord(await send(operation.payload, sender)));
      return reply ? ack(reply) : { outcome: 'retry', status: 502, code: invalidCode };
    } catch (error) {
      // By its status alone this would be a conflict, and the end of the change.
      if (errorCode(error) !== SNAPSHOT_NOT_READY) throw error;
      return { outcome: 'retry', status: 409, code: SNAPSHOT_NOT_READY, retry_after_ms: NOT_READY_DELAY_MS };
    }
  };
}

export const familyBaseFoodReplacementBatchHandler = familyPlanHandler({
  send: applyFamilyBaseFoodReplacementBatch,
  validate: validateFamilyBaseFoodReplacementResponse,
  invalidCode: 'family_base_replacement_receipt_invalid',
  reconcile: reconcileAcceptedFamilyMutation,
});

export const familyShoppingItemRemovalBatchHandler = familyPlanHandler({
  send: applyFamilyShoppingItemRemovalBatch,
  validate: validateFamilyShoppingItemRemovalResponse,
  invalidCode: 'family_shopping_item_removal_receipt_invalid',
  reconcile: reconcileAcceptedFamilyMutation,
});

export const familyInventoryTodayRebuildBatchHandler = familyPlanHandler({
  send: applyFamilyInventoryTodayRebuildBatchToPlan,
  validate: validateFamilyInventoryTodayRebuildBatchResponse,
  invalidCode: 'family_inventory_rebuild_receipt_invalid',
  // Its reply was canonical already.
  reconcile: async ({ accepted_revision }) =>
    ack({
      ok: true,
      canonical_revision: accepted_revision,
      canonical_response: 'family_inventory_rebuild_receipt_delta',
    }),
});
