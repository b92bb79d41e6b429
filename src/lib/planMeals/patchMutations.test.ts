/*
 * Checks what three ways of queuing a plan patch put into the mutation outbox: a single personal
 * patch, a personal rebuild of several meals and a family rebuild. Each test signs in first, since
 * a body for another account is refused. Bodies and contracts come from the same fixture patches,
 * so they agree until a case changes a field. Accepted cases compare the stored operation with
 * exact ids; refused ones expect a machine code and an empty outbox.
 */
import { signIn, signOut } from '@testing/signIn';
import { startService } from '@testing/startService';
import { ACTOR, FAMILY_ID, mealPatch, WEEK } from '../mutationOutbox/mutations.fixture';
import { getMutationOutboxOperations } from '../mutationOutbox/runtime';
import {
  enqueueFamilyInventoryTodayRebuildMutation,
  type FamilyInventoryRebuild,
} from './familyPatchMutations';
import {
  enqueueInventoryTodayRebuildToPlanMutationBatch,
  enqueueRecipePatchToPlanMutation,
  enqueueRemainingMealRebalanceToPlanMutation,
  type PatchApplyBody,
  type PersonalPatchBatch,
} from './personalPatchMutations';
import type { PlanMealPatch } from './planMealPatch';

beforeEach(async () => {
  jest.useFakeTimers();
  await signIn(startService());
  // The sign-in's own drain must be over, or it takes up what the test queues.
  await jest.advanceTimersByTimeAsync(0);
});
afterEach(signOut);

const lunch = mealPatch(1);
const dinner = mealPatch(2);

/**
 * Copies the patch id and fingerprint from the contract, since a body that differs in either is
 * refused. `fields` is spread last, so a case can override a value or blank it with undefined.
 */
const bodyFor = (patch: PlanMealPatch, fields: Partial<PatchApplyBody> = {}): PatchApplyBody => ({
  user_id: ACTOR.user_id,
  request_id: `apply:${patch.patch_id}`,
  patch_id: patch.patch_id,
  expected_before_fingerprint: patch.expected_before.fingerprint,
  plan_id: 'plan_1',
  week_index: WEEK.week_index,
  ...fields,
});

/**
 * Awaits the rejection before it reads the outbox, so a write stored ahead of a failing check
 * would show up here.
 */
async function expectRefusal(queuing: Promise<unknown>, code: string) {
  await expect(queuing).rejects.toMatchObject({ message: code });
  expect(await getMutationOutboxOperations()).toEqual([]);
}

describe('one personal patch', () => {
  const change = { payload: bodyFor(lunch), contract: lunch, base_revision: 12 };

  test.each([
    ['plan.recipe_patch.apply.v1', 'recipe_patch_apply', enqueueRecipePatchToPlanMutation],
    [
      'plan.remaining_meal.rebalance.apply.v1',
      'remaining_meal_rebalance_apply',
      enqueueRemainingMealRebalanceToPlanMutation,
    ],
  ])('is queued as %s under an id that names its base', async (kind, prefix, enqueue) => {
    const body = bodyFor(lunch, { idempotency_key: 'key_patch_1', goal: 'cut' });
    const operation = await enqueue({ ...change, payload: { ...body, religion: undefined } });

    // The body's own id `apply:patch_1` comes last, after the prefix, the receipt marker and base
    // 12; a base of 13 would give another id.
    const request_id = `${prefix}:receipt_v1:12:apply:patch_1`;
    expect(await getMutationOutboxOperations()).toEqual([operation]);
    expect(operation).toMatchObject({
      kind,
      actor: ACTOR,
      request_id,
      semantic_key: `${kind}:${request_id}`,
      idempotency_key: 'key_patch_1',
      scope: {
        ...WEEK,
        plan_id: 'plan_1',
        base_revision: 12,
        day_index: 1,
        meal_index: 1,
        patch_id: 'patch_1',
      },
      optimistic_effect: { entity_key: 'plan:personal:2025-03-03:1:1' },
    });
    expect(operation.payload).toEqual({
      ...body,
      request_id,
      mutation_contract_version: 1,
      base_revision: 12,
    });
  });

  // The first row is wrong twice and shows that the base is checked before the contract. A missing
  // week_index counts as 0, which is not the fixture's week. The last row agrees with its contract
  // and is refused for its account alone. `%#` adds the row number, as codes repeat.
  test.each([
    ['plan_mutation_base_revision_required', { base_revision: NaN, contract: {} }],
    ['plan_mutation_contract_identity_invalid', { contract: {} }],
    ['plan_mutation_payload_contract_mismatch', { payload: bodyFor(lunch, { patch_id: 'patch_2' }) }],
    [
      'plan_mutation_payload_contract_mismatch',
      { payload: bodyFor(lunch, { expected_before_fingerprint: 'another_one' }) },
    ],
    ['plan_mutation_payload_week_mismatch', { payload: bodyFor(lunch, { week_index: undefined }) }],
    ['mutation_outbox_active_account_mismatch', { payload: bodyFor(lunch, { user_id: 'usr_ward' }) }],
  ])('is refused with %s (%#)', (code, fields) =>
    expectRefusal(enqueueRecipePatchToPlanMutation({ ...change, ...fields }), code),
  );
});

