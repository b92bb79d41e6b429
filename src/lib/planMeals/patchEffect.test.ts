import { mealPatch } from '../mutationOutbox/mutations.fixture';
import { planMealPatchEffectFromContract as effectOf } from './patchEffect';

const patch = mealPatch();
const at = (target: object) => ({ target: { ...patch.target, ...target } });

test("an effect keeps one copy of the patch's items, apart from the screen's, and only what it needs", () => {
  const { target } = at({ ymd: '2025-03-04T00:00', slot: 'lunch', meal_title: 'Обед', recipe_id: 'plov' });
  const totals = { kcal: 156, p: 4, f: 0, c: 34 };
  const operations = [{ ...patch.operations[0], meal_totals: totals }];
  const effect = effectOf({ ...patch, target, operations, meal_title: 'Плов', apply_gate: { blockers: [] } });

  const place = { week_key: '2025-03-03', week_index: 2, day_index: 1, meal_index: 1 };
  expect(effect).toEqual({
    effect: 'plan_meal_patch',
    target: 'plan_meal',
    entity_key: 'plan:personal:2025-03-03:1:1',
    plan_scope: 'personal',
    ...place,
    ymd: '2025-03-04',
    meal_slot: 'lunch',
    meal_title: 'Обед',
    patch_contract: {
      ...patch,
      ...place,
      target,
      meal_title: 'Плов',
      recipe_id: 'plov',
      recipe_title: null,
      idempotency_key: null,
      target_fingerprint: null,
      operations: [{ op: 'replace_meal_items', meal_totals: totals }],
      macro_delta: {},
    },
  });
  expect(effect.patch_contract.materialized_items[0]).not.toBe(patch.materialized_items[0]);
});

test("a family's effect is keyed by the family", () => {
  expect(effectOf(patch, 'family', 'fam_1').entity_key).toBe('plan:family:fam_1:2025-03-03:1:1');
  expect(effectOf(patch, 'family').entity_key).toBe('plan:family:unknown:2025-03-03:1:1');
});

test('the last places and the shortest fingerprint pass, and a null index is the first', () => {
  const last = { week_index: 520, day_index: 6, meal_index: 24 };
  expect(effectOf({ ...patch, ...at(last), expected_before: { fingerprint: '12345678' } })).toMatchObject(
    last,
  );
  expect(effectOf({ ...patch, ...at({ day_index: null, meal_index: '3' }) })).toMatchObject({
    day_index: 0,
    meal_index: 3,
  });
});

test.each([
  ['identity_invalid', { patch_id: ' ' }],
  ['identity_invalid', { patch_kind: null }],
  ['identity_invalid', { expected_before: { fingerprint: '1234567 ' } }],
  ['identity_invalid', at({ week_key: '', day_index: 7 })],
  ['target_invalid', at({ week_index: 521 })],
  ['target_invalid', at({ day_index: 7 })],
  ['target_invalid', at({ day_index: undefined })],
  ['target_invalid', at({ meal_index: 25 })],
  ['target_invalid', at({ meal_index: 0.5 })],
  ['operation_invalid', { operations: [] }],
  ['operation_invalid', { operations: [...patch.operations, { op: 'add_item' }] }],
  ['materialized_items_required', { materialized_items: [] }],
  ['not_json', { macro_delta: { kcal: BigInt(1) } }],
])('a patch is refused as %s (%#)', (reason, fields) => {
  expect(() => effectOf({ ...patch, ...fields })).toThrow(`plan_mutation_contract_${reason}`);
});
