/*
 * Checks the order of the alert queue, its guard against double taps and which button going back
 * presses. The queue is shared by the whole module, so it is cleared after each test.
 */
import { alerts, type AlertButton } from './alerts';

function shownAlert() {
  const alert = alerts.current();
  if (!alert) throw new Error('No alert is shown');
  return alert;
}

afterEach(alerts.clear);

test('alerts come in turn, and a double tap asks and acts once and leaves the next alert standing', () => {
  // Pressing it queues a further alert, which has to wait behind "Нет связи".
  const remove = { text: 'Удалить', onPress: jest.fn(() => alerts.show('Удалено')) };
  const ask = () => alerts.show('Удалить рецепт?', '', [{ text: 'Отмена', style: 'cancel' }, remove]);
  ask();
  ask();
  alerts.show('Нет связи');

  const question = shownAlert();
  alerts.answer(question, remove);
  // The same alert is answered again, as by a double tap; it has left the queue, so nothing may
  // happen.
  alerts.answer(question, remove);

  expect(remove.onPress).toHaveBeenCalledTimes(1);
  expect(shownAlert().title).toBe('Нет связи');
  alerts.dismiss(shownAlert());
  expect(shownAlert().title).toBe('Удалено');
});

// The second column holds the indexes of the buttons pressed; an empty one means that the alert
// stays open.
test.each<[AlertButton['style'][], number[]]>([
  [['destructive', 'cancel'], [1]],
  [['default'], [0]],
  [['destructive'], []],
  [['default', 'default'], []],
])('going back from an alert with the buttons %j presses %j', (styles, expected) => {
  const pressed: number[] = [];
  const buttons = styles.map((style, index) => ({
    text: 'Кнопка',
    style,
    onPress: () => pressed.push(index),
  }));
  alerts.show('Вопрос', '', buttons);

  alerts.dismiss(shownAlert());

  expect(pressed).toEqual(expected);
  expect(alerts.current() === null).toBe(expected.length > 0);
});
