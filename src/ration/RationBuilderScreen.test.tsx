/*
 * Renders the screen in a test router against a started service and checks the texts, labels and
 * routes that a member or coach meets. Where a day needs food in it, the test first fills it
 * through the builder fixture and closes that builder, so the screen has to find the day by
 * itself. The other tests begin on an empty day and act on the screen directly. Signing in comes
 * before rendering, since the screen belongs to whoever is signed in.
 */
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { addDays } from '@/lib/localDay';
import { network } from '@/platform/http.memory';
import { tones } from '@/ui/theme';
import { coachedAs, openBuilder } from './builder/ration.fixture';
import { RationBuilderScreen } from './RationBuilderScreen';

const TARGETS = { kcal: 2000, protein: 150, fat: 60, carbs: 200 };

// Eaten 1900 and open lunch 200 make 2100 of 2000 kcal, which is 105% and within the norm. The
// remainder leaves lunch out: 2000 - 1900 = 100.
test('the tank counts the open meal and the typed food, the remainder only what is eaten', async () => {
  const service = startService();
  await signIn(service);
  service.tamper('GET /plan', () => ({ nutrition_targets: TARGETS }), { times: 9 });
  const builder = await openBuilder();
  // The values are per 100 g and the portion is 100 g, so each figure is also the amount eaten.
  builder.fill('Съеденное', '100', { kcal: '1900', protein: '140', fat: '55', carbs: '190' });
  await builder.submitFood();
  await builder.confirmRationMeal();
  // Lunch gets a food but no confirmation, which is what separates the tank from the remainder
  // below.
  builder.toggleMeal('lunch');
  builder.fill('Суп', '100', { kcal: '200', protein: '10', fat: '5', carbs: '10' });
  await builder.submitFood();
  builder.close();

  renderRouter({ index: () => <RationBuilderScreen openSlot="lunch" /> });
  await screen.findByRole('button', { name: /^Рацион за день: 1900/ });
  for (const text of ['±10%: норма', 'Обед: если подтвердить', '105%', '100 ккал'])
    expect(await screen.findByText(text)).toBeOnTheScreen();

  fireEvent.press(screen.getByRole('button', { name: 'Добавить продукт' }));
  fireEvent.press(screen.getByRole('radio', { name: 'Вручную' }));
  fireEvent.changeText(screen.getByLabelText('введи г'), '100');
  // With 100 kcal the day would stand at 2200, exactly 110%. One more gives 2201, just over the
  // margin, though the label still rounds to +10%.
  fireEvent.changeText(screen.getByLabelText('Ккал'), '101');
  expect(await screen.findByText('+10%')).toHaveStyle({ color: tones.danger });
  // Typing a food must not touch the remainder, so it still reads 100.
  expect(screen.getByText('100 ккал')).toBeOnTheScreen();
  expect(screen.queryByText('±10%: норма')).toBeNull();
});

// The 100 g of rice come to 150 kcal, and 150 / 2000 = 7.5%. Without targets there is nothing to
// subtract from, so the remainder card must be absent.
test.each([
  [TARGETS, 'Ккал: 7.5%', 1],
  [null, 'Ккал: нет цели', 0],
])('a coached day with the targets %j reads "%s"', async (targets, spoken, remainders) => {
  const { coached } = await coachedAs(startService(), 'ward');
  const diary = await openBuilder({ coached });
  await diary.add('Рис', '100');
  await diary.confirmRationMeal();
  diary.close();

  const context = { ...coached, targets };
  renderRouter({ index: () => <RationBuilderScreen coached={context} /> });
  await screen.findByText('Съедено');
  expect(screen.getByLabelText(spoken)).toBeOnTheScreen();
  // The query form returns an empty list where the get form would throw, so one line serves both 1
  // and 0.
  expect(screen.queryAllByText('Остаётся на день:')).toHaveLength(remainders);
});

test('a food that waits unanswered on another day leads to that day', async () => {
  const service = startService();
  const { coached } = await coachedAs(service, 'ward');
  const diary = await openBuilder({ coached });
  // The command is lost on its way, which leaves the food waiting for an answer.
  service.fault('POST /nutrition/personal/command', { lose: 'request' });
  await diary.add('Рис', '100');
  diary.close();

  // The screen shows the day after the one that the waiting food belongs to.
  const nextDay = { ...coached, day: addDays(coached.day, 1) };
  const routes = { index: () => <RationBuilderScreen coached={nextDay} />, 'coached-ration': () => null };
  const app = renderRouter(routes);
  fireEvent.press(await screen.findByRole('button', { name: 'Открыть этот день' }));
  expect(app.getPathnameWithParams()).toBe(`/coached-ration?ymd=${coached.day}`);
});

test('a search without a connection does not say that nothing was found', async () => {
  await signIn(startService());
  renderRouter({ index: () => <RationBuilderScreen /> });
  await screen.findByText('Пока пусто');
  fireEvent.press(screen.getByRole('button', { name: 'Добавить продукт' }));
  // The connection goes only after the day has loaded, so the search alone meets the failure.
  network.online = false;
  fireEvent.changeText(screen.getByLabelText('Найти продукт'), 'рис');
  expect(await screen.findByText(/^Нет связи/)).toBeOnTheScreen();
  expect(screen.getByRole('button', { name: 'Ввести вручную' })).toBeOnTheScreen();
});

test('what one member is adding is gone when another signs in', async () => {
  const service = startService();
  await signIn(service);
  renderRouter({ index: () => <RationBuilderScreen /> });
  await screen.findByText('Пока пусто');
  fireEvent.press(screen.getByRole('button', { name: 'Добавить продукт' }));
  // Proves that the sheet was open; otherwise its absence at the end would prove nothing.
  expect(screen.getByLabelText('Найти продукт')).toBeOnTheScreen();
  await act(() => signIn(service, 'ward'));
  expect(screen.queryByLabelText('Найти продукт')).toBeNull();
});
