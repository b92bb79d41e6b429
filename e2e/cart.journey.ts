/*
 * Takes a cart order through preparation, payment in a bank popup and cancellation, with answers
 * or requests lost on the way. The journeys share one order address and one command endpoint, and
 * faults are aimed at a single kind of command by a piece of its body. What the member sees is
 * checked on screen. For the paid order, the service's own records are read as well, to show that
 * the retry made no second order or payment.
 */
import type { Page } from '@playwright/test';
import { emailOf } from '@service/world/accounts';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const ORDER = '/supply/confirm?enrollmentId=enr_solo_fivepost';
const COMMAND = 'POST /supply/cart/command';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
/**
 * The match is exact because "1 шт." is also part of "11 шт.".
 */
const quantity = (page: Page, count: number) => page.getByText(`${count} шт.`, { exact: true });

/**
 * Needs an order that is already prepared, since only then is there a pay button to tap. It
 * resolves to the bank's page, which the caller has to close.
 */
async function goToBank(page: Page) {
  await page.getByRole('checkbox', { name: 'Принимаю условия участия' }).tap();
  // Left without await on purpose: the listener must exist before the tap that opens the popup,
  // and awaiting it here would block that tap for good.
  const popup = page.waitForEvent('popup');
  await button(page, /^Оплатить/).tap();
  return popup;
}

test('an order of two whose making was cut off is continued after a restart, and paid once', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await app.open(ORDER);
  await expect(button(page, 'Продолжить')).toBeEnabled();
  await checkScreen(page, { inSight: [quantity(page, 1), button(page, 'Продолжить')] });
  await button(page, 'Увеличить количество').tap();
  await expect(page.getByText('6 250 ₽')).toBeVisible();

  // Must be set before the tap that sends the command. Only commands whose body contains "create"
  // are hit, so the others of the same endpoint still get through.
  service.fault(COMMAND, { body_has: '"create"', lose: 'answer' });
  await button(page, 'Продолжить').tap();
  await expect(page.getByRole('alert')).toBeVisible();
  await app.close();
  await app.open(ORDER);
  // The quantity of two survives the restart although the member never saw the order confirmed.
  await expect(quantity(page, 2)).toBeVisible();
  await button(page, 'Повторить подготовку').tap();
  await expect(button(page, /^Оплатить/)).toBeVisible();
  await checkScreen(page, { inSight: [quantity(page, 2), button(page, /^Оплатить/)] });

  const bank = await goToBank(page);
  await app.toBackground();
  await bank.getByRole('button', { name: 'Оплатить', exact: true }).click();
  await expect(bank).toHaveURL(/payment-result/);
  await bank.close();
  await app.toForeground();
  await expect(page.getByText('Ваш заказ принят')).toBeVisible();
  const world = await service.control(`GET /__control/world?email=${emailOf('solo')}`);
  // An array given to toMatchObject must match in length too, so a duplicate order or payment
  // would fail here. The amount is in hundredths: 6 250 ₽ is 625 000.
  expect(world.cart_orders).toMatchObject([{ quantity: 2, payment_status: 'paid' }]);
  expect(world.payments).toMatchObject([{ amount_minor: 625_000, status: 'paid' }]);
  await button(page, 'Мои доставки').tap();
  await expect(page).toHaveURL(/\/more\/delivery/);
});

test('an order is cancelled at the pace of the bank, and then quantity and recipient are free again', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await app.open(ORDER);
  await button(page, 'Продолжить').tap();
  await (await goToBank(page)).close();
  // The bank now reports only after 60 seconds. The first attempt to cancel therefore ends in a
  // request to check later, with the quantity still locked, and the second succeeds once 60 000 ms
  // have passed.
  await service.control('POST /__control/bank', { reports_after_s: 60 });

  await button(page, 'Отменить оформление').tap();
  await expect(page.getByText('Проверяем отмену оплаты. Повторите проверку немного позже.')).toBeVisible();
  await expect(button(page, 'Увеличить количество')).toBeDisabled();
  await app.passTime(60_000);
  await button(page, 'Отменить оформление').tap();
  await expect(button(page, 'Увеличить количество')).toBeEnabled();
  // The recipient's phone is expected to be filled in still, so only the name has to be entered
  // before going on.
  await expect(page.getByRole('textbox', { name: 'Номер телефона получателя' })).toHaveValue(/\d{2}$/);
  await page.getByRole('textbox', { name: 'ФИО получателя' }).fill('Мария Смирнова');
  await expect(button(page, 'Продолжить')).toBeEnabled();
});

test('an order whose cart could not be found leads back to it', async ({ app, page, service }) => {
  await app.signInAs('solo');
  await app.open(ORDER);
  await button(page, 'Продолжить').tap();
  await expect(button(page, /^Оплатить/)).toBeVisible();

  // Set after the order is prepared, so that the loss hits the reopened screen, which then has to
  // offer preparation again.
  service.fault(COMMAND, { body_has: '"context"', lose: 'request' });
  await app.open(ORDER);
  await button(page, 'Оплатить').tap();
  await expect(page.getByText('Платёж уже подготавливается. Подождите несколько секунд.')).toBeVisible();
  await button(page, 'Понятно').tap();
  await expect(button(page, 'Повторить подготовку')).toBeEnabled();
});
