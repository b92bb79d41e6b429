/*
 * Pays for a supply order on the confirmation screen, once with a slow bank and once with a promo
 * code and a browser that refuses new tabs. Both journeys start signed in as the same member and
 * open the same order. The first follows the payment on to delivery, history and quotas and ends
 * with the service's payment record. The second changes the delivery fee between the price shown
 * and the tap to pay, so the new total has to be accepted first.
 */
import type { Page } from '@playwright/test';
import { SECOND_MS } from '@/lib/clock';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const ORDER = '/supply/confirm?enrollmentId=enr_solo_ozon';

const code = (page: Page) => page.getByRole('textbox', { name: 'Промокод' });
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test.beforeEach(({ app }) => app.signInAs('solo'));

test('a member names the recipient, pays, and is taken to the shipments although the bank is slow', async ({
  app,
  page,
  service,
}) => {
  // The bank's report comes 12 seconds late, which leaves time to return to the app and tap pay
  // again before the result is known.
  await service.control('POST /__control/bank', { reports_after_s: 12 });
  await app.open('/supply/protein_module');
  await expect(page.getByText('Доступный максимум')).toBeVisible();
  await app.open(ORDER);
  await expect(page.getByLabel('ФИО получателя')).toHaveValue('Алексей');
  await checkScreen(page, { inSight: [page.getByText('3190 ₽'), button(page, 'Оплатить')] });
  // One number in three forms: typed with a leading 8, shown as +7 999 123-45-67 on return, and
  // listed as +79991234567 with the delivery.
  await page.getByLabel('Номер телефона получателя').fill('8 999 123-45-67');

  const opening = page.waitForEvent('popup');
  await button(page, 'Оплатить').tap();
  const bank = await opening;
  await app.toBackground();
  await button(bank, 'Оплатить').click();
  await expect(bank.getByText('Оплата прошла успешно')).toBeVisible();
  await checkScreen(bank, { inSight: [button(bank, 'Закрыть')] });
  await bank.close();
  await app.toForeground();

  // Paying again while the first result is pending opens the bank once more. That tab is closed
  // unused, and the payment list at the end must still hold a single entry.
  const repeat = page.waitForEvent('popup');
  await button(page, 'Оплатить').tap();
  await (await repeat).close();
  await expect(page.getByLabel('Номер телефона получателя')).toHaveValue('+7 999 123-45-67');
  // 17 seconds is past the bank's delay of 12, with 5 to spare for the screen to find out and move
  // on.
  await app.passTime(17 * SECOND_MS);
  await expect(page).toHaveURL('/more/delivery');

  await expect(page.getByText('+79991234567')).toBeVisible();
  await app.open('/more/history');
  await expect(page.getByText(/^3\s190\s₽$/)).toBeVisible();
  await app.open('/more/quotas');
  await expect(page.getByText('Белковый модуль')).toBeVisible();
  await app.open('/supply/protein_module');
  await expect(page.getByText('Текущая квота')).toBeVisible();

  const { payments } = await service.control('GET /__control/world?email=solo@velmolab.example');
  // Amounts are kept in hundredths, so 3190 ₽ is 319 000.
  expect(payments).toMatchObject([{ status: 'paid', amount_minor: 319_000 }]);
});

test('a dearer delivery is agreed to once, with a new discount, and a browser that blocks tabs still gets to the bank', async ({
  page,
  app,
  service,
}) => {
  await app.open(ORDER);
  await code(page).fill('velmo10');
  // A code that is typed but not applied blocks payment, so nobody pays the full price believing
  // the discount counts.
  await expect(button(page, 'Оплатить')).toBeDisabled();
  await button(page, 'Применить промокод').tap();
  await expect(page.getByText('2 890 ₽')).toBeVisible();
  // Emptying the field does not take an applied discount away: the total stays at 2 890 ₽ and
  // removal has a button of its own.
  await code(page).fill('');
  await expect(button(page, 'Убрать промокод')).toBeVisible();
  await checkScreen(page, { inSight: [page.getByText('2 890 ₽')] });
  await code(page).fill('VELMO10');

  await service.control('POST /__control/supply/delivery-fee', { carrier_code: 'ozon', fee_rub: 290 });
  // Returning null is how window.open reports a blocked popup. The void keeps evaluate from trying
  // to hand the function back. The bank is then expected in this same tab, so the next steps use
  // page.
  await page.evaluate(() => void (window.open = () => null));
  await button(page, 'Оплатить').tap();
  // The new total is part of the button's name: 2990 ₽, 100 more than the 2 890 shown before.
  // Exact matching keeps it apart from the plain pay button.
  await button(page, 'Оплатить 2990 ₽').tap();
  await expect(page.getByText(/^2\s990,00\s₽$/)).toBeVisible();
  await button(page, 'Оплатить').click();
  await button(page, 'Закрыть').tap();
  await expect(page).toHaveURL('/supply');
  await app.open(ORDER);
  await expect(page.getByText('Участие активно', { exact: true })).toBeVisible();
  await checkScreen(page, { inSight: [page.getByText('СТАТУС УЧАСТИЯ')] });
});
