import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const SAVE = 'POST /coaching/schedule/appointments';
const PENDING = 'coaching.schedule.pending.v1.usr_trainer';
const WARD = 'Марина, вечер';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const choice = (page: Page, name: string) => page.getByRole('radio', { name, exact: true });
const start = (page: Page) => page.getByRole('textbox', { name: 'Начало · ЧЧ:ММ' });
const appointments = (page: Page) =>
  page.getByRole('button', { name: new RegExp(`^\\d\\d:\\d\\d.*${WARD}`) });

async function chooseWard(page: Page) {
  await button(page, '＋ Записать').tap();
  await choice(page, WARD).tap();
  await expect(choice(page, `✓ ${WARD}`)).toBeVisible();
}

async function enterStart(page: Page, keys: string) {
  await start(page).tap();
  await page.keyboard.type(keys);
}

test('a workout that is booked already is moved, and a refused time is corrected in two taps', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('trainer');
  await app.open('/more/coaching');
  await button(page, /Раскрыть день/).tap();
  await checkScreen(page);
  await chooseWard(page);
  await enterStart(page, '1000');
  await button(page, 'Сохранить время занятия').tap();
  await expect(appointments(page)).toHaveText(/^10:00/);

  await chooseWard(page);
  await expect(page.getByText(/^Уже в календаре: 11\.03\.2026, 10:00\./)).toBeVisible();
  await enterStart(page, '1200');
  await checkScreen(page, { inSight: [button(page, 'Сохранить время занятия')] });
  await button(page, 'Сохранить время занятия').tap();
  await expect(appointments(page)).toHaveText(/^12:00/);
  const [first, second] = service.requests(SAVE).map(({ body }) => body as Record<string, unknown>);
  expect(second).toMatchObject({ action: 'move', appointment_id: first?.appointment_id, start_minute: 720 });
  expect(Number(second?.base_revision)).toBeGreaterThan(Number(first?.base_revision));

  await chooseWard(page);
  await choice(page, 'Пока без программы').tap();
  await enterStart(page, '1200');
  await button(page, 'Сохранить запись').tap();
  await expect(page.getByText('У этого подопечного уже есть запись на пересекающееся время.')).toBeVisible();
  expect(await app.stored(PENDING)).toBeNull();
  await enterStart(page, '1300');
  await button(page, 'Сохранить запись').tap();
  await expect(appointments(page)).toHaveText([/^12:00/, /^13:00/]);
});

test('a booking whose answer was lost bars every other, also after a restart, and is made once', async ({
  app,
  page,
  service,
}) => {
  const check = button(page, 'Проверить сохранение предыдущей записи');
  await app.signInAs('trainer');
  await app.open('/more/coaching');
  await button(page, /Раскрыть день/).tap();
  await chooseWard(page);
  await choice(page, 'Пока без программы').tap();
  await enterStart(page, '1500');
  service.fault(SAVE, { lose: 'answer' });
  await button(page, 'Сохранить запись').tap();
  await expect(page.getByText(/^Не удалось подтвердить сохранение\. Закройте панель/)).toBeVisible();
  await expect(button(page, 'Сохранить запись')).toBeDisabled();
  await button(page, 'Закрыть панель расписания').tap();
  await expect(button(page, '＋ Записать')).toBeDisabled();
  await checkScreen(page);

  await app.close();
  await app.open('/more/coaching');
  await expect(check).toBeVisible();
  await button(page, /Раскрыть день/).tap();
  for (const name of ['＋ Записать', 'Рабочие часы', '20:30–21:00']) {
    await expect(button(page, name)).toBeDisabled();
  }
  await check.tap();
  await expect(check).toBeHidden();
  await expect(button(page, '＋ Записать')).toBeEnabled();
  await expect(appointments(page)).toHaveText([/^15:00/, /^18:00/]);
  const [first, second] = service.attempts(SAVE).map(({ body }) => body);
  expect(second).toEqual(first);
});
