/*
 * A guest chooses a flavour and a size, signs in, registers, picks a delivery point, pays with a
 * promo code and finds the parcel, the payment and the quota afterwards. The chosen option is
 * captured once and compared after each detour, which shows that it needn't be made again. Amounts
 * are read from the screens and checked against each other, so no price is written down here.
 */
import type { Phone } from './support/createPhone';
import { expect, test } from './support/walk';

const ANNA = 'anna@example.ru';

/** The first figure behind the words: "Итого с доставкой 3 250 ₽" is 3250. */
async function amountAfter(phone: Phone, words: string): Promise<number> {
  // Skips to the first digit after the words and reads on through digits and spaces, with an
  // optional decimal part, until something like ₽ ends the figure. "Оплатить 2 925,50 ₽" becomes
  // 2925.5.
  const amount = new RegExp(`${words}\\D*(\\d[\\d\\s]*(,\\d+)?)`);
  // The figure may still be loading, so its appearance is awaited before it is read.
  await expect.poll(() => phone.texts().join(' ')).toMatch(amount);
  const [, digits = ''] = amount.exec(phone.texts().join(' ')) ?? [];
  return Number(digits.replace(/\s/g, '').replace(',', '.'));
}

test('a guest’s choice becomes a paid parcel and a quota, and nothing is asked for twice', async ({
  phone,
  service,
}) => {
  // The heading of the chosen option and the five texts after it. It is empty while the heading is
  // off the screen, so polling it also waits for the page to come back.
  const choice = () => {
    const texts = phone.texts();
    const start = texts.indexOf('Выбранный вариант');
    return start < 0 ? [] : texts.slice(start, start + 6);
  };
  phone.open();
  for (const consent of [/^Принимаю .*оглашени/, /^Принимаю .*олитик/, /^Принимаю .*бета/])
    await phone.tap(consent);
  await phone.tap(/Начать настройку/);
  await phone.tap(/^Начать$/);
  await phone.tap(/^Снабжение/);
  await phone.tap(/^Белковый модуль/);
  await phone.tap(/^Выбрать вкус.*Сывороточный протеин/);
  await phone.tap(/^Ваниль$/);
  await phone.tap(/^Выбрать уровень M, [\d\s]+г$/);
  await phone.tap(/^Да, подтверждаю участие/);
  await expect.poll(choice).toContain('Ваниль');
  // Taken only after the flavour has appeared, since a copy made too early would spoil each later
  // comparison.
  const chosen = choice();

  await phone.tap(/^Войдите, чтобы продолжить$/);
  await phone.tap(/^Войти$/);
  await phone.enterEmailAndCode(ANNA);
  // Signing in must bring the member back to the same option.
  await expect.poll(choice).toEqual(chosen);

  await phone.tap(/^Оплата доступна после полной регистрации$/);
  await phone.type(/^ФИО$/, 'Иванова Анна');
  await phone.type(/^Номер телефона$/, '89001234567');
  await phone.type(/^Дата рождения$/, '12.03.1990');
  await phone.type(/^Адрес$/, 'Тверь, Мира, 5');
  await phone.tap(/^Принять все условия$/);
  await phone.tap(/^Подтвердить$/);
  await phone.tap(/^Понятно$/);
  // The membership becomes active on the service's side while the app is still open, and the way
  // back has to pick that up.
  await service.control('POST /__control/membership', { email: ANNA, state: 'member_active' });
  await phone.back();
  await phone.sees(/^Профиль$/);
  await phone.back();
  await expect.poll(choice).toEqual(chosen);

  await phone.tap(/^Выбрать ПВЗ 5Post$/);
  await phone.type(/^Город$/, 'Примерск');
  await phone.tap(/^Примерск/);
  await phone.tap(/^Применить сейчас$/);
  await phone.tap(/Постамат на Лесной/);
  await phone.tap(/^Выбрать этот ПВЗ$/);
  const price = await amountAfter(phone, 'Подключиться к модулю');
  expect(choice()).toEqual(chosen);
  // The rules are still accepted, and the recipient is the person who has applied.
  await phone.tap(/^Подключиться к модулю • \d/);
  expect(await amountAfter(phone, 'Итого с доставкой')).toBe(price);
  await phone.type(/^Промокод$/, 'VELMO10');
  await phone.tap(/^Продолжить$/);
  const discounted = await amountAfter(phone, 'Оплатить');
  // If the price is 3 250 and the discount 325, the button must ask for 2 925.
  expect(discounted).toBe(price - (await amountAfter(phone, 'Льготы и скидки:')));

  await phone.tap(/^Принимаю условия участия$/);
  await phone.tap(/^Оплатить \d/);
  await phone.settle();
  // The payment has to exist before it can be marked as paid, hence the wait above.
  await service.control('POST /__control/supply/payment', { email: ANNA, status: 'paid' });
  await phone.tap(/^Проверить оплату$/);
  await phone.tap(/^Мои доставки$/);
  await phone.sees(/Получатель: Иванова Анна/);
  await phone.back();
  await phone.sees(/^Снабжение$/);

  await phone.tap(/^Меню/);
  await phone.tap(/^Мои подключения/);
  await phone.tap(/^История участия/);
  // The history must show the sum after the discount, not the full price.
  expect(await amountAfter(phone, 'Банковское подтверждение платежа')).toBe(discounted);
  await phone.back();
  await phone.sees(/^Мои подключения$/);
  await phone.back();
  await phone.tap(/^Белковый модуль/);
  const leftKg = await amountAfter(phone, 'остаток');
  // No screen leads to the list of quotas.
  phone.open('/more/quotas');
  // One page counts in grams and the other in kilograms. A difference below 0.05 kg is accepted as
  // rounding: 1 840 g agrees with 1.8 kg.
  expect((await amountAfter(phone, 'Остаток:')) / 1000).toBeCloseTo(leftKg, 1);
});
