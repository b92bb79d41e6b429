import type { Locator, Page } from '@playwright/test';
import { emailOf } from '@service/world/accounts';
import { expect, test } from './support/journey';

const ANNA = 'anna@example.ru';
const PERSON = { name: 'Иванова Анна', phone: '+7 900 123-45-67', address: 'Тверь, Мира, 5' };
const AMOUNT = /\d[\d\s]*(,\d+)?/;

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
const pay = (page: Page) => button(page, /^Оплатить\s\d/);

async function answer(page: Page, text: string, choice = 'Понятно') {
  const alert = page.getByRole('dialog').filter({ hasText: text }).last();
  await alert.getByRole('button', { name: choice, exact: true }).tap();
}

/** The first figure behind the words: "Итого с доставкой 3 250 ₽" is 3250. */
async function amountAfter(words: string, place: Locator): Promise<number> {
  const text = await place.filter({ hasText: new RegExp(`${words}\\D*\\d`) }).innerText();
  const [amount = ''] = AMOUNT.exec(text.slice(text.indexOf(words) + words.length)) ?? [];
  return Number(amount.replace(/\s/g, '').replace(',', '.'));
}

/** Everything that is ticked on the item's screen, in the order in which it stands there. */
const choiceOn = (page: Page) =>
  page
    .getByRole('radio', { checked: true })
    .or(page.getByRole('checkbox', { checked: true }))
    .allInnerTexts();

