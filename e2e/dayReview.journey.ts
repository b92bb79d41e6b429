import type { Page } from '@playwright/test';
import { HOUR_MS, MINUTE_MS } from '@/lib/clock';
import { eatMeals } from '@testing/planOffers';
import type { TestService } from '@testing/startService';
import { checkScreen } from './support/checks';
import { drag } from './support/drag';
import { expect, test } from './support/journey';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const answer = (page: Page, scale: string, mark: number) =>
  page.getByRole('radio', { name: `${scale}: ${mark} из 5` }).tap();

test.describe('at noon', () => {
  test.use({ now: '2026-03-11T12:00:00+03:00' });

  test('the evening opens with dinner, and Today knows at once what was answered there', async ({
    app,
    page,
    service,
  }) => {
    await app.signInAs('solo');
    await eatMeals(service, ['breakfast', 'lunch', 'snack']);
    await app.open();
    await button(page, /Вечерняя карта/).tap();
    await expect(page.getByText('Дай дню сложиться')).toBeVisible();
    await checkScreen(page, { inSight: [page.getByText('Дай дню сложиться')] });

    await app.passTime(6 * HOUR_MS + 10 * MINUTE_MS);
    await page.getByRole('tab', { name: /Сегодня/ }).tap();
    await button(page, /СЕЙЧАС/).tap();
    await page.getByRole('radio', { name: 'Ужин' }).tap();
    await button(page, /^Подтвердить/).tap();
    await button(page, 'Открыть').tap();

    await button(page, /^Вечерние ответы\. 0 из 6/).tap();
    await answer(page, 'Сон', 2);
    await answer(page, 'Настроение', 4);
    await checkScreen(page);
    await button(page, 'Далее').tap();
    await answer(page, 'Энергия', 3);
    await answer(page, 'Голод', 4);
    await button(page, 'Далее').tap();
    await answer(page, 'Питание отмечено', 5);
    await answer(page, 'Контроль дня', 4);
    await button(page, /^Добавить шаги/).tap();
    await page.getByLabel('Шаги за день').fill('8 200');
    await button(page, 'Сохранить и открыть разбор').tap();
    await expect(page.getByText('Похоже на твой день?')).toBeVisible();

    await page.getByRole('tab', { name: /Сегодня/ }).tap();
    await expect(page.getByText('сохранена сегодня')).toBeVisible();
    await expect(page.getByText('8200 / 7 000')).toBeVisible();
  });
});

test.describe('after dinner', () => {
  test.use({ now: '2026-03-11T21:00:00+03:00' });

  /** The dinner is confirmed, so what is added to it counts as eaten. */
  const eat = (service: TestService, food_id: string, name: string) =>
    service.call('solo', 'POST /nutrition/log/item', {
      ...{ user_id: 'usr_solo', ymd: '2026-03-11', list_scope: 'plan_day', meal_slot: 'dinner' },
      ...{ food_id, name, grams: 120, source: 'search' },
    });

  test('facts that change while the reading is rebuilt are named, and the rating outlasts them', async ({
    app,
    page,
    service,
  }) => {
    await eatMeals(service, ['dinner']);
    await service.control('POST /__control/evening', { email: 'solo' });
    await app.signInAs('solo');
    await app.open('/day-review');
    await page.getByRole('radio', { name: 'Да' }).tap();
    await expect(page.getByText(/^Твоя оценка сохранена/)).toBeVisible();

    await eat(service, 'honey_cake', 'Торт');
    await page.getByText('Вечерняя карта').scrollIntoViewIfNeeded();
    await drag(page, { fromY: 60, toY: 360 });
    await expect(page.getByText('изменилось отмеченное питание')).toBeVisible();
    await expect(page.getByText('Похоже на твой день?')).toBeHidden();
    const rebuild = button(page, 'Пересобрать карту');
    await checkScreen(page, { inSight: [rebuild] });

    await eat(service, 'honey_cake', 'Ещё торт');
    await rebuild.tap();
    await expect(page.getByText('Факты обновились ещё раз')).toBeVisible();
    await button(page, /^(ОК|OK|Понятно)$/i).tap();
    await rebuild.tap();
    await expect(page.getByRole('radio', { name: 'Да' })).toBeChecked();
    await checkScreen(page);

    await button(page, /^Из чего сложился день/).tap();
    await expect(page.getByText('сладкие продукты или напитки')).toBeVisible();
    await checkScreen(page);
  });

  test('a day picked on the archive’s board is scrolled to, and the gates stay as they were left', async ({
    app,
    page,
  }) => {
    await app.signInAs('solo');
    await app.open('/day-review');
    await button(page, /^Что повторяется/).tap();
    await button(page, 'Показать способ проверки').tap();
    await button(page, 'Показать объяснение вывода').tap();
    await button(page, /^08\.03, было сладкое/).tap();
    await expect(page.getByText('досье дня')).toBeInViewport();
    await checkScreen(page);

    await button(page, 'Закрыть панель').tap();
    await button(page, /^Что повторяется/).tap();
    await expect(button(page, 'Скрыть объяснение вывода')).toBeVisible();
    await expect(button(page, 'Скрыть способ проверки')).toBeVisible();
    await expect(page.getByText('Архив 14 дней')).toBeInViewport();
  });
});
