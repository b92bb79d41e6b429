/*
 * Answers part of the evening questions, closes the panel, finishes them later and then looks the
 * day up in the history.
 */
import { expect, test } from './support/walk';

// The evening questions and the history row "11.03" both depend on this date and hour.
test.use({ now: '2026-03-11T21:00:00+03:00' });

test('an evening half answered goes on after its panel was closed, and its day joins the history', async ({
  phone,
  service,
}) => {
  await phone.signInAs('solo');
  phone.open('/day-review');
  await phone.tap(/^Вечерние ответы\. 0 из 6/);
  await phone.tap(/^Сон: 2 из 5/);
  await phone.tap(/^Настроение: 4 из 5/);
  await phone.back();

  await phone.tap(/^Вечерние ответы\. 2 из 6/);
  // The panel opens at its first step again, with both answers kept, so this tap leads on to the
  // next pair.
  await phone.tap(/^Далее$/);
  await phone.tap(/^Энергия: 3 из 5/);
  await phone.tap(/^Голод: 4 из 5/);
  await phone.tap(/^Далее$/);
  await phone.tap(/^Питание отмечено: 5 из 5/);
  await phone.tap(/^Контроль дня: 4 из 5/);
  await phone.tap(/^Сохранить и открыть разбор$/);
  await phone.sees(/^Похоже на твой день\?$/);
  // One request in all, and it carries the sleep answer given before the panel was closed.
  expect(service.requests('POST /day-reviews/today')).toMatchObject([{ body: { sleep_1_5: 2 } }]);

  await phone.tap(/^Из чего сложился день/);
  await phone.tap(/^Открыть слой досье причина$/);
  await phone.sees(/^В какой момент день пошёл не по плану$/);
  await phone.back();
  await phone.tap(/^Что повторяется/);
  await phone.tap(/^11\.03/);
  await phone.sees(/^досье дня$/);
});