describe('a personal rebuild', () => {
  const batchOf = (...contracts: PlanMealPatch[]) => ({
    payloads: contracts.map((patch) => bodyFor(patch)),
    contracts,
    base_revision: 12,
  });
  const meals = (count: number) => Array.from({ length: count }, (_, index) => mealPatch(index));
  // Replaces the bodies only; the contracts of lunch and dinner stay, so the changed field must be
  // caught in the second body.
  const withDinner = (fields: Partial<PatchApplyBody>) => ({
    payloads: [bodyFor(lunch), bodyFor(dinner, fields)],
  });

  test('of twelve meals is one operation whose ids still fit', async () => {
    const batch = batchOf(...meals(12));
    const { request_id, payload, scope, optimistic_effect, optimistic_effects } =
      await enqueueInventoryTodayRebuildToPlanMutationBatch(batch);

    const fence = { mutation_contract_version: 1, base_revision: 12 };
    // At 57 or 58 characters a child's id is short enough to keep its full prefix.
    const childId = (body: PatchApplyBody) =>
      `inventory_today_rebuild_apply:receipt_v1:12:${body.request_id}`;
    expect(payload).toEqual({
      user_id: ACTOR.user_id,
      ...fence,
      batch_request_id: request_id,
      mutations: batch.payloads.map((body) => ({ ...body, ...fence, request_id: childId(body) })),
    });
    // The twelve child ids joined run to over 600 characters, so the id is bounded: the prefix is
    // cut to 24 characters, a 14-character digest follows, and the end of the joined text is kept,
    // down to `patch_11`.
    expect(request_id).toMatch(/^inventory_today_rebuild_:[0-9a-z]{14}:.*:apply:patch_11$/);
    expect(scope).toMatchObject({ ...WEEK, plan_id: 'plan_1', patch_id: 'patch_0' });
    expect([optimistic_effect, optimistic_effects?.length]).toEqual([null, 12]);
  });

  // `batchOf()` has two lists of equal length 0 and is still refused. The reused id gives dinner
  // lunch's `apply:patch_1`, which turns into the same child id on the same base. The stream rows
  // differ in plan, member or week, and each of these splits the batch.
  test.each<[string, Partial<PersonalPatchBatch>]>([
    ['batch_required', { contracts: undefined }],
    ['batch_size_invalid', batchOf()],
    ['batch_size_invalid', batchOf(...meals(13))],
    ['batch_size_invalid', { contracts: [lunch] }],
    ['child_request_id_reused', withDinner({ request_id: 'apply:patch_1' })],
    ['batch_stream_mismatch', withDinner({ plan_id: 'plan_2' })],
    ['batch_stream_mismatch', withDinner({ user_id: 'usr_ward' })],
    [
      'batch_stream_mismatch',
      { contracts: [lunch, { ...dinner, target: { ...dinner.target, week_key: '2025-03-10' } }] },
    ],
  ])('is refused with %s (%#)', (reason, fields) =>
    expectRefusal(
      enqueueInventoryTodayRebuildToPlanMutationBatch({ ...batchOf(lunch, dinner), ...fields }),
      `inventory_plan_mutation_${reason}`,
    ),
  );
});

