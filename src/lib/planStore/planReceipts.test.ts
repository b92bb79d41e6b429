/*
 * Checks how answers to plan writes change the held plan, and which answers are refused. Most
 * cases hold a snapshot on revision 10, build a valid answer that raises it to 11, and spoil one
 * aspect of it. An accepted answer has to show in the returned state and, where it matters, in the
 * capability to edit. A refused one has to give null and leave the very same state object in the
 * store.
 */
import type { JsonRecord } from '../read';
import {
  cottageCheesePatch,
  holdSnapshot,
  query,
  READ_ONLY,
  relaunch,
  settle,
  smallPlan,
  startSignedIn,
  storedPlanKeys,
  targetMeal,
  USER_ID,
  writeReply,
  type PlanApp,
} from './planStore.fixture';

const AWAITS_REFRESH = { etag: '', validatedAt: 0, source: 'mutation_receipt' };

/**
 * The restart test assigns a new app, so the helpers read this variable when they are called and
 * do not keep an app of their own.
 */
let app: PlanApp;
beforeEach(async () => void ({ app } = await startSignedIn()));

const capability = () => app.getPersonalPlanMutationCapability(query);

/**
 * Compares the state by identity, so even a rewrite with equal contents would count as a failure.
 */
function expectRefusal(confirm: () => unknown) {
  const before = holdSnapshot(app, 10);
  expect(confirm()).toBeNull();
  expect(app.getPlanStoreState(query)).toBe(before);
}

describe('a meal change', () => {
  const confirm = (response: unknown) => app.confirmPersonalPlanMutationReceipt({ query, response });
  const withReceipt = (fields: JsonRecord) => ({
    mutation_receipt: { ...writeReply(10).mutation_receipt, ...fields },
  });

  test('shows at once, is not applied twice, and outlasts a restart', async () => {
    holdSnapshot(app, 10);
    const state = confirm(writeReply(10));

    expect(state?.metadata).toMatchObject({ ...AWAITS_REFRESH, personalRevision: '11' });
    // The held revision is 11 by now, which is the answer's new one, so the state comes back as it
    // is and the patch is not laid on again.
    expect(confirm(writeReply(10))).toBe(state);

    // The changed plan has to reach the disk before the relaunched app reads it.
    await settle();
    app = await relaunch();
    expect(targetMeal((await app.hydratePlanStore(query)).plan).items).toMatchObject([{ name: 'Творог' }]);
    expect(capability()).toEqual({ enabled: true, baseRevision: 11 });
  });

  test('of a batch the patches that fit are applied', () => {
    holdSnapshot(app, 10);
    // The small plan has no day 6, so the first patch is skipped. The batch still counts because
    // the second one changed the plan.
    const patches = [cottageCheesePatch({ day_index: 6 }), cottageCheesePatch({ patch_id: 'patch-2' })];
    const state = confirm({ ...writeReply(10), delta: { patches } });
    expect(targetMeal(state?.plan).nutrition_plan_patch_id).toBe('patch-2');
  });

  // Each row overrides fields of a valid answer from 10 to 11. To show that a revision must rise,
  // 10 is written in all three places that state the new one; otherwise the refusal could come
  // from their disagreement. The last row's patch is valid but made for another week, so the
  // projection returns the plan it was given.
  test.each([
    ['was made on another revision', writeReply(12)],
    ['is not ok', { ok: 'true' }],
    [
      'does not raise the revision',
      { new_revision: 10, ...withReceipt({ new_revision: 10, new_revisions: { personal_revision: 10 } }) },
    ],
    ['has a revision with a leading zero', { base_revision: '010' }],
    ["is another member's", withReceipt({ owner_id: 'usr_ward' })],
    ['is of an unknown kind', withReceipt({ mutation_kind: 'plan.family.base_food.replace.v1' })],
    ['has no receipt id', withReceipt({ receipt_id: '' })],
    ['disagrees with its receipt', withReceipt({ new_revision: 12 })],
    ['disagrees with its revision map', withReceipt({ new_revisions: { personal_revision: 12 } })],
    ["holds another member's patch", { delta: { patches: [cottageCheesePatch(), { user_id: 'usr_ward' }] } }],
    ['holds a patch that is no record', { delta: { patches: [cottageCheesePatch(), 7] } }],
    ['holds no patch that fits', { delta: { patch: cottageCheesePatch({}, '2026-03-16') } }],
  ])('that %s is not taken in', (_fault, fields) => {
    expectRefusal(() => confirm({ ...writeReply(10), ...fields }));
  });

  test('is not taken into a read-only plan', () => {
    // Published without revisions, the plan has no capability, and the answer is turned down
    // before its contents are looked at.
    app.publishPlanStoreSnapshot({ query, plan: smallPlan() });
    expect(confirm(writeReply(10))).toBeNull();
  });
});

describe('a week built from stock', () => {
  const reply = (patches: unknown[], baseRevision = 10) => ({
    ...writeReply(baseRevision, { kind: 'plan.personal.inventory_week.apply.v1' }),
    delta: { patches },
  });
  const confirm = (response: unknown, expectedBaseRevision = 10) =>
    app.confirmPersonalInventoryWeekMutationReceipt({ query, response, expectedBaseRevision });

  test('is taken into a read-only plan and makes it editable', () => {
    app.publishPlanStoreSnapshot({ query, plan: smallPlan() });
    // The 7 is no record and is dropped before the patches are counted, which leaves 32, the
    // largest batch that is taken in.
    const state = confirm(reply([...Array(32).fill(cottageCheesePatch()), 7]));

    expect(targetMeal(state?.plan).items).toMatchObject([{ name: 'Творог' }]);
    expect(capability()).toEqual({ enabled: true, baseRevision: 11 });
  });

  // The last column is the base that the caller says it sent. In the third row the answer says 10
  // and the caller 9. In the fourth both say 12, so only the comparison with the held revision 10
  // can refuse it.
  test.each([
    ['33 patches', reply(Array(33).fill(cottageCheesePatch())), 10],
    ['a single patch outside a list', { ...reply([]), delta: { patch: cottageCheesePatch() } }, 10],
    ['another base than was sent', reply([cottageCheesePatch()]), 9],
    ['another base than is held', reply([cottageCheesePatch()], 12), 12],
  ])('with %s is not taken in', (_fault, response, sent) => expectRefusal(() => confirm(response, sent)));
});

