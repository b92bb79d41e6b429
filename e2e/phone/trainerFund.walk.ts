/*
 * Fills in a return from the share fund, looks it over, steps back to the form and then sends it.
 */
import { test } from './support/walk';

test('a member looks over a return from the share fund, and goes back to change it', async ({ phone }) => {
  await phone.signInAs('trainer');
  phone.open('/more/coaching-fund');
  await phone.tap(/^Забрать паевой взнос$/);
  for (const [label, text] of [
    [/^Сумма возврата/, '100'],
    [/^ФИО получателя/, 'Иванова Анна'],
    [/^Номер счёта/, '40817 810 0 9991 0004312'],
    [/^Банк получателя/, 'Учебный банк'],
    [/^БИК/, '044525225'],
    [/^Корреспондентский счёт/, '30101810400000000225'],
    [/^ИНН банка/, '7707083893'],
  ] as const) {
    await phone.type(label, text);
  }
  await phone.tap(/^Проверить сумму и реквизиты$/);
  await phone.sees(/^К возврату: 100,00/);
  await phone.back();
  await phone.settle();
  // Nothing is typed again after the step back, so the form must have kept all seven fields to get
  // past this button twice.
  await phone.tap(/^Проверить сумму и реквизиты$/);
  await phone.tap(/^Подтвердить заявку на возврат$/);
  await phone.sees(/^100,00.* · Заявка принята$/);
});
