/*
 * Follows one new member from the consents and the sign-in through meals, training, the evening
 * review and a weekly update to the day after the first week. It is one long test because each
 * stage builds on what the earlier ones stored. Time passes only where startLater moves the
 * service's clock and opens the app again. Figures are read off the screen and carried along, so
 * that different screens can be compared with each other.
 */
import { DAY_MS, HOUR_MS } from '@/lib/clock';
import type { TestService } from '@testing/startService';
import type { Phone } from './support/createPhone';
import { expect, test } from './support/walk';

const ANNA = 'anna@example.ru';

test.use({ now: '2026-03-11T07:30:00+03:00' });

/** The number that follows these words on the screen. */
const figureAfter = (phone: Phone, words: RegExp) =>
  new RegExp(`${words.source} \\| (\\d+)`).exec(phone.texts().join(' | '))?.[1];

async function startLater(phone: Phone, service: TestService, durationMs: number) {
  // The clock takes a moment and not a duration, so the new one is counted from the service's
  // present time. It has to be set before the app opens, or the app would load the earlier hour.
  service.world.clock.set(new Date(service.world.clock.now() + durationMs).toISOString());
  phone.open();
  await phone.sees(/^Цели дня$/);
  await phone.settle();
}

test('a new member gets from the welcome through the first week to the next one', async ({
  phone,
  service,
}) => {
  test.setTimeout(120_000);
  phone.open();
  for (const consent of [/оглашени/, /олитик/, /бета/])
    await phone.tap(new RegExp(`^Принимаю .*${consent.source}`));
  await phone.tap(/Начать настройку/);
  await phone.tap(/^Начать$/);
  await phone.tap(/Войти по почте/);
  await phone.type(/Электронная почта/, ANNA);
  await phone.tap(/Получить код/);
  await phone.tap(/Понятно/);
  // The code exists only once it has been asked for, so it is read here and not at the start.
  await phone.type(/Код из письма/, service.code(ANNA));
  await phone.tap(/^Подтвердить почту$/);
  await phone.tap(/Понятно/);
  await phone.type(/^ФИО/, 'Иванова Анна');
  await phone.type(/^Номер телефона/, '89001234567');
  await phone.type(/^Дата рождения/, '12.03.1990');
  await phone.back();
  await phone.tap(/^Моя цель\./);
  await phone.tap(/^Похудеть/);
  await phone.back();
  await phone.tap(/^Параметры тела\./);
  await phone.tap(/Женский/);
  await phone.type(/Рост в сантиметрах/, '168');
  await phone.type(/Стартовый вес/, '64,5');
  await phone.tap(/^Сохранить профиль/);
  await phone.tap(/^Получить персональный план/);
  await phone.tap(/^Запустить план/);
  await phone.sees(/^AI план$/);

  await phone.tap(/^Сегодня/);
  await phone.settle();
  // Read before the meal is confirmed, while the start page still names it as the next one.
  const breakfast = figureAfter(phone, /пора завтракать/);
  await phone.tap(/СЕЙЧАС/);
  await phone.tap(/^Подтвердить$/);
  await phone.sees(/^Готово$/);
  await phone.back();
  await phone.settle();
  // figureAfter gives undefined when no number follows the words, and two missing figures would
  // pass as equal below.
  expect(breakfast).toBeTruthy();
  // Breakfast is the first meal eaten, so the day's calories must be exactly its own.
  expect(figureAfter(phone, /Калории/)).toBe(breakfast);

  // From 07:30 this leads to about 12:30, time for the next meal.
  await startLater(phone, service, 5 * HOUR_MS);
  await phone.tap(/^Собрать рацион вручную/);
  await phone.tap(/^Добавить продукт/);
  // Part of a word has to be enough to find the product.
  await phone.type(/Найти продукт/, 'греч');
  await phone.tap(/^Гречневые хлопья/);
  await phone.tap(/^Каша из гречневых/);
  await phone.type(/^Граммы/, '200');
  await phone.tap(/^Добавить$/);
  await phone.tap(/^Подтвердить$/);
  await phone.sees(/^Съедено$/);
  await phone.back();

  await phone.tap(/^Тренировка.*Открыть$/s);
  await phone.tap(/^Активность.*Открыть$/s);
  await phone.tap(/сек отдых/);
  await phone.type(/Подход 1, повторения/, '10');
  await phone.tap(/^Сохранить$/);
  await phone.sees(/Факт: 10/);

  // About 20:30 on the same day, so the evening questions belong to the meals and the training
  // above.
  await startLater(phone, service, 8 * HOUR_MS);
  await phone.tap(/СЕЙЧАС/);
  await phone.tap(/^Подтвердить$/);
  await phone.tap(/^Открыть$/);
  await phone.tap(/^Вечерние ответы/);
  await phone.tap(/^Сон: 2 из 5/);
  await phone.tap(/^Настроение: 4 из 5/);
  await phone.tap(/^Далее$/);
  await phone.tap(/^Энергия: 3 из 5/);
  await phone.tap(/^Голод: 4 из 5/);
  await phone.tap(/^Далее$/);
  await phone.tap(/^Питание отмечено: 5 из 5/);
  await phone.tap(/^Контроль дня: 4 из 5/);
  await phone.tap(/^Сохранить и открыть разбор$/);
  await phone.tap(/^Из чего сложился день/);
  await phone.sees(/^Данные дня$/);
  const reviewed = figureAfter(phone, /Ккал/);
  await phone.back();
  await phone.tap(/^Сегодня/);
  await phone.settle();
  expect(reviewed).toBeTruthy();
  // The review and the start page must show the same total for the day, including the meal put
  // together by hand.
  expect(figureAfter(phone, /Калории/)).toBe(reviewed);

  // Six days later it is the evening of 17 March, still within seven days of the start.
  await startLater(phone, service, 6 * DAY_MS);
  await phone.tap(/^Прогресс/);
  await phone.tap(/^Продолжить/);
  // The starting weight typed as "64,5" during the setup, now shown with a point.
  await phone.sees(/^64\.5 кг$/);
  await phone.tap(/^Фото и замеры ·/);
  await phone.tap(/^Фото и замеры Заполните/);
  for (const [name, value] of Object.entries({
    'Вес, кг': '63,8',
    'Грудь, см': '88',
    'Талия, см': '70',
    'Бёдра, см': '96',
    'Шея, см': '32',
    'Бицепс, см': '27',
  }))
    await phone.type(new RegExp(`^${name}`), value);
  await phone.tap(/^Сохранить недельное обновление/);
  await phone.tap(/^Понятно/);
  await phone.back();
  // The weekly update has replaced the starting weight on the progress page.
  await phone.sees(/^63\.8 кг$/);

  // 18 March, a full week after the first day.
  await startLater(phone, service, DAY_MS);
  await phone.sees(/^Day7 /);
  await phone.tap(/^План/);
  await phone.tap(/^AI план$/);
  await phone.sees(/^Состав приёма$/);
});
