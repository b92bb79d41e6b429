import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const RETURN = 'POST /coaching/share/returns';
const SAVE_BANK = 'POST /coaching/share/bank-profile';

const DETAILS = {
  'ФИО получателя': 'Иванова Анна Петровна',
  'Номер счёта — 20 цифр': '40817810099910004312',
  'Банк получателя': 'Учебный банк',
  'БИК — 9 цифр': '044525225',
  'Корреспондентский счёт — 20 цифр': '30101810400000000225',
  'ИНН банка — 10 цифр': '7707083893',
};

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const idsOf = (attempts: { body: unknown }[]) =>
  attempts.map(({ body }) => (body as { request_id: string }).request_id);

test('a return filled in from the bank’s app, whose answer is lost, is asked for once', async ({
  app,
  page,
  service,
}) => {
  await service.control('POST /__control/coaching/fund', { email: 'trainer', balance_minor: 25_000 });
  await app.signInAs('trainer');
  await app.open('/more/coaching-fund');
  await button(page, 'Забрать паевой взнос').tap();
  const amount = page.getByLabel('Сумма возврата, ₽');
  const check = button(page, 'Проверить сумму и реквизиты');
  await amount.fill('99,99');
  for (const [label, text] of Object.entries(DETAILS)) {
    if (label === 'Номер счёта — 20 цифр') {
      await app.toBackground();
      await expect(amount).toHaveCount(0);
      await app.toForeground();
      // As the bank's app shows it.
      await page.getByLabel(label).fill('40817 810 0 9991 0004312');
    } else {
      await page.getByLabel(label).fill(text);
    }
  }
  await expect(check).toBeDisabled();
  await amount.fill('250,01');
  await expect(check).toBeDisabled();
  await amount.fill('100');
  await check.tap();
  await expect(page.getByText(`Номер счёта — 20 цифр: ${DETAILS['Номер счёта — 20 цифр']}`)).toBeVisible();
  await checkScreen(page, { inSight: [page.getByText('К возврату: 100,00 ₽')] });

  service.fault(RETURN, { lose: 'answer' });
  await button(page, 'Подтвердить заявку на возврат').tap();
  await expect(page.getByRole('heading', { name: 'Проверка отправленной заявки' })).toBeVisible();
  await app.close();
  await app.open('/more/coaching-fund');
  await expect(page.getByText('К возврату: 100,00 ₽')).toBeVisible();
  await button(page, 'Проверить отправку').tap();

  await expect(page.getByText('В пае: 250,00 ₽ · В заявках: 100,00 ₽')).toBeVisible();
  await expect(page.getByText('100,00 ₽ · Заявка принята')).toHaveCount(1);
  await expect(button(page, 'Забрать паевой взнос')).toBeEnabled();
  const [lost, repeated] = idsOf(service.attempts(RETURN));
  expect(repeated).toBe(lost);
});

test('saved bank details fill in the next return', async ({ app, page, service }) => {
  await app.signInAs('trainer');
  await app.open('/more/research');
  await button(page, '▸ Реквизиты вашего счета для пополнения').tap();
  for (const [label, text] of Object.entries(DETAILS)) await page.getByLabel(label).fill(text);
  await checkScreen(page);
  service.fault(SAVE_BANK, { lose: 'answer' });
  await button(page, 'Сохранить реквизиты').tap();
  await button(page, 'Проверить сохранение').tap();
  await expect(button(page, '▸ Реквизиты вашего счета для пополнения')).toBeVisible();
  const [lost, repeated] = idsOf(service.attempts(SAVE_BANK));
  expect(repeated).toBe(lost);

  await app.open('/more/coaching-fund');
  await button(page, 'Забрать паевой взнос').tap();
  await expect(page.getByLabel('ФИО получателя')).toHaveValue(DETAILS['ФИО получателя']);
  await page.getByLabel('Сумма возврата, ₽').fill('23850,50');
  await expect(button(page, 'Проверить сумму и реквизиты')).toBeEnabled();
});
