import { eatMeals, offerPatch } from '@testing/planOffers';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

test('a dish is found for a meal, looked up, and built into the plan once', async ({
  app,
  page,
  service,
}) => {
  await offerPatch(service, { kind: 'dish', slots: ['dinner'], from_grams: 80, to_grams: 55 });
  await app.signInAs('solo');
  await app.open('/day-panels');
  await page.getByRole('tab', { name: 'Ужин' }).tap();
  await page.getByRole('button', { name: 'Собрать блюдо' }).tap();
  const dish = page.getByRole('heading', { name: 'Рыба с картофелем в духовке' });
  await expect(dish).toBeVisible();
  await checkScreen(page);

  await page.getByRole('button', { name: 'Открыть рецепт' }).tap();
  await expect(page.getByRole('heading', { name: 'Как приготовить' })).toBeVisible();
  await page.goBack();

  await page.getByRole('button', { name: 'Применить блюдо в план' }).tap();
  await page.getByRole('button', { name: 'Применить', exact: true }).tap();
  await expect(page.getByText(/^55 г/)).toBeVisible();
  await expect(dish).toHaveCount(0);

  await page.getByRole('button', { name: 'Собрать блюдо' }).tap();
  await expect(page.getByText('Блюдо уже встроено в этот приём пищи.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Применить блюдо в план' })).toHaveCount(0);
});

test('a member of a family takes a larger portion on a training day, and the editor opens with it', async ({
  app,
  page,
}) => {
  await app.signInAs('family');
  await app.open('/day-panels');
  await page.getByRole('tab', { name: 'Обед' }).tap();
  await expect(page.getByText(/^Можно добавить примерно 40 г/)).toBeVisible();
  await expect(page.getByText(/^190 г/)).toBeVisible();
  await checkScreen(page);

  await page.getByRole('button', { name: 'Применить к моей порции' }).tap();
  await page.getByRole('button', { name: 'Применить', exact: true }).tap();
  await page.getByRole('dialog', { name: 'Порция обновлена' }).getByRole('button').tap();
  await expect(page.getByText(/^230 г/)).toBeVisible();
  await expect(page.getByText('Порция под тренировку')).toHaveCount(0);

  await page.getByRole('button', { name: 'Подробнее' }).tap();
  await expect(page).toHaveURL(/meal-detail/);
  await expect(page.getByText('654,4', { exact: true })).toBeVisible();
});

test('after a breakfast the dinner is adjusted from the hint above it', async ({ app, page, service }) => {
  await eatMeals(service, ['breakfast']);
  await offerPatch(service, { slots: ['dinner'], from_grams: 80, to_grams: 55 });
  await app.signInAs('solo');
  await app.open('/day-panels');
  await page.getByRole('button', { name: 'Подстроить ужин' }).tap();
  await page.getByRole('button', { name: 'Подстроить', exact: true }).tap();
  await expect(page.getByRole('tab', { name: 'Ужин' })).toHaveAttribute('aria-selected', 'true');
  await expect(page.getByText(/^55 г/)).toBeVisible();
});
