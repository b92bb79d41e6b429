import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

test.use({ now: '2026-03-11T21:00:00+03:00' });

test('a reading is rated from a small phone, and the archive remembers why it missed', async ({
  app,
  page,
  service,
}) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const choice = (name: string | RegExp) => page.getByRole('radio', { name });
  const ratings = () => service.requests('POST /day-reviews/today/feedback').map(({ body }) => body);
  await service.control('POST /__control/evening', { email: 'solo' });
  await app.signInAs('solo');
  await app.open('/day-review');

  await button(/^Уточнить контекст/).tap();
  await checkScreen(page);
  await choice(/^Мимо/).tap();
  await expect(choice(/^Мало данных/)).toBeInViewport({ ratio: 1 });
  await button('Закрыть панель').tap();
  expect(ratings()).toEqual([]);

  await choice('Нет').tap();
  await expect(choice('Нет')).toBeChecked();
  await button(/^Уточнить контекст/).tap();
  await choice(/^Мало данных/).tap();
  await expect(page.getByText('Мало данных запомнено')).toBeVisible();
  expect(ratings()).toEqual([
    { accuracy: 'miss', request_id: expect.any(String) },
    { accuracy: 'miss', reason_code: 'data_gap', request_id: expect.any(String) },
  ]);

  await app.open('/day-review');
  await button(/^Что повторяется/).tap();
  await button(/^11\.03/)
    .first()
    .tap();
  await expect(page.getByText('мимо', { exact: true })).toBeVisible();
  await expect(page.getByText('Мало данных', { exact: true })).toBeVisible();
});
