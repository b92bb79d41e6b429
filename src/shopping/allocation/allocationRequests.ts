import { numberOrZero } from '@/lib/api/fields';
import { clock } from '@/lib/clock';
import { previewFamilyFoodInventoryWeek } from '@/lib/family/familyInventoryClient';
import { boundedMutationRequestId } from '@/lib/mutationRequestId';
import { enqueueFamilyInventoryTodayRebuildMutation } from '@/lib/planMeals/familyPatchMutations';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { confirmPersonalInventoryWeekMutationReceipt } from '@/lib/planStore/planReceipts';
import { hydratePlanStore } from '@/lib/planStore/planStore';
import { ensureProfileOnServer } from '@/lib/profile/profileStore';
import { firstText, type JsonRecord, readList, readRecord, readText, readWholeNumber } from '@/lib/read';
import {
  applyPersonalFoodInventoryWeek,
  previewPersonalFoodInventoryWeek,
} from '@/lib/shopping/foodInventoryClient';
import { failureNames } from '../inventoryErrorText';
import type { ListContext, ListState } from '../list/listState';

const YMD_LENGTH = 10;

export async function requestPreview(context: ListContext): Promise<JsonRecord> {
  const week = { week_index: context.routeWeekIndex, planner: context.planner };
  if (context.isFamilyList) return readRecord(await previewFamilyFoodInventoryWeek(week));

  const ask = () => previewPersonalFoodInventoryWeek({ ...week, user_id: context.userId });
  try {
    return await ask();
  } catch (error) {
    if (!failureNames(error, 'profile_weight_required')) throw error;
    // The weight may be on the phone and not yet with the service.
    const { status } = await ensureProfileOnServer(context.userId);
    if (status !== 'found' && status !== 'synced') throw error;
    return ask();
  }
}

export async function applyPersonalAllocation(preview: JsonRecord, { context, list }: ListState) {
  const { userId, routeWeekIndex, planner } = context;
  // Today and the plan hold the current week as week 0: under its own number the receipt would reach neither.
  const isCurrentWeek = routeWeekIndex === readWholeNumber(list?.week_index);
  const query = { userId, planner, requestedWeekIndex: isCurrentWeek ? 0 : routeWeekIndex };
  const preview_id = readText(preview.preview_id);
  const base_revision = numberOrZero(preview.base_revision);
  const id = `inventory_week_apply:${preview_id}:${clock.now()}`;

  const [response] = await Promise.all([
    applyPersonalFoodInventoryWeek({
      user_id: userId,
      week_index: routeWeekIndex,
      planner,
      preview_id,
      request_id: boundedMutationRequestId('inventory_week_apply', id),
      base_revision,
    }),
    hydratePlanStore(query).catch(() => null),
  ]).catch((error: unknown) => {
    // Without an answer the plan may have changed all the same.
    void notePlanChanged(query);
    throw error;
  });
  if (
    !confirmPersonalInventoryWeekMutationReceipt({ query, response, expectedBaseRevision: base_revision })
  ) {
    await notePlanChanged(query, 'personal_inventory_week_receipt_requires_refresh');
  }
}

export async function enqueueFamilyAllocation(preview: JsonRecord, context: ListContext) {
  const family_id = firstText(preview.family_id, context.familyId);
  const week_key = firstText(preview.week_key, context.weekKey).slice(0, YMD_LENGTH);
  const contracts = readList(preview.apply_contracts);
  if (!family_id || week_key.length !== YMD_LENGTH || contracts.length === 0) {
    throw new Error('inventory_week_preview_contract_unavailable');
  }

  const fence = readRecord(preview.family_dependency_fence);
  return enqueueFamilyInventoryTodayRebuildMutation({
    family_id,
    base_revision: numberOrZero(fence.family_plan_revision ?? preview.base_revision),
    plan_id: readText(preview.plan_id) || null,
    week_key,
    week_index: readWholeNumber(preview.week_index) ?? context.routeWeekIndex,
    planner: context.planner,
    preview_id: readText(preview.preview_id),
    expected_inventory_revision: numberOrZero(fence.inventory_revision),
    expected_member_day_log_revision: numberOrZero(fence.member_day_log_revision),
    expected_member_projection_revision: numberOrZero(fence.member_projection_revision),
    expected_global_revision: numberOrZero(fence.global_revision),
    contracts,
  });
}
