import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import {
  FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT,
  getFamilyNutritionMyShoppingListWeek,
  getFamilyNutritionShoppingListWeek,
} from '../family/familyShoppingClient';
import { readRecords } from '../read';
import { accountKeyOf } from '../session/accountKey';
import { getNutritionShoppingListWeek } from '../shopping/shoppingListClient';
import { shoppingItemKey } from '../shopping/shoppingWeek';
import { applyAcknowledgedShoppingPurchaseToCanonical } from './acknowledgedPurchase';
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
  const query = {
    accountId: accountKeyOf(session),
    userId: session.user_id,
    context,
    mode,
    familyId: 'fam_1',
  };
  const week = await load();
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
