import type { ListContext } from '../list/listState';
import { rowLook, type RowRules } from './rowLook';

const ALLERGY_SWAP = {
  portion_user_id: 'anna',
  member_restriction_editable_by_viewer: true,
  family_item_scope: 'my_family_restriction',
  replacement_reason: 'member_restriction',
  replaced_from_food_id: 'milk',
};
const OAT_DRINK = { item_key: 'oat_drink', sources: [{ portion_user_id: 'anna' }, ALLERGY_SWAP] };

const viewer = (viewerId: string, isStockEditable = false) => ({ viewerId, isStockEditable }) as ListContext;
const CALM: RowRules = {
  mode: 'family',
  context: viewer('head', true),
  savingItemKey: null,
  isAwaitingAmounts: false,
  isEditing: false,
};

test.each<[string, Partial<RowRules>, boolean, boolean]>([
  ['another row is being saved', { savingItemKey: 'rice' }, true, true],
  ['it is being saved', { savingItemKey: 'oat_drink' }, false, false],
  ['the amounts are about to change', { isAwaitingAmounts: true }, false, true],
  ['a replacement is being applied', { isEditing: true }, true, false],
  ['it is in their own list for their own allergy', { mode: 'mine', context: viewer('anna') }, true, true],
  ["it is there for somebody else's allergy", { mode: 'mine', context: viewer('oleg') }, true, false],
  ["they see it in the family's list", { context: viewer('anna') }, true, false],
])('what a member can do with a row when %s', (_, rules, canMark, canOpenActions) => {
  expect(rowLook(OAT_DRINK, { ...CALM, ...rules })).toMatchObject({ canMark, canOpenActions });
});
