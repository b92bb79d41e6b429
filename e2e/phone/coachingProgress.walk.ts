/*
 * Fills in a weekly report with measurements and photos, loses the answer to its first saving,
 * reopens the page and saves again. The recorded requests then show whether the repeat was the
 * same report.
 */
import { expect, test } from './support/walk';

const REPORT = 'POST /coaching/workspace/weekly-report';

test('a weekly report outlives two trips to the gallery and a restart, and its photos go out once', async ({
  phone,
  service,
}) => {
  await service.control('POST /__control/plan/day', { email: 'ward', week_index: 2, day_index: 6 });
  await phone.signInAs('ward');
  phone.open('/progress');
  await phone.tap(/^Недельный отчёт · фото и замеры/);
  await phone.tap(/^Добавить недельный отчёт$/);
  const body = { Вес: '61,5', Талия: '70', Шея: '32', Бёдра: '95', Грудь: '88', Бицепс: '27' };
  for (const [name, text] of Object.entries(body)) await phone.type(new RegExp(`^${name}, `), text);
  await phone.tap(/^Фото спереди Выбрать/);
  await phone.tap(/^Фото спереди Выбрано/);
  await phone.tap(/^Фото сбоку Выбрать/);
  await phone.sees(/^Выбрано · заменить$/);
  // The fault comes after the photos are chosen and right before saving, so it is the report's
  // answer that gets lost.
  service.fault(REPORT, { lose: 'answer' });
  await phone.tap(/^Сохранить недельный отчёт$/);
  await phone.sees(/^Повторить сохранение отчёта$/);

  phone.open('/progress');
  await phone.tap(/^Недельный отчёт · фото и замеры/);
  await phone.tap(/^Повторить сохранение отчёта$/);
  await phone.sees(/^Недельный отчёт сохранён\.$/);
  const [first, ...again] = service.attempts(REPORT).map((request) => request.body);
  expect(first).toMatchObject({ photo_run_id: expect.any(String) });
  // Exactly one repeat is expected, with an identical body. It names the same photo run, which is
  // why one upload is enough.
  expect(again).toEqual([first]);
  expect(service.requests('POST /upload-photos/')).toHaveLength(1);
});
