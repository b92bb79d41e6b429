/*
 * Marks one set of a workout, starts the rest timer and saves, then reads the report the service
 * received.
 */
import { expect, test } from './support/walk';

test('a set of the trainer’s workout is marked, its rest runs, and the report arrives', async ({
  phone,
  service,
}) => {
  await phone.signInAs('ward');
  phone.open('/');
  await phone.sees(/Тренировки тренера/);
  await phone.type(/^Кг подход 1$/, '42,5');
  await phone.tap(/^Подход 1 выполнен$/);
  await phone.sees(/Отдых 1:/);
  await phone.tap(/^Старт таймера$/);
  await phone.tap(/^Сохранить выполнение$/);
  await phone.sees(/Отчёт сохранён/);
  const [report] = service.requests('POST /coaching/workspace/command');
  // With only one set marked the report is partial, and the typed "42,5" becomes the number 42.5.
  expect(report?.body).toMatchObject({ status: 'partial', sets: [{ load_kg: 42.5 }] });
});
