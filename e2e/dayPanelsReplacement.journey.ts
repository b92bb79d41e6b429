import type { Page } from '@playwright/test';
import { changeMeals } from '@service/world/plan/planWeeks';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const replaceButtons = (page: Page) => page.getByRole('button', { name: /^Заменить: / });
const pasta = (page: Page) => page.getByRole('button', { name: /^Заменить: .*[Мм]акарон/ });
const buckwheat = (page: Page) => page.getByRole('button', { name: /^Заменить: Гречка/ });

test('a family member replaces a food of one meal for themselves: at once, for good, and for nobody else', async ({
  app,
  page,
  otherPhone,
}) => {
  await app.signInAs('family2');
  await app.open('/day-panels');
  await page.getByRole('tab', { name: 'Обед' }).tap();
  const foodCount = await replaceButtons(page).count();
  await pasta(page).tap();
  await page.getByPlaceholder('Поиск среди разрешённых замен').fill('греч');
  await page
    .getByRole('radio', { name: /Гречка/ })
    .first()
    .tap();
  await checkScreen(page);
  await page.getByRole('button', { name: 'Применить замену' }).tap();
  await expect(buckwheat(page)).toBeVisible();
  await expect(page.getByRole('dialog', { name: 'Продукт заменён' })).toBeVisible();

  await app.open('/day-panels');
  await page.getByRole('tab', { name: 'Обед' }).tap();
  await expect(buckwheat(page)).toBeVisible();
  await expect(replaceButtons(page)).toHaveCount(foodCount);

  await otherPhone.app.signInAs('family');
  await otherPhone.app.open('/day-panels');
  await otherPhone.page.getByRole('tab', { name: 'Обед' }).tap();
  await expect(pasta(otherPhone.page)).toBeVisible();
  await expect(buckwheat(otherPhone.page)).toHaveCount(0);
});

test('a product leaves the week except for the meal that has been eaten meanwhile', async ({
  app,
  page,
  service,
}) => {
  const lunch = { weekIndex: 2, dayIndex: 2, mealIndex: 1 };
  const items = [
    { foodId: 'daikon', grams: 100 },
    { foodId: 'lamb_stewed', grams: 120 },
    { foodId: 'spelt_boiled', grams: 200 },
  ];
  const places = [lunch, { ...lunch, mealIndex: 2 }, { ...lunch, dayIndex: 4 }];
  changeMeals(
    service.member('solo'),
    places.map((place) => ({ place, items })),
  );

  await app.signInAs('solo');
  await app.open('/day-panels');
  await page.getByRole('tab', { name: 'Обед' }).tap();
  await page.getByRole('button', { name: 'Продукты недели' }).tap();
  const daikon = page.getByRole('checkbox', { name: 'Дайкон' });
  await expect(daikon).toContainText('300 г');
  await page.getByRole('button', { name: 'Действия: Дайкон' }).tap();
  const sheet = page.getByRole('dialog', { name: 'Дайкон' });
  await expect(sheet.getByRole('radio').first()).toBeVisible();
  await checkScreen(page, { inSight: [sheet.getByRole('radio').first()] });

  await service.control('POST /__control/confirm-meal', { email: 'solo', meal_slot: 'lunch' });
  await sheet.getByRole('button', { name: 'Удалить' }).tap();
  await page
    .getByRole('dialog', { name: 'Приём уже подтверждён' })
    .getByRole('button', { name: 'Понятно' })
    .tap();
  await sheet.getByRole('button', { name: 'Отмена' }).tap();
  await expect(daikon).toContainText('100 г');
  const sent = service.requests('POST /plan/meal-item/remove/apply').map(({ body }) => body);
  expect(sent).toMatchObject([
    { day_index: 4, meal_index: 1 },
    { day_index: 2, meal_index: 2 },
    { day_index: 2, meal_index: 1 },
  ]);
});
