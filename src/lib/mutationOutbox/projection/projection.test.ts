/*
 * Runs the projections on fixture operations and compares whole rows, plans and markers. The list
 * tests go through one helper that chains purchases, replacements and removals, so each projection
 * gets the rows of the one before. Other tests ask when an accepted change may let go of the list,
 * which changes hold other edits back, and what state a single meal shows.
 */
import { readRecords, type JsonRecord } from '../../read';
import { shoppingItemKey } from '../../shopping/shoppingWeek';
import { familyPurchaseKey } from '../../shopping/purchase';
import {
  acceptedOperationOf,
  altered,
  FAMILY_ID,
  familyPurchase,
  familyRebuild,
  familyRemoval,
  familyReplacement,
  mealPatch,
  mealRebalance,
  operationOf,
  personalPurchase,
  personalRebuild,
  WEEK,
} from '../mutations.fixture';
import { MUTATION_STATUSES, type MutationOperation } from '../operation';
import { familyReceiptOperationsReadyForCanonicalReconciliation } from './familyList';
import { projectFamilyShoppingItemRemovalItems } from './familyRemovals';
import { projectFamilyBaseFoodReplacementItems } from './familyReplacements';
import { projectPersonalPlanWithOutbox } from './personalPlan';
import {
  buildMutationProjectionIndex,
  pendingMutationCount,
  projectEntityPendingState,
} from './projectionIndex';
import { projectShoppingPurchaseItems } from './purchases';
import { familyPlanMutationBlocksUnrelatedEdit, trustedFamilyReplacementAcceptedDelta } from './trustedDelta';

/**
 * Accepted changes of the fixtures are still ahead of this list: the replacement is reached at
 * family revision 13, a member's own change made on base 4 at member revision 5.
 */
const LIST = { family_id: FAMILY_ID, ...WEEK, family_plan_revision: 12, member_projection_revision: 4 };

const row = (food_id: string, fields: JsonRecord = {}) => ({
  item_key: food_id,
  food_id,
  name: food_id,
  display: '400 г',
  total_grams: 400,
  is_purchased: false,
  ...fields,
});

/** The three projections in the order of the shopping list screen. */
function shown(items: unknown, operations: MutationOperation[], list: JsonRecord = {}) {
  // The rows and the purchase keys must use the same key function, or a mark would not find its
  // row.
  const context = { ...LIST, ...list, item_key: shoppingItemKey };
  const marked = projectShoppingPurchaseItems(items, operations, (item) =>
    familyPurchaseKey(FAMILY_ID, WEEK.week_key, shoppingItemKey(item)),
  );
  const replaced = projectFamilyBaseFoodReplacementItems(marked, operations, context);
  return projectFamilyShoppingItemRemovalItems(replaced, operations, context);
}

/**
 * One number gives both the id and the time of making, so op_2 is younger than op_1 unless a test
 * overrides the time.
 */
const at = (order: number, fields: Partial<MutationOperation> = {}) => ({
  op_id: `op_${order}`,
  created_at_ms: order,
  ...fields,
});

describe('purchases', () => {
  test('a row shows its newest mark that is still on its way, and other rows stay the same records', () => {
    // op_3 is the newest but has ended, so its false does not count. op_1 and op_2 share the time
    // 1 and stand in the array the other way round, yet op_2 still counts as the later and its
    // true is shown.
    const items = [row('oats'), row('rice')];
    const [oats, rice] = shown(items, [
      operationOf(familyPurchase('oats', false), at(3, { status: 'conflict' })),
      operationOf(familyPurchase('oats', true), at(2, { created_at_ms: 1 })),
      operationOf(familyPurchase('oats', false), at(1)),
      operationOf(personalPurchase('rice', true)),
    ]);

    // The ended operation still adds its id and turns problem on. The two pending ones give a
    // single entry in statuses.
    expect(oats).toEqual({
      ...row('oats', { is_purchased: true }),
      mutation_outbox: {
        pending: true,
        problem: true,
        operation_ids: ['op_1', 'op_2', 'op_3'],
        statuses: ['pending', 'conflict'],
      },
    });
    // Checked by identity, not by content: an untouched row must not be copied. The next check
    // makes sure that the input row itself was not written to.
    expect(rice).toBe(items[1]);
    expect(items[0]).toEqual(row('oats'));
  });

  test('what is no list has no rows', () => {
    expect(shown(undefined, [operationOf(familyPurchase())])).toEqual([]);
  });
});

