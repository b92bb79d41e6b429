import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const TERMS = 'POST /coaching/program-terms';
const SUBMIT = 'POST /coaching/research/submit';
const REVIEW = 'POST /coaching/trainer-reviews';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const idsOf = (attempts: { body: unknown }[]) =>
  attempts.map(({ body }) => (body as { request_id: string }).request_id);

test('a member accepts the terms, though the first answer is lost, and becomes a trainer', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await app.open('/more/coaching');
  await expect(page.getByText('Стать тренером может каждый')).toBeVisible();
  await button(page, 'Тренерская программа: подключение').tap();
  await button(page, 'Стать тренером').tap();
  await page.getByRole('checkbox', { name: 'Согласен с условиями участия' }).tap();
  await expect(button(page, 'Подтвердить')).toBeDisabled();

  service.fault(TERMS, { lose: 'answer' });
  await button(page, 'Принять новые условия программы').tap();
  await button(page, 'Положение об участии ▸').tap();
  await button(page, 'Работа с данными подопечных ▸').tap();
  await expect(button(page, 'Положение об участии ▸')).toBeVisible();
  await checkScreen(page, { inSight: [button(page, 'Принять условия и задание')] });
  await page.getByRole('checkbox', { name: 'Я прочитал условия' }).tap();
  await page.getByRole('checkbox', { name: 'Я принимаю однократное задание' }).tap();
  await button(page, 'Принять условия и задание').tap();
  await button(page, 'Проверить подтверждение').tap();
  await expect(page.getByText(/^Принято \d/)).toBeVisible();
  const [lost, repeated] = idsOf(service.attempts(TERMS));
  expect(repeated).toBe(lost);

  await button(page, 'Закрыть панель').tap();
  await expect(button(page, 'Условия целевой программы')).toBeVisible();
  await button(page, 'Подтвердить').tap();
  await expect(button(page, /Шаблоны тренировок/)).toBeVisible();
  await expect(page.getByText('Стать тренером может каждый')).toHaveCount(0);
  await button(page, 'Вы тренер. Как подключить подопечного?').tap();
  await expect(page.getByText(/^VELMO-/)).toBeVisible();
  await button(page, 'Перестать быть тренером').tap();
  await expect(page.getByText(/^Связи с подопечными прекратятся/)).toBeInViewport({ ratio: 1 });
});

test('a package whose answer was lost is credited once', async ({ app, page, service }) => {
  await service.control('POST /__control/coaching/fund', { email: 'trainer', package_minor: 15_000 });
  await app.signInAs('trainer');
  await app.open('/more/research');
  await expect(page.getByLabel('Накоплено 150,00 ₽, 100 процентов до порога отправки')).toBeVisible();
  await checkScreen(page, { inSight: [button(page, 'Подтвердить и отправить в Совет')] });

  service.fault(SUBMIT, { lose: 'answer' });
  await button(page, 'Подтвердить и отправить в Совет').tap();
  await expect(button(page, 'Проверить отправку пакета')).toBeVisible();
  await app.toBackground();
  await expect(page.getByText(/Мой пакет/)).toHaveCount(0);
  await app.toForeground();
  await button(page, 'Проверить отправку пакета').tap();

  await expect(button(page, 'Подтвердить и отправить в Совет')).toBeDisabled();
  await expect(page.getByText('До отправки осталось 100,00 ₽')).toBeVisible();
  await expect(page.getByLabel('Накоплено 0,00 ₽, 0 процентов до порога отправки')).toBeVisible();
  await expect(page.getByText(/^24.000,50.₽$/).first()).toBeVisible();
  await button(page, '▸ История пакетов · 3').tap();
  await expect(page.getByText('Пакет 3 · 150,00 ₽')).toBeVisible();
  const [lost, repeated] = idsOf(service.attempts(SUBMIT));
  expect(repeated).toBe(lost);
});

test('a review whose answer was lost waits for its member through a restart', async ({
  app,
  page,
  service,
}) => {
  const openForm = async () => {
    await app.open('/more/coaching');
    await button(page, 'Тренерская программа: подключение').tap();
    await button(page, 'Оставить или изменить отзыв').tap();
  };
  await app.signInAs('ward');
  await openForm();
  await page.getByRole('radio', { name: '5 из 5 звёзд' }).tap();
  await page.getByLabel('Публичное имя или псевдоним').fill(' Аня ');
  await checkScreen(page);
  service.fault(REVIEW, { lose: 'answer' });
  await button(page, 'Опубликовать отзыв').tap();
  await expect(page.getByText('Проверьте результат той же публикации.')).toBeVisible();

  await app.close();
  await openForm();
  await expect(page.getByLabel('Публичное имя или псевдоним')).toHaveValue('Аня');
  await button(page, 'Проверить публикацию').tap();
  await expect(page.getByText('Отзыв опубликован.')).toBeVisible();
  await expect(page.getByText('Отзывов: 4')).toBeVisible();
  const [lost, repeated] = idsOf(service.attempts(REVIEW));
  expect(repeated).toBe(lost);
});

test('the leaders of a past period take the place of the current ones', async ({ app, page }) => {
  await app.signInAs('trainer');
  await app.open('/more/coaching');
  await button(page, 'Таблица лидеров ↗').tap();
  await expect(page.getByRole('listitem').filter({ hasText: '· вы' })).toContainText('19 350,00 ₽');
  await checkScreen(page);
  await button(page, 'Период 1').tap();
  await expect(page.getByRole('heading', { name: 'Итоговая таблица' })).toBeVisible();
  await expect(page.getByRole('listitem').filter({ hasText: '· вы' })).toContainText('41 200,00 ₽');

  await app.goOffline();
  await button(page, 'Обновить рейтинг').tap();
  await expect(page.getByText(/^Нет связи/)).toBeVisible();
  await expect(page.getByRole('listitem').first()).toBeVisible();
  await button(page, 'Сейчас').tap();
  await expect(page.getByText(/^Нет связи/)).toBeVisible();
  await expect(page.getByRole('listitem')).toHaveCount(0);
  await app.goOnline();
  await button(page, 'Период 1').tap();
  await expect(page.getByRole('heading', { name: 'Итоговая таблица' })).toBeVisible();
});
