import { expect, test } from './support/walk';

test('a warm-up is ticked, a set is saved and an exercise is explained', async ({ phone, service }) => {
  await phone.signInAs('solo');
  phone.open('/plan');
  await phone.sees(/AI план/);
  phone.open('/plan/activity-day?user_id=usr_solo&ymd=2026-03-11&day=2');
  await phone.tap(/^Отметить разминку/);
  await phone.tap(/сек отдых/);
  await phone.type(/Подход 1, повторения/, '8');
  await phone.tap(/^Начать отдых/);
  await phone.tap(/^Сохранить$/);
  await phone.sees(/Факт: 8/);
  await phone.tap(/^Замена$/);
  await phone.sees(/Возможные замены/);
  expect(service.requests('POST /training/complete')).toHaveLength(1);
});