test('what a guest has chosen is what the new member pays for, receives and has as a quota', async ({
  app,
  page,
  service,
}) => {
  const body = page.locator('body');
  const item = page.getByRole('heading', { name: 'Сывороточный протеин со вкусом', level: 1 });
  let choice: string[] = [];
  const expectSameChoice = async () => {
    await expect(item).toBeVisible();
    await expect.poll(() => choiceOn(page)).toEqual(choice);
  };

  /**
   * A returning member finds the item priced anew. For whoever presses within that moment there is a request to wait,
   * so the journey puts it off.
   */
  const putOffReload = () => service.hold('GET /supply/programs/protein_module/items');

  await test.step('a guest chooses', async () => {
    await app.open();
    await page.getByRole('checkbox').first().waitFor();
    for (const consent of await page.getByRole('checkbox').all()) await consent.tap();
    await button(page, 'Начать настройку').tap();
    await answer(page, 'Соберём профиль по шагам', 'Начать');
    await page.getByRole('tab', { name: 'Снабжение' }).tap();
    await button(page, /^Белковый модуль/).tap();
    await button(page, /^Выбрать вкус.*Сывороточный протеин/).tap();
    await page.getByRole('radio', { name: 'Ваниль', exact: true }).tap();
    await page.getByRole('radio', { name: 'Выбрать уровень M,' }).tap();
    await page.getByRole('radio', { name: /^Банковская карта/ }).tap();
    await page.getByRole('checkbox', { name: /^Да, подтверждаю участие/ }).tap();
    choice = await choiceOn(page);
    expect(choice).toHaveLength(4);
  });

  await test.step('signs in', async () => {
    await button(page, 'Войдите, чтобы продолжить').tap();
    await button(page, 'Войти').tap();
    await button(page, 'Назад').tap();
    await expectSameChoice();
    await button(page, 'Войдите, чтобы продолжить').tap();
    await button(page, 'Войти').tap();
    await field(page, 'Email').fill(emailOf(ANNA));
    await button(page, 'Получить код').tap();
    await answer(page, 'Проверь почту.');
    await field(page, 'Код из письма').fill(service.code(ANNA));
    await button(page, 'Войти').tap();
    await answer(page, 'Вход выполнен.');
    await expectSameChoice();
  });

  await test.step('applies, and is admitted while the phone is in the pocket', async () => {
    await button(page, 'Оплата доступна после полной регистрации').tap();
    await field(page, 'ФИО').fill(PERSON.name);
    await field(page, 'Номер телефона').fill(PERSON.phone);
    await field(page, 'Дата рождения').fill('12.03.1990');
    await field(page, 'Адрес').fill(PERSON.address);
    await page.getByRole('checkbox', { name: 'Принять все условия' }).tap();
    // The footer grows as soon as nobody types, and would come under the finger.
    await expect(button(page, 'К обзору профиля')).toBeVisible();
    await button(page, 'Подтвердить').tap();
    await answer(page, 'Заявление принято');
    await button(page, 'Вернуться к профилю').tap();
    await button(page, 'Назад').tap();
    await expectSameChoice();

    await app.toBackground();
    await service.control('POST /__control/membership', { email: ANNA, state: 'member_active' });
    await app.toForeground();
    await expect(button(page, 'Выберите ПВЗ')).toBeVisible();
    await expectSameChoice();
  });

  let reload: ReturnType<typeof putOffReload>;
  await test.step('picks a point on the map', async () => {
    await button(page, 'Выбрать ПВЗ 5Post').tap();
    const point = page.frameLocator('iframe').getByRole('button', { name: /Постамат на Лесной/ });
    await expect(point).toBeVisible();
    await point.tap();
    reload = putOffReload();
    await button(page, 'Выбрать этот ПВЗ').tap();
    const applied = page.getByRole('radio', { name: 'Применить доставку 5Post к оплате' });
    await expect(applied).toBeChecked();
    choice.splice(2, 0, await applied.innerText());
    await expectSameChoice();
  });

  const join = button(page, /^Подключиться к модулю • \d/);
  const price = await amountAfter('Подключиться к модулю', join);

  const total = () => amountAfter('Итого с доставкой', body);
  const { fee, discounted } = await test.step('orders with a code', async () => {
    await join.tap();
    await expect.poll(total).toBe(price);
    reload.release();
    reload = putOffReload();
    await button(page, 'Назад').tap();
    await expectSameChoice();
    await join.tap();
    await expect(field(page, 'ФИО получателя')).toHaveValue(PERSON.name);
    reload.release();

    await expect(field(page, 'Номер телефона получателя')).toHaveValue(PERSON.phone);
    await expect.poll(total).toBe(price);
    const fee = await amountAfter('Доставка:', body);
    await field(page, 'Промокод').fill('velmo10');
    await button(page, 'Продолжить').tap();
    await expect(pay(page)).toBeVisible();
    const discounted = await total();
    expect(discounted).toBe(price - (await amountAfter('Льготы и скидки:', body)));
    expect(discounted).toBeLessThan(price);
    expect(await amountAfter('Оплатить', pay(page))).toBe(discounted);
    return { fee, discounted };
  });

  await test.step('pays', async () => {
    await page.getByRole('checkbox', { name: 'Принимаю условия участия' }).tap();
    const opening = page.waitForEvent('popup');
    await pay(page).tap();
    const bank = await opening;
    await app.toBackground();
    expect(await amountAfter('Учебный банк', bank.locator('body'))).toBe(discounted);
    await bank.getByRole('button', { name: 'Оплатить', exact: true }).click();
    await expect(bank).toHaveURL(/payment-result/);
    await bank.close();
    await app.toForeground();
    await expect(page.getByText('Ваш заказ принят')).toBeVisible();
    expect(await total()).toBe(discounted);
  });

  await test.step('finds the parcel, the payment and the quota', async () => {
    await button(page, 'Мои доставки').tap();
    const parcel = page.getByText(/Источник: Сывороточный протеин со вкусом/);
    await expect(parcel).toContainText(/Уровень: M\s+Вкус: Ваниль/);
    expect((await amountAfter('Целевой взнос:', parcel)) + fee).toBe(price);
    await expect(page.getByText(`Получатель: ${PERSON.name}`)).toBeVisible();
    await button(page, 'Назад').tap();
    await expect(page).toHaveURL('/supply');

    await button(page, 'Меню').tap();
    await button(page, /^Мои подключения/).tap();
    await button(page, /^История участия/).tap();
    await expect(page.getByText('Банковское подтверждение платежа')).toBeVisible();
    expect(await amountAfter('Банковское подтверждение платежа', body)).toBe(discounted);
    await button(page, 'Назад').tap();
    await expect(page).toHaveURL('/more/connections');
    await button(page, 'Назад').tap();
    await expect(page).toHaveURL('/supply');

    await button(page, /^Белковый модуль/).tap();
    await expect(page.getByText('Текущая квота')).toBeVisible();
    const leftKg = await amountAfter('остаток', body);
    // No screen leads to the list of quotas.
    await app.open('/more/quotas');
    await expect(page.getByText(/^Остаток:.*г$/)).toBeVisible();
    expect((await amountAfter('Остаток:', body)) / 1000).toBeCloseTo(leftKg, 1);
  });
});