describe('a family rebuild', () => {
  const ownLunch = mealPatch(1, ACTOR.user_id);
  const enqueue = (fields: Partial<FamilyInventoryRebuild>) =>
    enqueueFamilyInventoryTodayRebuildMutation({
      family_id: FAMILY_ID,
      ...WEEK,
      base_revision: 12,
      contracts: [lunch, dinner],
      ...fields,
    });

  test('of the shared meals is queued once, however often it is tapped', async () => {
    const offered = {
      ...lunch,
      idempotency_key: 'key_1',
      target: { ...lunch.target, preview_id: 'pre_0', slot: 'lunch' },
    };
    const rebuild = { preview_id: ' pre_1 ', expected_inventory_revision: 3, contracts: [offered] };
    // Both calls start before either has finished, and the outbox must still hold one operation.
    const [operation] = await Promise.all([enqueue(rebuild), enqueue(rebuild)]);

    const key = 'plan:family:fam_1:2025-03-03:inventory-rebuild:pre_1';
    expect(await getMutationOutboxOperations()).toEqual([operation]);
    expect(operation).toMatchObject({
      semantic_key: key,
      scope: { base_revision: 12, revision_kind: 'family_plan', item_id: 'pre_1' },
      optimistic_effect: {
        effect: 'pending_marker',
        entity_key: key,
        label: 'family_inventory_today_rebuild',
      },
      optimistic_effects: [{ entity_key: 'plan:family:fam_1:2025-03-03:1:1' }],
    });
    // `pre_1` is the rebuild's preview, trimmed, while the contract's own `pre_0` goes into its
    // target. Revisions that were not given are sent as null, and `slot` fills `meal_slot`.
    expect(operation.payload).toEqual({
      request_id: 'fam_1:2025-03-03:pre_1:patch_1',
      mutation_contract_version: 1,
      base_revision: 12,
      mutation_stream: 'family_plan',
      family_id: FAMILY_ID,
      expected_family_id: FAMILY_ID,
      plan_id: null,
      ...WEEK,
      planner: 'v2',
      preview_id: 'pre_1',
      expected_inventory_revision: 3,
      expected_member_day_log_revision: null,
      expected_member_projection_revision: null,
      expected_global_revision: null,
      targets: [
        {
          patch_id: 'patch_1',
          expected_before_fingerprint: 'fingerprint_1',
          idempotency_key: 'key_1',
          contract_preview_id: 'pre_0',
          day_index: 1,
          meal_index: 1,
          meal_slot: 'lunch',
        },
      ],
    });
  });

  test("of one's own portions builds on the member stream, and without a preview goes by its first patch", async () => {
    // The scope takes its base from the member projection, 4, while the payload keeps the plan's
    // 12. Without a preview the request id has the word `preview` in its place, and the semantic
    // key has the patch id.
    expect(await enqueue({ contracts: [ownLunch], expected_member_projection_revision: 4 })).toMatchObject({
      request_id: 'fam_1:2025-03-03:preview:patch_1',
      semantic_key: 'plan:family:fam_1:2025-03-03:inventory-rebuild:patch_1',
      scope: { base_revision: 4, revision_kind: 'family_member_projection', item_id: 'patch_1' },
      payload: { base_revision: 12, mutation_stream: 'family_member_projection' },
    });
  });

  // Thirteen copies of lunch also repeat a patch id, so the size is checked first. An own portion
  // without a member projection revision is refused; the plan's 12 does not stand in for it.
  test.each([
    ['contracts_invalid', { contracts: [] }],
    ['contracts_invalid', { contracts: Array(13).fill(lunch) }],
    ['mixed_streams_not_supported', { contracts: [ownLunch, dinner] }],
    ['stream_base_revision_invalid', { contracts: [ownLunch] }],
    ['stream_base_revision_invalid', { base_revision: -1 }],
    ['patch_id_reused', { contracts: [lunch, lunch] }],
  ])('is refused with %s (%#)', (reason, fields) =>
    expectRefusal(enqueue(fields), `family_inventory_rebuild_${reason}`),
  );
});
