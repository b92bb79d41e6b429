import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

function controlsOf(page: Page) {
  const byRole = (role: 'button' | 'radio' | 'textbox' | 'tab') => (name: string | RegExp) =>
    page.getByRole(role, { name, exact: true });
  return { button: byRole('button'), radio: byRole('radio'), field: byRole('textbox'), tab: byRole('tab') };
}

test('a goal is set, its check moved to today and passed, though the first answer is lost', async ({
  app,
  page,
  service,
}) => {
  const { button, radio, field, tab } = controlsOf(page);
  await app.signInAs('solo');
  await app.open('/plan/strength');
  await button('Закрыть').tap();
  await button(/Настроить силовую цель/).tap();
  await radio('Жим штанги лёжа').tap();
  await field('Целевой вес, кг').fill('80');
  await field('Целевые повторы').fill('5');
  await checkScreen(page, { inSight: [radio('Жим штанги лёжа'), button('Сохранить цель')] });
  await button('Сохранить цель').tap();

  await button('Провести сегодня').tap();
  await field('Общий вес, кг').first().tap();
  for (const text of ['50', '8', '2', '50', '8', '2', '50', '8', '2']) {
    await page.locator('input:focus').fill(text);
    await page.keyboard.press('Enter');
  }
  await button('Отдых 3:00').first().tap();
  await app.passTime(181_000);
  await expect(page.getByText('Можно продолжать')).toBeVisible();
  await checkScreen(page, { inSight: [field('Повторы').first(), button('Подтвердить подходы')] });

  service.fault('POST /strength/assessment', { lose: 'answer' });
  await button('Подтвердить подходы').tap();
  await button('Понятно').tap();
  await button('Подтвердить подходы').tap();
  await button('Открыть календарь').tap();
  await expect(radio(/тренировался$/)).toBeChecked();
  await expect(page.getByText('Уровень найден')).toBeVisible();
  await button('Посмотреть тренировку →').tap();
  await expect(button('Сохранено')).toBeVisible();
  await expect(page.getByText('Частично выполнено')).toBeHidden();
  await button('Закрыть панель').tap();
  await button('Следующая неделя').tap();
  await expect(radio(/назначено$/).first()).toBeVisible();
  await expect(page.getByRole('tab', { name: 'Сегодня', includeHidden: true })).toHaveCount(1);
  await tab('План').tap();
  await expect(page).toHaveURL(/\/plan$/);
});

test('a day is trained with a rest, saved, and found in the history', async ({ app, page }) => {
  const { button, radio, field, tab } = controlsOf(page);
  await app.signInAs('trainer');
  await app.open('/plan/strength');
  await radio(/тренировался$/)
    .first()
    .tap();
  await checkScreen(page, { inSight: [radio(/тренировался$/).first(), button('Посмотреть тренировку →')] });
  await button('Посмотреть тренировку →').tap();

  await button('Таймер подхода 1').tap();
  await field('Повторы').last().tap();
  await field('Повторы').last().fill('4');
  await expect(page.getByText('Идёт отдых')).toBeVisible();
  await checkScreen(page, { inSight: [button('Сохранить результат')] });
  await page.getByText('Факт по подходам').tap();
  await expect(page.getByText('Идёт отдых')).toBeHidden();
  await button('Сохранить результат').tap();
  await button('Понятно').tap();
  await button('Закрыть панель').tap();
  await expect(page.getByText('Лучше повторить')).toBeVisible();

  await tab('Вся история').tap();
  await button(/14 повторений/)
    .first()
    .tap();
  await expect(page.getByText('Факт: 4 повт. · 100 кг')).toBeVisible();
  await checkScreen(page, { inSight: [page.getByText('Подход 1')] });
});