test('an ended change flags its row and changes nothing in it', () => {
  // One failed change for each projection. All three ids end up in a single marker, and the exact
  // comparison would catch a pending flag, a new name or a new amount.
  const changes = [familyPurchase('oats'), familyReplacement('oats'), familyRemoval('oats')];
  const operations = changes.map((change, order) => operationOf(change, at(order, { status: 'failed' })));
  const marker = {
    pending: false,
    problem: true,
    operation_ids: ['op_0', 'op_1', 'op_2'],
    statuses: ['failed'],
  };
  expect(shown([row('oats')], operations)).toEqual([row('oats', { mutation_outbox: marker })]);
});

test('a later projection keeps what an earlier one has flagged', () => {
  const [oats] = shown(
    [row('oats')],
    [
      operationOf(familyPurchase('oats'), at(1, { status: 'failed' })),
      operationOf(familyReplacement('oats'), at(2)),
      operationOf(familyRemoval('oats'), at(3, { status: 'conflict' })),
    ],
  );
  // The removal comes last and has ended, but pending stays true because the replacement before it
  // is still on its way.
  expect(oats?.mutation_outbox).toMatchObject({ pending: true, statuses: ['failed', 'pending', 'conflict'] });
});

// The first object alters the operation, the second the list. In the third case both family ids
// are empty and so equal, which must not pass as a match. In the last one a blank entity key makes
// the effect count nowhere.
test.each<[string, JsonRecord, JsonRecord]>([
  ['of another family', {}, { family_id: 'fam_2' }],
  ['of another week', {}, { week_key: '2025-03-10' }],
  ['on a list of no family', { 'scope.family_id': '' }, { family_id: '' }],
  ['without an entity key', { 'optimistic_effect.entity_key': ' ' }, {}],
])('a family change %s touches nothing', (_name, changes, list) => {
  const operations = [familyReplacement('oats'), familyRemoval('oats')].map((change) =>
    altered(operationOf(change), changes),
  );
  expect(shown([row('oats')], operations, list)).toEqual([row('oats')]);
});

describe('a family replacement', () => {
  const accepted = acceptedOperationOf(familyReplacement('oats'));
  const buckwheat = { food_id: 'buckwheat', id: 'buckwheat', item_id: 'buckwheat', name: 'Гречка' };

  test('shows the new food from the tap until the list has reached its revision', () => {
    // The second row has another item key but the same food, and is replaced as well.
    const items = [row('oats'), row('oats', { item_key: 'oats:dry' }), row('rice')];
    const queued = {
      ...buckwheat,
      display: 'Рассчитываю…',
      family_replacement_pending: true,
      family_replacement_receipt_accepted: false,
      family_replacement_trusted_delta: false,
      family_replacement_destination_pending: false,
    };
    expect(shown(items, [operationOf(familyReplacement('oats'))])).toMatchObject([
      queued,
      queued,
      row('rice'),
    ]);
    // The receipt changes the word from calculating to updating, and with it comes a delta that
    // can be trusted.
    expect(shown(items, [accepted])[0]).toMatchObject({
      ...buckwheat,
      display: 'Обновляется…',
      family_replacement_receipt_accepted: true,
      family_replacement_trusted_delta: true,
    });
    // At revision 13 the service's list holds the change itself, so the rows come out without
    // marker or flags.
    expect(shown(items, [accepted], { family_plan_revision: 13 })).toEqual(items);
  });

  test('shows the later choice when the row was replaced twice', () => {
    const later = operationOf(familyReplacement('oats', { newFoodId: 'millet' }), at(2));
    // Given newest first on purpose: the time of making decides, not the place in the array. The
    // accepted replacement also matches the row, but the younger pending one sets food and word.
    const [oats] = shown([row('oats')], [later, { ...accepted, ...at(1) }]);
    expect(oats).toMatchObject({ food_id: 'millet', display: 'Рассчитываю…' });
  });

  // Three places where the new food's id can stand: on the row, in a source's plan id, and in the
  // food a source was converted from.
  test.each([
    row('buckwheat'),
    row('groats', { sources: [{ plan_food_id: 'buckwheat' }] }),
    row('groats', { sources: [{ shopping_conversion: { from_food_id: 'buckwheat' } }] }),
  ])('flags a row that holds the new food already, once its delta is trusted (%#)', (item) => {
    // Without the delta the change still counts as accepted, but this row is not the one replaced,
    // so it gets no marker either.
    expect(shown([item], [{ ...accepted, accepted_delta: null }])).toEqual([item]);
    expect(shown([item], [accepted])).toMatchObject([
      { ...item, display: 'Обновляется…', family_replacement_destination_pending: true },
    ]);
  });

  test('with a delta that agrees with everything frees the other rows for editing', () => {
    const replaced = {
      meal_index: 0,
      old_food_id: 'oats',
      new_food_id: 'buckwheat',
      old_grams: 60,
      new_grams: 55,
    };
    // The same swap on days 0 and 1, in meal 0. The effect comes back along with the replacements,
    // so a caller need not look for it again.
    expect(trustedFamilyReplacementAcceptedDelta(accepted)).toEqual({
      effect: accepted.optimistic_effect,
      replacements: [0, 1].map((day_index) => ({ day_index, ...replaced })),
    });
    expect(familyPlanMutationBlocksUnrelatedEdit(accepted)).toBe(false);
  });

  // Each case spoils one thing in an operation that is otherwise trusted. Dotted paths reach into
  // nested fields: revision 14 no longer equals the delta's new revision, the changed day makes
  // both replacements name day 0 and meal 0, and millet disagrees with the buckwheat of the delta.
  test.each<JsonRecord>([
    { status: 'in_flight' },
    { accepted_revision: 14 },
    { 'accepted_delta.contract': 'family_mutation_delta.v2' },
    { 'accepted_delta.request_id': 'request_other' },
    { 'accepted_delta.base_revision': 11 },
    { 'accepted_delta.week_index': 3 },
    { 'accepted_delta.replacements.1.day_index': 0 },
    { 'accepted_delta.replacements.1.new_grams': 0 },
    { 'optimistic_effect.new_food_id': 'millet' },
    { 'optimistic_effect.week_key': '2025-03-10' },
    { 'optimistic_effect.old_visible_food_id': '' },
  ])('with %j is not trusted and holds other edits back', (changes) => {
    expect(familyPlanMutationBlocksUnrelatedEdit(altered(accepted, changes))).toBe(true);
  });
});

