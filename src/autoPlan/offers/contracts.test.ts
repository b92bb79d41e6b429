/*
 * Checks how the service's raw contracts are read: whether one can be applied alone or in a
 * family, which of a hint's contracts count, which meal one aims at and which items it puts there.
 * The readiness rows override single fields of a contract that is otherwise ready, and run for
 * both kinds of patch.
 */
import {
  contractTargetSlot,
  inventoryTodayRebuildContractsFromHint,
  isInventoryTodayRebuildFamilyApplyReady,
  isInventoryTodayRebuildReady,
  isRemainingRebalanceFamilyApplyReady,
  isRemainingRebalanceReady,
} from './contracts';
import { contractOf, PORTIONS, STOCK } from './offers.fixture';
import { contractRebalancedDraftItems } from './patchedMeals';

const BLOCKED = 'patch_contract_blocked_shadow';

// The order within tests matters: the check for a lone member stands first and the family's
// second, like the two expected values in each row below.
describe.each([
  {
    kind: PORTIONS,
    tests: [isRemainingRebalanceReady, isRemainingRebalanceFamilyApplyReady],
    tolerated: 'family_member_portion_patch_store_required',
  },
  {
    kind: STOCK,
    tests: [isInventoryTodayRebuildReady, isInventoryTodayRebuildFamilyApplyReady],
    tolerated: 'family_inventory_rebuild_apply_not_supported',
  },
])('$kind', ({ kind, tests, tolerated }) => {
  // A family gets past the blocked status when its blockers are absent, empty or just the
  // tolerated one; a second blocker stops it. A lone member is stopped by any of these.
  test.each([
    ['no blockers', {}, true, true],
    ['an empty blocker', { apply_gate: { blockers: [''] } }, false, true],
    ['the status blocked alone', { status: BLOCKED }, false, true],
    ['the family’s blocker', { status: BLOCKED, apply_gate: { blockers: [tolerated] } }, false, true],
    ['a second blocker', { status: BLOCKED, apply_gate: { blockers: [tolerated, 'other'] } }, false, false],
    ['another status', { status: 'draft' }, false, false],
    ['the other kind', { patch_kind: kind === STOCK ? PORTIONS : STOCK }, false, false],
    ['a blank id', { patch_id: ' ' }, false, false],
    ['no fingerprint', { expected_before: {} }, false, false],
  ])('readiness alone and in a family with %s', (_, fields, alone, inFamily) => {
    expect(tests.map((isReady) => isReady(contractOf(kind, 'Обед', fields)))).toEqual([alone, inFamily]);
  });
});

test('a hint’s contracts come once each, the single one first, without those that nobody can apply', () => {
  const [lunch, dinner] = [contractOf(STOCK, 'Обед'), contractOf(STOCK, 'Ужин')];
  const hint = {
    inventory_rebuild_contract: dinner,
    inventory_rebuild_contracts: [lunch, null, contractOf(PORTIONS, 'Полдник'), { ...dinner }],
  };
  expect(inventoryTodayRebuildContractsFromHint(hint)).toEqual([dinner, lunch]);
});

// A filled meal_slot beats the title, an empty one falls back on it, and a target with neither
// gives an empty slot.
test.each([
  [{ meal_slot: 'snack', meal_title: 'Обед' }, 'snack'],
  [{ meal_slot: '', title: 'Ужин' }, 'dinner'],
  [{}, ''],
])('the target %j is the slot "%s"', (target, slot) => {
  expect(contractTargetSlot({ target })).toBe(slot);
});

test.each([
  ['its operation’s items', { items: [{ id: 'y', name: 'Гречка', grams: 60 }] }, 'lunch_rebalance_y_0_0'],
  ['else the materialised ones', {}, 'lunch_rebalance_x_0_0'],
])('a contract’s meal is %s', (_, operation, id) => {
  const contract = {
    operations: [
      { op: 'note', items: [] },
      { op: 'replace_meal_items', ...operation },
    ],
    materialized_items: [{ id: 'x', name: 'Рис', grams: 55 }],
  };
  expect(contractRebalancedDraftItems(contract, 'lunch')).toMatchObject([{ id, state: 'planned' }]);
});
