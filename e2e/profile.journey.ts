import type { Page } from '@playwright/test';
import { membershipOf } from '@service/world/membership/membership';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const ANNA = 'anna@example.ru';

function profileTab(page: Page) {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  return {
    button,
    field: (name: string) => page.getByRole('textbox', { name, exact: true }),
    choose: (name: string) => page.getByRole('radio', { name }).tap(),
    open: (title: string) => button(new RegExp(`^${title}\\. `)).tap(),
    close: () => button('Вернуться к профилю').tap(),
    async answer(text: string, choice = 'Понятно') {
      const alert = page.getByRole('dialog').filter({ hasText: text }).last();
      await alert.getByRole('button', { name: choice, exact: true }).tap();
    },
  };
}

test('a newcomer gets from the welcome to today’s meals', async ({ app, page, service }) => {
  const { button, field, choose, open, close, answer } = profileTab(page);
  await app.open();
  await page.getByRole('checkbox').first().waitFor();
  for (const consent of await page.getByRole('checkbox').all()) await consent.tap();
  await button('Начать настройку').tap();
  await answer('Соберём профиль по шагам', 'Начать');
  await checkScreen(page, { inSight: [button('Войти по почте →')] });

  await button('Войти по почте →').tap();
  await expect(field('Электронная почта')).toBeFocused();
  await page.keyboard.type(ANNA);
  await button('Получить код').tap();
  await answer('Проверь почту.');
  await expect(field('Код из письма')).toBeFocused();
  await field('Код из письма').fill(service.code(ANNA));
  await button('Подтвердить почту').tap();
  await answer('Аккаунт активирован.');

  await expect(field('ФИО')).toBeFocused();
  await page.keyboard.type('Иванова Анна\n89001234567\n12031990\n');
  await expect(field('Адрес')).toBeFocused();
  await checkScreen(page, { inSight: [button('Сохранить профиль')] });
  await close();
  await open('Моя цель');
  await choose('Похудеть');
  await close();
  await open('Параметры тела');
  await choose('Женский');
  await button('Сохранить профиль').tap();
  await answer('Рост должен быть в диапазоне');
  await expect(field('Рост в сантиметрах')).toBeFocused();
  // Filled at once: a number field selects its text a moment after the focus, and a robot would have begun by then.
  await field('Рост в сантиметрах').fill('168');
  await page.keyboard.press('Enter');
  await expect(field('Стартовый вес в килограммах')).toBeFocused();
  await field('Стартовый вес в килограммах').fill('64,5');
  await checkScreen(page);
  await button('Сохранить профиль').tap();
  await answer('Изменения сохранены', 'Получить персональный план');

  await button('Запустить план на неделю').tap();
  await expect(button('AI план')).toBeVisible();
  await page.getByRole('tab', { name: 'Сегодня' }).tap();
  await expect(page.getByText(/^Завтрак/i).first()).toBeVisible();
  await expect(page.getByText('корректный вес')).toHaveCount(0);
  expect(service.member(ANNA).profile).toMatchObject({
    basic: { weight: 64.5 },
    goal: { goal: 'Похудение' },
  });
});