test('every other family plan change holds other edits back, and no purchase or personal change does', () => {
  // The removal is accepted and the rebuild has failed, yet both hold edits back: only a trusted
  // replacement delta lifts the hold, and the status alone does not.
  const operations = [
    acceptedOperationOf(familyRemoval()),
    operationOf(familyRebuild(), { status: 'failed' }),
    operationOf(familyPurchase()),
    operationOf(mealRebalance()),
  ];
  expect(operations.map(familyPlanMutationBlocksUnrelatedEdit)).toEqual([true, true, false, false]);
});

describe('a family removal', () => {
  // Both stand for places the removal targets. The first has no day or meal and so reads as 0:0:1;
  // the second matches through its plan id, with its day given as text.
  const removed = [
    { food_id: 'milk', item_index: 1, grams: 200 },
    {
      food_id: 'milk_carton',
      plan_food_id: 'milk',
      day_index: '1',
      meal_index: 0,
      item_index: 1,
      grams: 200,
    },
  ];
  // Near misses that must stay: the same milk in another meal, and another food at the very place
  // of a removed one. Together they need 150 + 30 = 180 g.
  const others = [
    { food_id: 'milk', day_index: 1, meal_index: 2, item_index: 1, source_grams: 150 },
    { food_id: 'cream', day_index: 1, meal_index: 0, item_index: 1, plan_grams: 30 },
  ];

  test('takes away a row of which nothing is left, but not another row of the same food', () => {
    // The second row has no sources and the same food id, so only its own item key saves it.
    const items = [row('milk', { sources: removed }), row('milk', { item_key: 'milk:baking' })];
    expect(shown(items, [operationOf(familyRemoval('milk'))])).toEqual([items[1]]);
  });

  // The total is the larger of the reckoned rest and the 180 g of the kept sources: 0 gives 180,
  // and 250 stays 250.
  test.each([
    [0, 180],
    [250, 250],
  ])('that reckons on %d g left shows %d g and the meals that still need them', (remainingGrams, total) => {
    const operation = acceptedOperationOf(familyRemoval('milk', { remainingGrams }));
    expect(shown([row('milk', { sources: [...removed, ...others] })], [operation])).toMatchObject([
      {
        total_grams: total,
        display: '',
        sources: others,
        family_removal_pending: true,
        family_removal_receipt_accepted: true,
      },
    ]);
  });

  test("of a member's own food stays laid over the list until the member's revision is reached", () => {
    const own = [acceptedOperationOf(familyRemoval('milk', { own: true, base: 4 }))];
    // Family revision 99 is far past anything made here, but a member's own change is measured by
    // the member's revision, which is still 4.
    expect(shown([row('milk')], own, { family_plan_revision: 99 })).toEqual([]);
    // With revision 5 the overlay is gone and the row is shown as the list has it, even though the
    // list still carries it.
    expect(shown([row('milk')], own, { member_projection_revision: 5 })).toEqual([row('milk')]);
  });
});