describe('a published training plan', () => {
  function reply(baseRevision: number, digest = 'ab'.repeat(32), deltaFields = {}) {
    // These fields go into both the answer and its delta, which have to agree. `deltaFields` is
    // spread last, so that a test can make them differ. The default digest is 'ab' 32 times, the
    // 64 digits that are required.
    const published = { target_plan_revision_id: 'rev-2', final_training_plan_sha256: digest };
    return {
      ...writeReply(baseRevision, { kind: 'plan.training_compiler.atomic_publish.v1' }),
      version: 'training_compiler_publish_commit_service_v1',
      source: 'training_compiler_atomic_publish',
      ...published,
      delta: {
        revision_kind: 'personal_plan',
        requires_canonical_snapshot: true,
        ...published,
        ...deltaFields,
      },
    };
  }
  const confirm = (response: unknown) => app.confirmTrainingCompilerPublishReceipt({ query, response });

  test('leaves the plan read-only until its snapshot arrives', () => {
    const before = holdSnapshot(app, 10);
    const state = confirm(reply(10));

    expect(state?.plan).toBe(before?.plan);
    expect(state).toMatchObject({ error: 'training_compiler_snapshot_pending', metadata: AWAITS_REFRESH });
    // The held revision is still 10 here, so the repeat is recognized by the awaited revision, 11.
    expect(confirm(reply(10))).toBe(state);
    expect(capability()).toEqual(READ_ONLY);

    // A snapshot of revision 10 is older than the awaited 11 and is not taken; the one of revision
    // 11 ends the wait.
    expect(holdSnapshot(app, 10)).toBeNull();
    holdSnapshot(app, 11);
    expect(capability()).toEqual({ enabled: true, baseRevision: 11 });
  });

  // In the last row, undefined keeps the default digest, so nothing but the revision id differs.
  test.each([
    ['another base', reply(12)],
    ['a digest in capitals', reply(10, 'AB'.repeat(32))],
    ['a delta of another plan', reply(10, undefined, { target_plan_revision_id: 'rev-3' })],
  ])('with %s is not taken in', (_fault, response) => expectRefusal(() => confirm(response)));
});

describe('a weekly check-in', () => {
  const week_transition = { source: 'week_transition_resolver', checkin_state_contract_version: 1 };
  const plan_delta = { week_transition, weekly_status: { status: 'progress' }, next_week_plan_lazy: true };
  const apply = (fields: JsonRecord) =>
    app.applyWeeklyCheckinPlanSync({
      query,
      response: {
        version: 'weekly_checkin_plan_sync_v1',
        source: 'week_transition_resolver',
        applied: true,
        user_id: USER_ID,
        plan_delta,
        ...fields,
      },
    });

  // An answer without a revision is accepted too, and the plan then keeps the 10 that it had.
  test.each([
    [12, '12'],
    [undefined, '10'],
  ])('with revision %s turns the week in the held plan', (personal_revision, personalRevision) => {
    // The answer says nothing of `streak`, so it must survive the merge, while `status` is
    // overwritten.
    const weekly_status = { status: 'stall', streak: 3 };
    holdSnapshot(app, 10, smallPlan({ weekly_status, needs_weekly_checkin: true, next_week_plan: {} }));
    const state = apply({ personal_revision });

    expect(state?.metadata).toMatchObject({ ...AWAITS_REFRESH, personalRevision });
    expect(state?.plan).toEqual(
      smallPlan({
        week_transition,
        weekly_status: { status: 'progress', streak: 3 },
        needs_weekly_checkin: false,
        next_week_preview: null,
        next_week_preview_lazy: false,
        next_week_plan: null,
        next_week_plan_lazy: true,
      }),
    );
  });

  // The first row's 9 lies below the held 10. The last two replace `plan_delta` as a whole, so
  // what they do not repeat is missing.
  test.each([
    ['an older revision', { personal_revision: 9 }],
    ['another owner', { user_id: 'usr_ward' }],
    ['no week transition', { plan_delta: { ...plan_delta, week_transition: {} } }],
    ['no weekly status', { plan_delta: { week_transition } }],
  ])('with %s is not taken in', (_fault, fields) => expectRefusal(() => apply(fields)));
});

test('an invalidation keeps the plan editable and only ends its freshness; without a plan it does nothing', async () => {
  // With nothing held, the empty state comes back and nothing is written, as the lack of stored
  // keys shows.
  expect(app.invalidatePlanStoreMutationContracts(query).status).toBe('empty');
  await settle();
  expect(storedPlanKeys()).toEqual([]);

  const before = holdSnapshot(app, 10);
  // Apart from the error, only the validation time differs. Entity tag, source and revisions stay,
  // unlike after a confirmed write.
  expect(app.invalidatePlanStoreMutationContracts(query)).toEqual({
    ...before,
    error: 'plan_snapshot_invalidated_by_mutation',
    metadata: { ...before?.metadata, validatedAt: 0 },
  });
});
