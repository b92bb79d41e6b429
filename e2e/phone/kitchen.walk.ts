/*
 * Takes a signed-in member from an empty kitchen to a soup chosen for the week. Each step taps or
 * waits for a text on the screen that the step before has left, so their order cannot change.
 */
import { test } from './support/walk';

test('a member copies a recipe, reads it, opens its editor and chooses the soup of the week', async ({
  phone,
}) => {
  await phone.signInAs('solo');
  phone.open('/plan');
  await phone.tap(/^Моя кухня/);
  await phone.sees(/Пока пусто/);
  await phone.tap(/^Блюда\/рецепты/);
  await phone.tap(/^Сохранить себе: Борщ/);
  await phone.tap(/^Редактировать: Борщ/);
  await phone.sees(/Предпросмотр: \d+ г/);
  await phone.back();
  await phone.tap(/^Томатный суп/);
  await phone.sees(/Как приготовить/);
  await phone.back();
  await phone.tap(/^Супы$/);
  await phone.tap(/^Включить в неделю: Куриный/);
  await phone.tap(/^Включить$/);
  await phone.sees(/выбор зафиксирован/);
});