// op_1 waits for the family revision, op_2 and op_3 for the member's. A missing member revision
// holds back only those two, while a missing family revision holds back all three.
test.each<[JsonRecord, string[]]>([
  [{}, ['op_1', 'op_2', 'op_3']],
  [{ family_plan_revision: 12 }, ['op_2', 'op_3']],
  [{ member_projection_revision: 4 }, ['op_1']],
  [{ member_projection_revision: null }, ['op_1']],
  [{ family_plan_revision: undefined }, []],
  [{ persisted: false }, []],
  [{ week_index: 3 }, []],
  [{ family_id: 'fam_2' }, []],
])('a stored list that has caught up, but for %j, lets go of %j', (list, ids) => {
  // op_4 is not accepted, so no revision of the list ever lets go of it.
  const operations = [
    acceptedOperationOf(familyReplacement(), at(1)),
    acceptedOperationOf(familyRemoval('milk', { own: true, base: 4 }), at(2)),
    acceptedOperationOf(familyRebuild({ own: true, base: 4 }), at(3)),
    operationOf(familyReplacement('rice'), at(4)),
  ];
  const caughtUp = { ...LIST, family_plan_revision: 13, member_projection_revision: 5, persisted: true };
  const ready = familyReceiptOperationsReadyForCanonicalReconciliation(operations, { ...caughtUp, ...list });
  expect(ready.map(({ op_id }) => op_id)).toEqual(ids);
});

describe('the personal plan', () => {
  const meal = { items: [{ food_id: 'rice', grams: 150 }] };
  // The first day has no meals; the patches aim at the second day, whose three meals start out
  // alike.
  const plan = { ...WEEK, week_plan: [{ meals: [] }, { meals: [meal, meal, meal] }] };
  const gramsWith = (operations: MutationOperation[]) =>
    projectPersonalPlanWithOutbox(plan, operations).week_plan[1]?.meals.map(
      ({ items }) => readRecords(items)[0]?.grams,
    );

  test.each(MUTATION_STATUSES)('shows the meals of a change that is "%s" unless it has ended', (status) => {
    // The rebuild patches the second and third meal from 150 to 120 g. The first is a control and
    // must keep its 150 in every status.
    const grams = ['conflict', 'failed'].includes(status) ? 150 : 120;
    expect(gramsWith([operationOf(personalRebuild(), { status })])).toEqual([150, grams, grams]);
  });

  test('shows the later of two changes of one meal', () => {
    const smaller = altered(mealPatch(), { 'materialized_items.0.grams': 90 });
    // The newer operation comes first in the array, so the 90 shows only if the patches are sorted
    // before they are applied.
    const operations = [operationOf(mealRebalance(smaller), at(2)), operationOf(mealRebalance(), at(1))];
    expect(gramsWith(operations)).toEqual([150, 90, 150]);
  });

  test("stays the same record under a family's change", () => {
    // Identity matters here, as an equal copy would look like a new plan to whoever compares
    // records.
    expect(projectPersonalPlanWithOutbox(plan, [operationOf(familyRebuild())])).toBe(plan);
  });
});

test('the state of one meal names every change that touches it and the newest effect on it', () => {
  const rebuild = operationOf(personalRebuild(), at(2));
  const operations = [rebuild, operationOf(mealRebalance(), at(1, { status: 'failed' }))];
  const index = buildMutationProjectionIndex(operations);

  // The key is padded on purpose and must be trimmed before the lookup. Ids, kinds and statuses
  // follow the time of making, although the array has the younger operation first.
  expect(projectEntityPendingState('lunch', ' plan:personal:2025-03-03:1:1 ', index)).toEqual({
    value: 'lunch',
    mutation_outbox: {
      pending: true,
      problem: true,
      operation_ids: ['op_1', 'op_2'],
      kinds: ['plan.remaining_meal.rebalance.apply.v1', 'plan.inventory_today.rebuild.apply.v1'],
      statuses: ['failed', 'pending'],
      latest_effect: rebuild.optimistic_effects?.[0],
    },
  });
  // An empty key finds nothing, because effects without a key are never indexed.
  expect(projectEntityPendingState('', '', operations).mutation_outbox).toMatchObject({
    pending: false,
    latest_effect: null,
  });
  // Only the rebuild counts; the failed rebalance has ended.
  expect(pendingMutationCount(operations)).toBe(1);
});