test('an edit outlasts a visit to the measurements, and a reset plan frees the weight and shows START', async ({
  app,
  page,
}) => {
  const { button, field, open, close, answer } = profileTab(page);
  const weight = field('Стартовый вес в килограммах');
  await app.signInAs('solo');
  await app.open('/plan');
  await expect(button('AI план')).toBeVisible();
  await button('Меню').tap();
  await button(/^Профиль/).tap();
  await expect(page.getByText('Пайщик 101').first()).toBeVisible();

  await open('Параметры тела');
  await expect(weight).not.toBeEditable();
  // Not the 82 kg of the last weekly report.
  await expect(weight).toHaveValue('82.9');
  await field('Рост в сантиметрах').fill('191');
  await button(/^Замеры тела/).tap();
  await button('Назад к параметрам тела').tap();
  await close();
  for (const title of ['Тренировки', 'Исключения']) {
    await open(title);
    await checkScreen(page);
    await close();
  }
  await open('Тренировки');
  await page.getByRole('checkbox', { name: /^1 · / }).tap();
  await expect(page.getByRole('checkbox', { name: /^0 · / })).toBeChecked();
  await close();

  await open('Управление данными');
  await button(/^Системные действия/).tap();
  await checkScreen(page);
  const reset = button(/^Сбросить план к первому дню/);
  const yes = button('Сбросить');
  await reset.tap();
  const { x, y } = (await yes.boundingBox()) ?? { x: 0, y: 0 };
  await button('Отмена').tap();
  await expect(yes).toBeHidden();
  // The second tap of a double tap falls on what has come up under the finger.
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 1000);
  await reset.tap();
  await page.touchscreen.tap(x + 5, y + 5);
  await page.clock.resume();
  await answer('Профиль, членство и аккаунт не удаляются.', 'Сбросить');
  await answer('План сброшен');
  await close();
  await open('Параметры тела');
  await expect(weight).toBeEditable();
  await expect(weight).toHaveValue('82');
  await expect(field('Рост в сантиметрах')).toHaveValue('191');
  await page.getByRole('tab', { name: 'План' }).tap();
  await expect(button('Запустить план на неделю')).toBeVisible();
});

test('an application outlasts new documents and a lost answer, and admission opens the cabinet', async ({
  app,
  page,
  service,
}) => {
  const { button, field, open, answer } = profileTab(page);
  const acceptance = page.getByRole('checkbox', { name: 'Принять все условия' });
  await app.signInAs('guest');
  await app.open('/profile?focus=registration');
  await field('ФИО').fill('Иванова Анна');
  await field('Номер телефона').fill('+7 900 123-45-67');
  await field('Дата рождения').fill('12.03.1990');
  await field('Адрес').fill('Тверь, Мира, 5');
  await acceptance.tap();
  await expect(button('Подтвердить')).toBeEnabled();
  await checkScreen(page);

  await service.control('POST /__control/membership/new-documents');
  await button('Подтвердить').tap();
  await answer('Документы обновились');
  await expect(acceptance).not.toBeChecked();
  await acceptance.tap();
  service.fault('POST /membership/apply', { lose: 'answer' });
  await button('Подтвердить').tap();
  await answer('Не удалось отправить заявку');
  await button('Подтвердить').tap();
  await answer('Заявление принято и ожидает рассмотрения.');
  expect(membershipOf(service.member('guest')).applications).toHaveLength(1);
  await expect(field('ФИО')).not.toBeEditable();
  await expect(field('Дата рождения')).not.toBeEditable();

  const admission = { email: 'guest', state: 'member_active', member_id: '1024' };
  await service.control('POST /__control/membership', admission);
  await app.open('/profile');
  await answer('Соберём профиль по шагам', 'Начать');
  await expect(button('Личные данные и условия. Пайщик 1024')).toBeVisible();
  await open('Управление данными');
  await button(/^Членство/).tap();
  await expect(button('Скопировать номер пайщика 1024')).toBeVisible();
});

test('a change of address waits while the member looks for the code in their mail', async ({
  app,
  page,
  service,
}) => {
  const { button, field, open, answer } = profileTab(page);
  await app.signInAs('solo');
  await app.open('/profile');
  await open('Аккаунт и доступ');
  await button('Сменить почту').tap();
  await field('Новая почта').fill(ANNA);
  await button('Получить код').tap();
  await answer('Проверь почту.');
  await app.toBackground();
  await app.toForeground();
  await field('Код из письма').fill(service.code(ANNA));
  await button('Подтвердить почту').tap();
  await answer('Почта успешно изменена.');
  await expect(page.getByText(ANNA)).toBeVisible();
});
