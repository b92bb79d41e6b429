/*
 * Runs lists as the test service sends them through the store, to show that their real shape is
 * accepted and takes a mark. The first test loads each kind of list, keeps it, marks one row and
 * reads it back. The second breaks off a write between the list and the index, then sends a
 * confirmed mark down the path the outbox uses.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import {
  FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT,
  getFamilyNutritionMyShoppingListWeek,
  getFamilyNutritionShoppingListWeek,
} from '../family/familyShoppingClient';
import { personalPurchase } from '../mutationOutbox/mutations.fixture';
import type { MutationOperation } from '../mutationOutbox/operation';
import { readRecords } from '../read';
import { accountKeyOf } from '../session/accountKey';
import { getNutritionShoppingListWeek } from '../shopping/shoppingListClient';
import { shoppingItemKey } from '../shopping/shoppingWeek';
import { applyAcknowledgedShoppingPurchaseToCanonical } from './acknowledgedPurchase';
import { keepAcknowledgedPurchase } from './keepAcknowledgedPurchases';
import { INDEX_KEY } from './listIndex';
import {
  readShoppingListSnapshot,
  updateShoppingListSnapshots,
  writeShoppingListSnapshot,
} from './shoppingListStore';

const compact = { response_contract: FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT };

test.each([
  ['personal', 'mine', 'solo', () => getNutritionShoppingListWeek({ user_id: 'usr_solo', weight_kg: 82 })],
  ['family', 'family', 'family2', () => getFamilyNutritionShoppingListWeek(compact)],
  ['family_member', 'mine', 'family2', () => getFamilyNutritionMyShoppingListWeek()],
] as const)("the service's %s list is kept and takes a confirmed mark", async (context, mode, who, load) => {
  const session = await signIn(startService(), who);
  // The family is named for the personal list too, where the scope drops it.
  const query = {
    accountId: accountKeyOf(session),
    userId: session.user_id,
    context,
    mode,
    familyId: 'fam_1',
  };
  const week = await load();
  // Taken from the groups, because the compact family list has its rows there and leaves `items`
  // empty.
  const [row = {}] = readRecords(readRecords(week?.groups)[0]?.items);
  const mark = { weekKey: String(week?.week_key), itemKey: shoppingItemKey(row), isPurchased: true };

  expect(await writeShoppingListSnapshot({ query, data: week })).toBe(true);
  await updateShoppingListSnapshots(
    () => true,
    (data) => applyAcknowledgedShoppingPurchaseToCanonical({ data, ...mark }),
  );
  const updated = await readShoppingListSnapshot(query);

  expect(updated?.data.purchased_summary).toMatchObject({ purchased_count: 1 });
});

test("a new week's list takes a confirmed mark, though a kill has left the week before in the index", async () => {
  const { user_id } = await signIn(startService());
  const query = { accountId: 'acc_solo', userId: user_id, context: 'personal', mode: 'mine' } as const;
  const week = await getNutritionShoppingListWeek({ user_id, weight_kg: 82 });
  await writeShoppingListSnapshot({ query, data: { ...week, week_key: '2020-01-06' } });
  // A list's text is written before the index. Failing the index write therefore leaves the new
  // week's text under a key whose entry still says 2020-01-06.
  disk.before = ({ kind, keys }) => {
    if (kind === 'set' && keys.includes(INDEX_KEY)) throw new Error('killed');
  };
  await expect(writeShoppingListSnapshot({ query, data: week })).rejects.toThrow('killed');
  disk.before = () => {};

  const [row = {}] = readRecords(week.items);
  // Serves as both the operation's payload and the service's answer, so the two agree in owner,
  // week, item and state, as a confirmation must.
  const mark = { user_id, week_key: week.week_key, item_key: shoppingItemKey(row), is_purchased: true };
  const operation = { ...personalPurchase(mark.item_key, true), actor: { user_id }, payload: mark };
  await keepAcknowledgedPurchase(operation as unknown as MutationOperation, { ok: true, ...mark });

  // The mark arrives because the list's own week is compared. Choosing lists by the week in the
  // index would have missed this one.
  expect((await readShoppingListSnapshot(query))?.data.purchased_summary).toMatchObject({
    purchased_count: 1,
  });
});
