import type { Page } from '@playwright/test';
import { notifyInApp } from '@service/routes/inAppNotices';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).last();

const SUPPLY_ITEM = '/supply/protein_module/item/whey_flavored_protein?flavorMode=flavored&selectedTierId=m';

test.beforeEach(({ app }) => app.signInAs('solo'));

test('a member corrects their data, reads a notice, and closes the membership', async ({
  app,
  page,
  service,
}) => {
  await service.control('POST /__control/notices', {
    email: 'solo',
    title: 'Общее собрание',
    message: 'Ждём вас в субботу.',
    is_active: false,
  });
  notifyInApp(service.member(), { title: 'Давнее фото', event_type: 'coaching.photo.appended' });
  for (let count = 0; count < 49; count += 1)
    notifyInApp(service.member(), { title: 'Другое событие', event_type: 'coaching.message' });
  notifyInApp(service.member(), {
    title: 'Новое фото',
    event_type: 'coaching.photo.created',
    payload: { ward_id: 'usr_ward' },
  });
  await app.open('/membership');
  await checkScreen(page, { inSight: [page.getByText('Дата рождения')] });
  // The number is needed at a counter, where the connection may be slow.
  const data = service.hold('GET /membership/profile');
  await app.open('/membership');
  await data.arrived;
  await expect(button(page, 'Скопировать номер пайщика 101')).toBeVisible();
  await expect(page.getByText('Загружаем данные профиля…')).toBeVisible();
  data.release();

  await button(page, /^Данные/).tap();
  const phone = page.getByLabel('Контактный телефон');
  await phone.fill('');
  await phone.press('End');
  await page.keyboard.insertText('+7 (903) 765-43-21');
  await expect(phone).toHaveValue('+7 (903) 765-43-21');
  await page.getByLabel('Город').fill('');
  await button(page, 'Сохранить изменения').tap();
  await button(page, 'Понятно').tap();
  await expect(page.getByLabel('Город')).toBeFocused();
  await page.getByLabel('Город').fill('Тверь');
  await checkScreen(page, { inSight: [button(page, 'Сохранить изменения')] });
  const saving = service.hold('POST /membership/profile/upsert');
  await button(page, 'Сохранить изменения').tap();
  await saving.arrived;
  await expect(page.getByLabel('Индекс')).not.toBeEditable();
  saving.release();
  await button(page, 'Понятно').tap();
  await expect(page.getByText('Тверь, Россия')).toBeVisible();

  await button(page, /^Уведомления/).tap();
  await expect(button(page, /Новое фото.*Открыть фотоотчёты/)).toBeVisible();
  await expect(page.getByText('Другое событие')).toBeHidden();
  await checkScreen(page, { inSight: [button(page, /Новое.*Прочитать →/)] });
  await button(page, 'Предыдущие уведомления').tap();
  await expect(page.getByText('Давнее фото')).toBeVisible();
  await expect(button(page, 'Предыдущие уведомления')).toBeHidden();
  await button(page, /Прочитать →/).tap();
  await expect.poll(() => service.requests('POST /membership/notifications/').length).toBe(1);
  await page.keyboard.press('Escape');
  await expect(page.getByText('Прочитано')).toBeVisible();
  await button(page, 'Назад').tap();

  await button(page, /^Системные действия/).tap();
  await button(page, 'Закрыть членство').tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Закрыть членство' }).tap();
  await expect(page.getByText('Членство закрыто.')).toBeVisible();
  await expect(page).toHaveURL(/\/profile/);
});

test('somebody rejected reads the charter, applies again, and follows the application', async ({
  app,
  page,
  service,
}) => {
  const rejection = { email: 'solo', state: 'application_rejected', reason: 'Нет отчества' };
  await service.control('POST /__control/membership', { ...rejection, listed_as_member: true });
  await app.open('/membership');
  await expect(page.getByText('Причина: Нет отчества')).toBeVisible();
  await button(page, 'Заполнить заявку заново').tap();
  await checkScreen(page, { inSight: [button(page, 'Отправить заявку')] });

  await page.getByRole('link', { name: 'Устав' }).tap();
  await expect(page.getByRole('heading', { name: 'Глава 1. Общие положения' })).toBeVisible();
  await button(page, 'Закрыть').tap();
  for (const no of await page.getByRole('radio', { name: 'Нет' }).all()) await no.tap();
  await page.getByRole('checkbox').tap();
  await service.control('POST /__control/membership', rejection);
  await button(page, 'Отправить заявку').tap();
  await button(page, 'Понятно').tap();

  await expect(page.getByText('Заявка на рассмотрении')).toBeVisible();
  await checkScreen(page, { inSight: [button(page, 'Открыть текст заявления')] });
  await button(page, 'Открыть текст заявления').tap();
  await expect(page.getByText('ФИО: Алексей')).toBeVisible();
  await checkScreen(page);
});

test('a guest reads the statement on the profile tab, applies, and is admitted', async ({
  app,
  page,
  service,
}) => {
  await service.control('POST /__control/membership', { email: 'solo', state: 'guest' });
  await app.open('/profile?focus=registration');
  await page.getByRole('link', { name: 'Принял все условия' }).tap();
  await page.getByRole('heading', { name: 'ПРЕЖДЕ ЧЕМ ВСТУПИТЬ' }).hover();
  const charter = page.getByRole('link', { name: 'Устав' });
  // The list draws only what is near the view.
  await expect(async () => {
    await page.mouse.wheel(0, 3000);
    await expect(charter).toBeVisible({ timeout: 200 });
  }).toPass({ intervals: [50] });
  await charter.tap();
  await expect(page.getByRole('heading', { name: 'Глава 1. Общие положения' })).toBeVisible();
  await button(page, 'Назад к заявлению').tap();
  await button(page, 'Закрыть').tap();

  await page.getByRole('checkbox', { name: 'Принять все условия' }).tap();
  // The footer grows as soon as nobody types, and would come under the finger.
  await expect(button(page, 'К обзору профиля')).toBeVisible();
  await button(page, 'Подтвердить').tap();
  await button(page, 'Понятно').tap();
  await expect(page.getByText(/Заявление принято системой/)).toBeVisible();
  await expect(page.getByLabel('ФИО')).not.toBeEditable();
  await expect(page.getByLabel('Дата рождения')).not.toBeEditable();
  await app.open('/supply');
  await expect(page.getByText('Заявка на рассмотрении')).toBeVisible();
  await app.open(SUPPLY_ITEM);
  await button(page, 'Оплата доступна после полной регистрации').tap();
  await expect(page).toHaveURL(/\/profile/);

  await service.control('POST /__control/membership', {
    email: 'solo',
    state: 'member_active',
    member_id: '1024',
  });
  await app.open('/profile');
  await expect(page.getByText('Пайщик 1024').first()).toBeVisible();
  await button(page, /^Управление данными/).tap();
  await button(page, /^Членство/).tap();
  await expect(button(page, 'Скопировать номер пайщика 1024')).toBeVisible();
  await app.open(SUPPLY_ITEM);
  await expect(button(page, /^Подключиться к модулю •\s3\s\d{3}\s₽$/)).toBeVisible();
});

test('a deletion asked for in the cabinet ends at the welcome', async ({ app, page, service }) => {
  await app.open('/membership');
  for (const name of [/^Системные действия/, 'Удалить профиль', 'Продолжить', 'Удалить всё'])
    await button(page, name).tap();
  await expect(page).toHaveURL('/welcome');
  expect(service.world.members.has('solo@velmolab.example')).toBe(false);
});
