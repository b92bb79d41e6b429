import { offerPatch } from '@testing/planOffers';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { setFamilyNutritionShoppingListItemPurchased } from '../family/familyShoppingClient';
import { familyPurchase, personalPurchase } from '../mutationOutbox/mutations.fixture';
import { retryAfterMs } from '../mutationOutbox/thrownError';
import { applyRecipePatchToPlan } from '../planMeals/patchApplyClient';
import { setNutritionShoppingListItemPurchased } from '../shopping/shoppingListClient';

test.each([
  [{ detail: { retry_after_ms: 2500 } }, '60', 2500],
  [{ retry_after_ms: 700 }, '', 700],
  [{}, '60', 60_000],
  [{}, '0', null],
  [{ retry_after_ms: -1 }, 'Wed, 11 Mar 2026 10:00:00 GMT', null],
])('a refusal with %j and Retry-After %p asks the outbox to wait %p ms', async (body, header, waitMs) => {
  const service = startService();
  await signIn(service);
  const dish = await offerPatch(service, { kind: 'dish' });
  const refusal = { status: 429, body, headers: { 'Retry-After': header } };
  service.fault('PUT /', { ...refusal, times: 2 });
  service.fault('POST /plan', refusal);

  const writes = [
    setNutritionShoppingListItemPurchased(personalPurchase().payload),
    setFamilyNutritionShoppingListItemPurchased(familyPurchase().payload),
    applyRecipePatchToPlan(dish.payload),
  ];
  expect(await Promise.all(writes.map((write) => write.catch(retryAfterMs)))).toEqual([
    waitMs,
    waitMs,
    waitMs,
  ]);
});
