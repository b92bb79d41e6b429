/*
 * Checks in which order the back button closes what lies over the coaching page, and that a
 * trainer can open their research packages.
 */
import { test } from './support/walk';

test('the back button closes a change of role first, then the window about it', async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open('/more/coaching');
  await phone.tap(/^Тренерская программа: подключение$/);
  await phone.tap(/^Подключиться к тренеру$/);
  await phone.sees(/^Код тренера$/);
  await phone.back();
  await phone.tap(/^Условия целевой программы$|^Принять новые условия программы$/);
  await phone.sees(/^Редакция: /);
  await phone.back();
  await phone.tap(/^Стать тренером$/);
  await phone.back();
  // Back acts on whatever is on top and waits for no particular window, so the first one has to be
  // gone before the next press.
  await phone.settle();
  await phone.back();
  await phone.settle();
  await phone.tap(/^Таблица лидеров/);
  await phone.sees(/^Награды следующего периода$/);
});

test('a trainer follows their research package', async ({ phone }) => {
  await phone.signInAs('trainer');
  phone.open('/more/research');
  await phone.sees(/^До отправки осталось 50,00/);
  await phone.tap(/История пакетов · 2$/);
  await phone.sees(/^Пакет 2 · /);
});
